import { expect, it } from 'vitest';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import { addDiagram, addNote, addRow, addSection } from '../../plan/plan-edits';
import { SessionEntityBean, type SessionSectionBean } from '../../plan/session-plan';
import { infoCard } from './info-card';
import { nextSize, phonePages, sectionAt } from './session-slides';

const item = (height = 100) => Object.assign(new CustomPracticeBean(), { height });

it("shows a practice's first diagram above the texts and the others inside them", () => {
  const plan = Object.assign(new SessionEntityBean(), { template: 'standardKVLandscape' });
  const empty = Object.assign(addSection(plan), { title: 'Arrival' });
  const section = Object.assign(addSection(plan), { title: 'Main part' });
  const row = addRow(section, 1);
  const [block] = row.columns![0].notes!;
  const [first, second] = [item(), item()];
  addDiagram(block, { customPractice: first });
  addDiagram(block, { customPractice: second });
  addNote(row, 0, '*Rules').notes = 'No tackling';
  addRow(section, 1);

  const { slides, headings, hideSections } = phonePages(plan);
  expect(empty.practices ?? []).toHaveLength(0);
  expect(slides.map(({ type }) => type)).toEqual([
    'heading',
    'practiceRow',
    'practiceRow',
    'footer',
  ]);
  expect(slides[1].main?.item).toBe(first);
  expect(slides[1].notes).toMatchObject([{ diagrams: [{ item: second }] }, { heading: '*Rules' }]);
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
  { height: 300, sizes: ['shrunk', 'expanded', 'normal'] },
  { height: 150, sizes: ['expanded', 'normal', 'expanded'] },
])(
  'tapping the handle of a card under a picture of $height px changes its size in this order: $sizes',
  ({ height, sizes }) => {
    const main = { item: item(height) };
    const first = nextSize('normal', main);
    const second = nextSize(first, main);
    expect([first, second, nextSize(second, main)]).toEqual(sizes);
  },
);

it('shows the title of a published clipboard on the first card', () => {
  const plan = Object.assign(new SessionEntityBean(), { title: 'Wet pitch', template: '' });
  expect(infoCard(plan)).toMatchObject({ title: 'Wet pitch' });
});
