import { expect, it } from 'vitest';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { addDiagram, addNote, addRow, addSection, writeHeaderField } from '../../plan/plan-edits';
import { SessionEntityBean, type SessionSectionBean } from '../../plan/session-plan';
import { footerCard, type InfoCard, infoCard } from './info-card';
import { nextSize, ownShape, phonePages, sectionAt, withUnit } from './session-slides';

const item = (width = 300, height = 200) =>
  Object.assign(new CustomPracticeBean(), { width, height });

it("shows a practice's first diagram above the texts and the others inside them", () => {
  const plan = Object.assign(new SessionEntityBean(), { template: 'standardKVLandscape' });
  const empty = Object.assign(addSection(plan), { title: 'Arrival' });
  const section = Object.assign(addSection(plan), { title: 'Main part' });
  const row = Object.assign(addRow(section, 2), { duration: '15' });
  const [block] = row.columns![0].notes!;
  const [first, second, third] = [item(), item(), item()];
  addDiagram(block, { customPractice: first });
  addDiagram(block, { customPractice: second });
  addNote(row, 0, '*Rules').notes = 'No tackling';
  addDiagram(addNote(row, 0, ''), { customPractice: third });
  for (const heading of ['Bibs only', '**Loud**', '*Recap']) addNote(row, 0, heading);
  row.columns![1].notes![0].notes = 'Scan early';
  Object.assign(addRow(section, 1), { duration: '<p>5-10 mins</p>' });

  const { slides, headings, hideSections } = phonePages(plan);
  expect(empty.practices ?? []).toHaveLength(0);
  expect(slides.map(({ type }) => type)).toEqual([
    'heading',
    'practiceRow',
    'practiceRow',
    'footer',
  ]);
  expect(slides[1].main?.item).toBe(first);
  expect(slides[1].notes).toMatchObject([
    { diagrams: [{ item: second }] },
    { heading: '*Rules' },
    { diagrams: [{ item: third }] },
    { heading: 'Bibs only' },
    { heading: '**Loud**' },
    { heading: '', columnName: 'Coaching Points', notes: 'Scan early' },
  ]);
  expect(slides.slice(1, 3)).toMatchObject([
    { sectionLabel: 'Main part', time: '15 min' },
    { sectionLabel: 'Main part', time: '5-10 mins' },
  ]);
  expect(new Set(slides.map(({ key }) => key)).size).toBe(slides.length);
  expect(slides[2]).toMatchObject({ main: undefined, notes: [{ notes: '' }] });
  expect(hideSections).toBe(false);
  expect([0, 1, 3].map((slide) => sectionAt(headings, slide))).toEqual([0, 2, 2]);
});

it('shows no picture for an item that its author keeps private', () => {
  const plan = new SessionEntityBean();
  const [block] = addRow(addSection(plan), 1).columns![0].notes!;
  const hidden = { customPracticeId: 5 } as CustomPracticeBean;
  addDiagram(block, { customPractice: hidden });
  expect(phonePages(plan).slides[1].main).toEqual({});
  const loose = { title: 'Practices', practices: [hidden] } as object as SessionSectionBean;
  expect(phonePages({ ...plan, sections: [loose] }).slides[1].main).toEqual({});
});

it.each([
  { width: 400, height: 600, shape: 3 / 4, sizes: ['shrunk', 'expanded', 'normal'] },
  { width: 900, height: 600, shape: 3 / 2, sizes: ['expanded', 'normal', 'expanded'] },
  { width: 0, height: 0, shape: null, sizes: ['expanded', 'normal', 'expanded'] },
])(
  'tapping the handle of a card under a picture of $width x $height px changes its size in this order: $sizes',
  ({ width, height, shape, sizes }) => {
    const main = { item: item(width, height) };
    expect(ownShape(main)).toBe(shape);
    const first = nextSize('normal', main);
    const second = nextSize(first, main);
    expect([first, second, nextSize(second, main)]).toEqual(sizes);
  },
);

it.each([
  ['60', '60 min'],
  ['<p>10 - 15</p>', '10 - 15 min'],
  ['18:30', '18:30'],
  ['<b>1 hour</b>', '<b>1 hour</b>'],
  ['', ''],
])('shows the time "%s" as "%s"', (time, shown) => expect(withUnit(time, 'min')).toBe(shown));

it.each([
  ['standardKVPortrait', ['Date', 'Duration', 'Personal Coaching Goals', 'Session Goals'], 'END'],
  ['lessonPlanLandscape', ['Year', 'Aim', 'Key Vocabulary'], ['Expected Outcomes']],
  ['Col4KVLandscape', ['Date', 'Duration', 'Aims of Session', 'Notes'], ['Evaluation']],
])('lists all texts above and below a plan with the template "%s"', (template, above, below) => {
  const plan = Object.assign(new SessionEntityBean(), { template, title: 'Monday' });
  Object.assign(plan, { purpose: 'Press', date: '30/12/2026' });
  for (const index of [0, 3, 5]) writeHeaderField(plan, index, `text ${index}`);
  const captions = (card: InfoCard) => card.blocks.map(({ caption }) => caption);
  expect(infoCard(plan).title).toBe('Monday');
  expect(captions(infoCard(plan))).toEqual(above);
  const end = footerCard(plan);
  expect(end.blocks.length ? captions(end) : end.title).toEqual(below);
});

it('shows the title of a published clipboard on the first card', () => {
  const plan = Object.assign(new SessionEntityBean(), { title: 'Wet pitch', template: '' });
  expect(infoCard(plan)).toMatchObject({ title: 'Wet pitch' });
});
