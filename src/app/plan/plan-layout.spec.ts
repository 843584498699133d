/*
 * Checks the values that decide how a plan is drawn: note texts, the size and picture address of
 * diagrams, templates and note styles. The functions are called directly with small partial
 * records, so no page is rendered.
 */
import { expect, it } from 'vitest';
import { diagramPicture } from './diagram-picture';
import { diagramSize } from './diagram-size';
import { reduceNote } from './note-text';
import { noteStyleOf } from './plan-styles';
import type { PracticeVariantBean } from './practice-variant';
import type { SessionPracticeBean } from './session-plan';
import { planTemplates, templateOf } from './templates';

// Markup is kept only if plain lines would lose something, as with a table or bold text. In the
// list, trimming removes the spaces before the first bullet, so they are put back to line it up
// with the second. In the last case two line breaks become one `<p>`.
it.each([
  ['<p>One</p><p class="a">Two</p>', 'One\n\nTwo', false],
  ['<ul><li>A</li><li>B</li></ul>', '  ·  A\n  ·  B', false],
  ['It&rsquo;s<br>fine', "It's\nfine", false],
  ['<table><tr><td>1</td></tr></table>', '<table><tr><td>1</td></tr></table>', true],
  ['20&deg;<br /><br />warm <b>up</b>', '20°<p>warm <b>up</b>', true],
])('prints the note %s', (html, notes, includesHTML) => {
  expect(reduceNote(html, true)).toEqual({ notes, includesHTML });
});

// The width is 300 at 100 %, and the height follows the proportions: 600 by 400 at 50 % gives 150
// by 100. Videos and items with a size of -1 are drawn at 3 to 2.
it.each([
  [{ practiceVariant: { practice: { width: 600, height: 400 } } }, 50, 150, 100],
  [{ customPractice: { width: 300, height: 300 } }, 75, 225, 225],
  [{ externalFile: 'abc', externalFileType: 'youtube' }, 50, 150, 100],
  [{ customPractice: { width: -1, height: -1 } }, 100, 300, 200],
])('draws %j at %s %% in a box of %s by %s', (entry, scale, width, height) => {
  expect(diagramSize(entry as unknown as SessionPracticeBean, scale)).toEqual({ width, height });
});

it.each([
  [{ practiceVariant: { practiceVariantId: 7 } }, 'drill 7'],
  [
    { customPractice: { imageSource: 'thumbnail/upload/users/1/a.png' } },
    'media/thumbnail/upload/users/1/a.png',
  ],
  [{ customPractice: { imageSource: '/drills/sketch.png' } }, 'chat/drills/sketch.png'],
  // The picture was edited. Without the date, browsers would go on showing the old one.
  [
    { customPractice: { imageSource: '/a.png', modified: '24/12/2026' } },
    'chat/a.png?dt=24/12/2026',
  ],
  [{ customPractice: { imageSource: 'drills/a.png', customType: 'ANIM' } }, 'main/drills/a.png'],
  [{ customPractice: { externalId: "{'youtube': 'abc'}" } }, 'stills/vi/abc/0.jpg'],
  [{ externalFile: 'abc', externalFileType: 'youtube' }, 'stills/vi/abc/0.jpg'],
  [{ externalFile: 'null', externalFileType: null }, ''],
])('shows the diagram %j with the picture "%s"', (entry, address) => {
  // Short names stand in for the hosts, so the expected address shows which one was chosen.
  const hosts = {
    mainServer: 'main',
    mediaHost: 'media',
    chatProduct: 'chat',
    videoStills: 'stills',
  };
  const drillPicture = ({ practiceVariantId }: PracticeVariantBean) => `drill ${practiceVariantId}`;
  expect(diagramPicture(entry as SessionPracticeBean, hosts, drillPicture)).toBe(address);
});

it.each(Object.keys(planTemplates))('binds every header field of the template "%s" once', (key) => {
  const { header, footer, evaluation } = templateOf(key);
  const bound = [header, footer, evaluation]
    .flatMap(({ rows }) => rows)
    .flatMap(({ columns }) =>
      columns.map(({ sessionVar }) => /^headerFields\[(\d+)]$/.exec(sessionVar)?.[1]),
    )
    .filter((number) => number !== undefined);
  // The numbers must run 0, 1, 2 and so on through header, footer and evaluation, so a gap, a
  // repeated field or a changed order fails.
  expect(bound.map(Number)).toEqual(bound.map((_, index) => index));
});

it('gives each layout a template of its own', () => {
  // `toString` is no template, but every plain object inherits a member of that name; the lookup
  // must still fall back to the standard template.
  const [first, second] = [0, 1].map(() => templateOf('toString'));
  first.header.rows[0].columns[0].pdfLayout.width = 5;
  expect(second.header.rows[0].columns[0].pdfLayout.width).toBe(0);
  expect(first.documentName).toMatch(/^Kestrova Standard A4 Landscape/);
});

it('styles a note only if its heading begins with an asterisk', () => {
  expect(noteStyleOf('*Coaching Tips')?.headingBar.fillColour).toBe('#34A2D1');
  expect(noteStyleOf('Coaching Tips')).toBeUndefined();
});
