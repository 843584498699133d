import { expect, it } from 'vitest';
import { attachmentStatus, type BotAttachment } from './bot-attachment';
import { linksIn } from './links-in-text';
import { markdownBlocks, shownBlock, typedBlock } from './reply-blocks';
import { FAILED_SEARCH, outputOf, toolAttachments } from './tool-results';

const SITE = 'club.test';
const drill = `https://${SITE}/drills/Hockey/passing/give-and-go-H21.jsp`;
const planPath = '/drills/Hockey/sessionPlans/press-100107.jsp';
const plan = `https://${SITE}${planPath}`;

it.each([
  [`Try ${drill}.`, 'drill H21'],
  [`(see [this](${drill}?a=1&b=2))`, 'drill H21'],
  [plan, 'sessionPlan 100107'],
  [`https://${SITE}/drills/Hockey/sessionPlans/index.jsp`, undefined],
  [`https://${SITE}/sessions/Hockey/openSession/4711`, 'sessionPlan 4711'],
  [
    `https://${SITE}/drills/answers/Hockey/Rules/offside-7.jsp`,
    'answer /answers/Hockey/Rules/offside-7.jsp',
  ],
  [`https://${SITE}/sketches/Hockey/openSketch/512!`, 'sketch 512'],
  ['www.youtube.com/watch?list=x&v=abc_1, then', 'youtube abc_1'],
  ['https://youtu.be/abc?si=d-e', 'youtube abc'],
  [`https://${SITE}/drills/Hockey/A-Good-Start/practiceIndex.jsp`, undefined],
  [`https://${SITE}/drills/Hockey/passing and https://elsewhere.test/a/b/c.html`, undefined],
])('finds the link in "%s": %s', (text, target) => {
  const found = linksIn(text, SITE, 1001).map(({ data, type }) =>
    [type, data.id ?? data.stringId].join(' '),
  );
  expect(found).toEqual(target ? [target] : []);
});

const linked = (url: string, valid: boolean | undefined, content?: object) =>
  ({ url, type: 'drill', valid, uuid: url, data: { content } }) as BotAttachment;

it.each([
  ['pending', linked('a', undefined)],
  ['valid', linked('a', true, {})],
  ['invalid', linked('a', true)],
  ['invalid', linked('a', false, {})],
  ['valid', { ...linked(plan, true, { publishedSessionUrl: planPath }), type: 'sessionPlan' }],
  ['valid', { ...linked(plan, true, { publishedSessionUrl: '' }), type: 'sessionPlan' }],
  ['invalid', { ...linked(plan, true, {}), type: 'sessionPlan' }],
])('gives a link the status "%s"', (status, attachment) => {
  expect(attachmentStatus(attachment as BotAttachment)).toBe(status);
});

const show = (text: string, attachments: BotAttachment[] = []) =>
  markdownBlocks(text)
    .map((block) => shownBlock(block, attachments).trim())
    .join('');

it("shows the user's question as typed", () => {
  const question = '# 1 for <girls>: **3*10** & 5*8\n<div>4 < 5';
  const shown = document.createElement('div');
  shown.innerHTML = shownBlock(typedBlock(question), []);
  shown.querySelector('br')?.replaceWith('\n');
  expect(shown.textContent).toBe(question);
});

it('numbers good links, and replaces bad and unchecked ones by a note', () => {
  const states = [
    linked('https://a.test/?x=1&y=2', false),
    linked('https://b.test/ü', true, {}),
    linked('https://c.test/', true, {}),
    linked('https://d.test/', undefined),
  ];
  const text =
    '[A](https://a.test/?x=1&y=2) [B](https://b.test/ü) [C](https://c.test/) [D](https://d.test/) [**E**](https://c.test/)';
  expect(show(text, states)).toBe(
    '<p><small>;( bad link</small> <sup>1</sup> <a href="https://b.test/%C3%BC">B</a> ' +
      '<sup>2</sup> <a href="https://c.test/">C</a> <small>pending</small> ' +
      '<a href="https://c.test/"><strong>E</strong></a></p>',
  );
});

it.each([
  ['a source mark', 'Go【4:0†source】 on【12†source】.', '<p>Go on.</p>'],
  ['nothing', '', ''],
  ['a script', 'Hi <img src=x onerror=alert(1)><script>alert(1)</script>', '<p>Hi <img></p>'],
  ['a script as a link', '[a](javascript:alert(1))', '<p><a>a</a></p>'],
  [
    'a script in a link that is shown',
    '[<svg onload=alert(1)>](https://c.test/)',
    '<p><a href="https://c.test/"></a></p>',
  ],
])('shows only harmless HTML of a reply with %s', (_name, text, shown) => {
  expect(show(text, [linked('https://c.test/', true, {})])).toBe(shown);
});

it('returns search results as data for the assistant and as cards for the user', () => {
  const data = { oldPracticeCode: 'H21', practiceTitle: 'Give and go' };
  const item = { title: 'Give and go', description: '', type: 'drills', thumb: '' };
  const results = {
    startTime: 5,
    categoryResults: [{}],
    answerResults: [],
    drillResults: [{ ...item, pageHref: 'drills/Hockey/a-H21.jsp', data }],
    communityResults: [{ ...item, pageHref: 'sketches/Hockey/openSketch/1', data: {} }],
  };
  const site = `https://${SITE}`;
  const output = outputOf(results, site) as { url: string }[];
  expect(output.map(({ url }) => url)).toEqual([
    `${site}/drills/Hockey/a-H21.jsp`,
    `${site}/sketches/Hockey/openSketch/1`,
  ]);
  const cards = toolAttachments(
    [{ id: '1', function: { name: '', arguments: '' }, results }],
    site,
  );
  expect(cards.map(({ type, data: { stringId } }) => [type, stringId])).toEqual([['drill', 'H21']]);
  expect(outputOf({ youtubeResults: { errorResult: 500 } }, site)).toBe(FAILED_SEARCH);
  expect(outputOf(undefined, site)).toEqual([]);
});
