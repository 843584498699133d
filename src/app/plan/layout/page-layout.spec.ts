/*
 * Checks the page layout from outside: each test builds a plan with the editor's own edit
 * functions, lays it out through layoutPlan and compares the blocks that come back. The expected
 * numbers are points on the inner page, which is 812 wide in landscape (842 less two margins of
 * 15) and 566 in portrait. Layout also writes to the plan it is given, so some tests look at the
 * plan afterwards or lay it out again after a change.
 */
import { expect, it } from 'vitest';
import { addDiagram, addRow, addSection, deleteRecord } from '../plan-edits';
import type { PracticeVariantBean } from '../practice-variant';
import { SessionEntityBean, SessionPracticeBean } from '../session-plan';
import { newRowColumns } from './new-row';
import { layoutPlan, templateFor } from './page-layout';

/**
 * Without `columns`, the row gets as many columns as the editor would give a new row of this
 * template. Passing a number makes a row that doesn't fit its template. The section is returned as
 * well, so that a test can go on changing the same plan.
 */
function planOf(template: string, columns?: number) {
  const plan = Object.assign(new SessionEntityBean(), { template, title: 'Monday' });
  const section = addSection(plan);
  addRow(section, columns ?? newRowColumns(templateFor(plan)));
  return { plan, section };
}

/**
 * The picture callback is a stub, because sizes come from the records and no test here checks a
 * picture's address.
 */
const layout = (plan: SessionEntityBean) => layoutPlan(plan, () => '');

// The widths include the time column, which `columns` doesn't count. A row with more columns than
// its template, such as simpleKVPortrait with 3, has 566 - 60 = 506 left, or 168.667 for each. A
// row with fewer keeps the template's number: standardKVLandscape with 1 still has three, and (812
// - 60) / 2 = 376.
it.each([
  { template: 'standardKVLandscape', widths: [60, 376, 376] },
  { template: 'jolmLevel2Landscape2010', widths: [60, 376, 376] },
  { template: 'standardKVPortrait', widths: [60, 253, 253] },
  { template: 'simpleKVPortrait', widths: [60, 506] },
  { template: '', widths: [60, 506] },
  { template: 'another', widths: [60, 376, 376] },
  { template: 'fenkBlankLandscape', widths: [406, 203, 203] },
  { template: 'lessonPlanLandscape', widths: [540.792, 270.396] },
  { template: 'lessonPlanLandscape', columns: 3, widths: [270.396, 270.396, 270.396] },
  { template: 'lessonPlanLandscape', columns: 1, widths: [406, 406] },
  { template: 'Col4KVLandscape', widths: [203, 203, 203, 203] },
  { template: 'Col4KVLandscapeTime', widths: [60, 188, 188, 188, 188] },
  { template: 'problemKVLandscape', columns: 3, widths: [30, 406, 376] },
  // The row was made with another template.
  { template: 'simpleKVPortrait', columns: 3, widths: [60, 168.667, 168.667, 168.667] },
  { template: 'fenkBlankLandscape', columns: 4, widths: [203, 203, 203, 203] },
  // A clipboard's rows have one column, whatever the template.
  { template: 'standardKVLandscape', columns: 1, widths: [60, 376, 376] },
])(
  'gives a row of the template "$template" the column widths $widths',
  ({ template, columns, widths }) => {
    const [{ practiceRows, header }] = layout(planOf(template, columns).plan).sections;
    // Shared widths can be endless fractions, such as 506 / 3, so they are compared to three
    // decimals.
    const drawn = practiceRows[0].columns.map(({ width }) => Math.round(width * 1000) / 1000);
    expect(drawn).toEqual(widths);
    const names = header.columnHeaders!.columns;
    // In this table a width of 60 occurs only for a time column, so it tells which heading must be
    // TIME. Templates without column headings compare two empty lists.
    expect(names.map(({ title }) => title === 'TIME')).toEqual(
      names.map((_, index) => widths[index] === 60),
    );
  },
);

it('lays out a plan whose record names no template', () => {
  const { plan } = planOf('simpleKVPortrait');
  expect(layout(Object.assign(plan, { template: null })).sections).toHaveLength(1);
});

it('measures the cells of the header, the footer and the evaluation form', () => {
  // Gives a [width, height] pair for each cell of one row, with widths rounded to a tenth. The
  // widths of a row add up to the inner page, as in 710.5 + 101.5 = 812.
  const boxes = (template: string, area: 'header' | 'footer' | 'evaluation', row: number) =>
    layout(planOf(template).plan)[area]?.rows[row].columns.map(
      ({ pdfLayout: { width, height } }) => [Math.round(width * 10) / 10, height],
    );
  expect(boxes('standardKVLandscape', 'header', 0)).toEqual([
    [710.5, 32],
    [101.5, 32],
  ]);
  expect(boxes('problemKVLandscape', 'header', 1)).toEqual([
    [548.1, 18],
    [263.9, 18],
  ]);
  expect(boxes('jolmLevel2Landscape2010', 'footer', 1)).toEqual([
    [324.8, 18],
    [324.8, 18],
    [162.4, 18],
  ]);
  expect(boxes('jolmLevel2Landscape2010', 'evaluation', 0)).toEqual([[812, 8]]);
  expect(boxes('fenkBlankLandscape', 'header', 0)).toEqual([[812, 72]]);
  // A template without a footer gives no block at all, rather than a block without rows.
  expect(boxes('simpleKVPortrait', 'footer', 0)).toBeUndefined();
});

it("shows the plan's texts in cells, and keeps fixed headings", () => {
  const { plan } = planOf('jolmLevel2Landscape2010');
  // The value must turn up in the second cell of the header's second row, while the first cell of
  // the first row takes the plan's own title.
  plan.headerFields = [{ value: '18:30', id: 1, orderIndex: 0, title: '', modified: false }];
  const { header, evaluation } = layout(plan);
  const [title] = header!.rows[0].columns;
  expect([title.htmlText, header!.rows[1].columns[1].htmlText]).toEqual(['Monday', '18:30']);
  const [heading] = evaluation!.rows[0].columns;
  expect(heading).toMatchObject({ htmlText: 'Coaching Session Evaluation', sessionVar: '' });
  const label = (template: string) =>
    layout(planOf(template).plan).header!.rows.flatMap(({ columns }) =>
      columns
        .filter(({ sessionVar }) => sessionVar === 'title')
        .map((cell) => cell.pdfLayout.label),
    );
  expect([label('standardKVPortrait'), label('fenkBlankLandscape')]).toEqual([[''], ['TITLE']]);
});

it('leaves out deleted sections and rows, and numbers the others', () => {
  const { plan, section } = planOf('standardKVLandscape');
  addRow(section, 2).title = 'gone';
  addRow(section, 2).title = 'Last';
  // Deleting only flags the record, which stays in its list. The layout has to skip it and close
  // the gap in the numbers, so "Last" moves from index 2 to 1.
  deleteRecord(section.practices!, section.practices![1], section);
  const second = addSection(plan);
  deleteRecord(plan.sections!, section, undefined);
  addRow(second, 2);
  const [only] = layout(plan).sections;
  // The remaining section is second in the record but first on the page, so its index is 0.
  expect(only.header.heading.sectionIndex).toBe(0);
  // Clearing the flag brings the first section back with its rows, one of which is still deleted.
  section.deleted = false;
  const rows = layout(plan).sections[0].practiceRows;
  expect(rows.map(({ title, practiceIndex }) => [title, practiceIndex])).toEqual([
    ['', 0],
    ['LAST', 1],
  ]);
  // The list of sections still has records in it, so the plan isn't mistaken for a clipboard and
  // gets no new sections. The footer doesn't depend on sections and stays.
  for (const one of plan.sections!) one.deleted = true;
  expect(layout(plan)).toMatchObject({ sections: [], footer: { type: 'footer' } });
});

it('lays out a clipboard as a plan and sizes its drills', () => {
  const clipboard = new SessionEntityBean();
  const practice = { width: 600, height: 400, practiceDetail: { practiceName: 'Rondo' } };
  clipboard.sessionPractices = [
    Object.assign(new SessionPracticeBean(), {
      practiceVariant: { practice } as PracticeVariantBean,
    }),
  ];
  const [{ practiceRows }] = layout(clipboard).sections;
  // These values were missing before the layout, which writes them to the clipboard itself and not
  // to a copy.
  expect(clipboard).toMatchObject({
    template: 'simpleKVPortrait',
    sessionType: 2010,
    movieScale: 75,
  });
  expect(practiceRows.map(({ title }) => title)).toEqual(['RONDO']);
  // Column 0 shows the time, so the drill is in column 1. At scale 75 the drill of 600 by 400
  // becomes 225 by 150, which keeps its ratio of 3 to 2.
  expect(practiceRows[0].columns[1].pdfPracticeNotes[0]).toMatchObject({
    imagesHeight: 150,
    pdfSessionPractices: [{ imageWidth: 225, imageHeight: 150 }],
  });
});

it('leaves out a diagram that cannot be drawn, and keeps the record of the next one', () => {
  const { plan, section } = planOf('standardKVLandscape');
  const block = section.practices![0].columns![0].notes![0];
  // This entry names a variant but carries no practice, so there is nothing to draw. The video
  // after it has no variant and must still be paired with its own record.
  addDiagram(block, { practiceVariant: { practiceVariantId: 5 } as PracticeVariantBean });
  const video = addDiagram(block, { externalFile: 'abc', externalFileType: 'youtube' });
  const [note] = layout(plan).sections[0].practiceRows[0].columns[1].pdfPracticeNotes;
  expect(note.pdfSessionPractices.map(({ sessp }) => sessp)).toEqual([video]);
  expect(note.record).toBe(block);
});
