/*
 * Runs small made-up plans and pieces of markup through the conversion and layout code, and
 * compares the lines, sizes and pages that come out. Tests of whole plans go through `lay`, which
 * chains `setupDoc` and `layOut`, and mostly read the result with `rowsOf`. Tests of text call
 * `paragraphsOf` and `linesOf` directly. Where text is measured, the artificial `measure` stands
 * in for real fonts, so expected widths can be worked out by hand.
 */
import { expect, it } from 'vitest';
import { defaultSettings } from '../../core/settings';
import { layoutPlan } from '../../plan/layout/page-layout';
import { SessionEntityBean } from '../../plan/session-plan';
import { setupDoc } from './convert-plan';
import { paragraphsOf } from './markup';
import { calculatePracticeNote, headingLines } from './notes';
import { PracticesTooLarge, TooManyDiagrams } from './print-errors';
import { layOut } from './print-layout';
import type { PrintedNote } from './printed-plan';
import { linesOf, type Measure, plainText, textOf } from './text';

/** Makes every letter half as wide as it is high. */
const measure: Measure = {
  width: (text, _, size) => (text.length * size) / 2,
  // `lineHeight` makes 12.48 points per line of this at the body size 9: 9 * 1.2 / 1.35 * 1.56.
  height: (size) => size * 1.2,
};

const source = { hosts: defaultSettings('http://host'), drillPicture: () => '/drill.gif' };
const diagram = { practiceVariant: { practice: { width: 600, height: 400 } } };
/**
 * Numbers the words, so `words(3)` is "w0 w1 w2" and a comparison of the whole text also notices
 * words that changed places.
 */
const words = (count: number) => Array.from({ length: count }, (_, at) => `w${at}`).join(' ');
const row = (...columns: string[]) => ({
  title: 'Row',
  columns: columns.map((notes) => ({ notes: [{ notes }] })),
});

/**
 * Fields missing from `plan` keep the defaults of the new record. `layOut` gets the record as well
 * as the converted plan, because it calculates the cells of the header, footer and evaluation from
 * it.
 */
function lay(plan: object, hasCode = false) {
  const record = Object.assign(new SessionEntityBean(), plan);
  return layOut(setupDoc(record, source), record, { hasCode, hasBadge: false, measure });
}
const rowsOf = (layout: ReturnType<typeof lay>) => layout.sections.flatMap(({ rows }) => rows);

it.each([
  ['One<br>two', ['One', 'two']],
  ['<p>One</p><p>two <b>bold</b>er</p>', ['One', 'two bolder']],
  ['One<br><br>two<br><br><br>three', ['One', 'two', '', 'three']],
  ['<p>One</p><p><br></p><p>two</p>', ['One', '', 'two']],
  ['typed\nlines', ['typed', 'lines']],
  [
    '<table><tr><th>Min</th><th>What</th></tr><tr><td><p>5</p></td><td><p>Run</p>home</td></tr></table>',
    ['Min | What', '5 | Run home'],
  ],
  ['x<y & 3 < 4', ['x<y & 3 < 4']],
  [
    '<p>See <a href="https://a.test/x">the video</a>, <a href="https://a.test/">a.test</a></p>',
    ['See the video (https://a.test/x), a.test'],
  ],
  ['<ol><li>One</li></ol><script>alert(1)</script><img src=x onerror="alert(2)">', ['One']],
])('prints the markup %s as separate lines', (markup, lines) => {
  // `plainText` gives one line per paragraph and ignores `apart`. Two breaks therefore look like
  // one here, while three leave a paragraph without words, which appears as ''.
  expect(plainText(paragraphsOf(markup)).split('\n')).toEqual(lines);
});

it.each([
  ['aa bbb www.long-word.example', ['aa bbb', 'www.', 'long-', 'word.', 'example']],
  ['10.00–10.15', ['10.00–', '10.15']],
])('breaks "%s" at spaces, and breaks a word only if it is wider than the line', (text, lines) => {
  const broken = linesOf(paragraphsOf(text), { size: 10, widthAt: () => 40 }, measure);
  expect(broken.map(({ runs }) => runs.map((run) => run.text).join(''))).toEqual(lines);
});

it.each([
  ['<ul><li>One</li><li><p></p></li></ul><p>After</p>', ['\u2022 One', '\u2022', 'After']],
  ['<ol><li></li><li><p><br></p></li><li>Three</li><li></li></ol>', ['1.', '2.', '3. Three', '4.']],
  ['<ul><li><p></p><ol><li>In</li></ol></li></ul>', ['\u2022', '1. In']],
  ['<ol start="3"><li>Game</li><li>Talk</li></ol>', ['3. Game', '4. Talk']],
])('prints the sign of each list item on its own line: %s', (markup, lines) => {
  // The marker and the text are separate runs, joined by a space here. An item without words still
  // yields one line, which holds just its marker.
  const printed = linesOf(paragraphsOf(markup), { size: 10, widthAt: () => 400 }, measure);
  expect(printed.map(({ runs }) => runs.map(({ text }) => text).join(' '))).toEqual(lines);
});

it('indents all items of a list as far as its longest number needs, also after a page break', () => {
  const items = (count: number) => Array.from({ length: count }, () => '<li>Run</li>').join('');
  const look = { size: 10, widthAt: () => 400 };
  const markup = `<ol><li>Run<ul>${items(2)}</ul></li>${items(99)}</ol>`;
  const lines = linesOf(paragraphsOf(markup), look, measure);
  // Run 0 is the marker and run 1 the text. The inner list adds 10 points for its bullet and a
  // space to the 25 of the outer list, hence 35.
  const startsOf = (some: typeof lines) => some.map(({ runs }) => runs[1].x);
  // The number "100." and a space are 5 letters wide.
  expect([...new Set(startsOf(lines))]).toEqual([25, 35]);
  for (const { runs } of lines) {
    const end = runs[0].x + measure.width(runs[0].text, 'normal', 10);
    expect(end).toBeLessThan(runs[1].x);
  }
  // The lines at indexes 1 to 8 don't include "100.", yet they keep their indent, because `textOf`
  // copies `lists` with each paragraph. Working out the longest marker from the remaining lines
  // would shift the text after a page break.
  expect(startsOf(linesOf(textOf(lines.slice(1, 9)), look, measure))).toEqual(
    startsOf(lines.slice(1, 9)),
  );
});

it('keeps lines under and through words when text is joined or cut', () => {
  const styled = (markup: string, width: number) =>
    linesOf(paragraphsOf(markup), { size: 10, widthAt: () => width }, measure).map(({ runs }) =>
      runs.map(
        ({ text, underline, strike }) => (strike ? '-' : '') + (underline ? '_' : '') + text,
      ),
    );
  const rule = '<s>never</s> tackle <u>from <del>be</del>hind</u>';
  // The space between two words is added to the run before it, so it takes that run's style:
  // "never " is struck through up to "tackle". "be" and "hind" are one word in two runs and get no
  // space.
  expect(styled(rule, 400)).toEqual([['-never ', 'tackle ', '_from ', '-_be', '_hind']]);
  expect(styled('<s>abcdef</s>', 20)).toEqual([['-abcd'], ['-ef']]);
});

it('makes room for a long value in the header, and leaves a gap above the footer and the evaluation', () => {
  const plan = { template: 'jolmLevel2Landscape2010', date: words(60), sections: [] };
  const { header, closing } = lay(plan);
  const date = header.flat().find(({ cell }) => cell.sessionVar === 'date')!;
  expect(date.lines.map(({ runs }) => runs[0].text).join(' ')).toBe(words(60));
  expect(date.lines.at(-1)!.top).toBeLessThan(date.height);
  // `index` counts from the shortened list, so `closing[index]` is the row before `cell`. Rows
  // that touch give 0 and are filtered out, which leaves the gap between the footer and the
  // evaluation.
  const gaps = closing.slice(1).flatMap(([cell], index) => {
    const [before] = closing[index];
    return before.page === cell.page ? Math.round(cell.y - before.y - before.height) : [];
  });
  expect(gaps.filter(Boolean)).toEqual([10]);
});

it('begins the first practice below the header even if it would fit on the next page', () => {
  const practices = [row(words(900)), row('after')];
  const rows = rowsOf(
    lay({ template: 'standardKVLandscape', purpose: words(300), sections: [{ practices }] }),
  );
  expect(rows.slice(0, 2).map(({ page }) => page)).toEqual([1, 2]);
  // Column 0 of this template is the narrow one at the left, so the text of the first given column
  // is in column 1. Finding all 900 words in two parts shows that the cut loses and repeats none.
  const count = rows
    .slice(0, 2)
    .flatMap(({ columns }) =>
      columns[1].notes.flatMap(({ lines }) => lines.flatMap((line) => line.words)),
    ).length;
  expect(count).toBe(900);
});

it.each([
  [180, { text: 'Text', width: 170, isBeside: false }],
  [230, { text: 'Text', width: 150, isBeside: false }],
  [250, { text: 'https://club.example/a/long/address', width: 150, isBeside: true }],
])('fits a diagram 150 wide into a column %s wide: %o', (width, { text, isBeside, ...picture }) => {
  const note = { heading: '', text: paragraphsOf(text), pictures: [{ width: 150, height: 100 }] };
  // Changes `note` in place. At 180 the inner width is 170, which leaves 170 - 150 - 5 = 15 beside
  // the picture, less than 30, so it grows to 170. At 230 it leaves 65 and keeps its size, but the
  // text goes beside it only from `TEXT_WIDTH` on, as at 250.
  calculatePracticeNote(note as unknown as PrintedNote, width, 500, measure);
  expect(note).toMatchObject({ isBeside, pictures: [picture] });
});

it.each([
  ['fenkBlankLandscape', 3, [0.5, 0.25, 0.25]],
  ['fenkBlankLandscape', 4, [0.25, 0.25, 0.25, 0.25]],
  ['lessonPlanLandscape', 3, [1 / 3, 1 / 3, 1 / 3]],
  ['problemKVLandscape', 3, [30 / 811.89, 0.5, 0.5 - 30 / 811.89]],
  ['standardKVLandscape', 1, [60 / 811.89, 0.5 - 30 / 811.89, 0.5 - 30 / 811.89]],
])('the template %s sets the widths of %s columns', (template, count, parts) => {
  const [first] = rowsOf(
    lay({ template, sections: [{ practices: [row(...Array(count).fill('x'))] }] }),
  );
  // 811.89 is the long side of the sheet, 841.89, less two margins of 15. Two decimals allow a
  // difference of about 4 points.
  first.columns.forEach(({ width }, index) => expect(width / 811.89).toBeCloseTo(parts[index], 2));
});

it('moves a row that does not fit to the next page with its title, and fills the page before it', () => {
  const section = (title: string) => ({ title, practices: [row(words(330))] });
  const layout = lay({ template: 'simpleKVPortrait', sections: ['a', 'b', 'c'].map(section) });
  const rows = rowsOf(layout);
  const pages = rows.map(({ page }) => page);
  expect(pages[2]).toBeGreaterThan(pages[0]);
  // A row followed by one on another page must reach the bottom exactly, because `fillPages`
  // stretches it. The last row has no successor and may end higher.
  for (const [index, one] of rows.entries()) {
    const next = rows[index + 1];
    if (next?.page !== one.page && next)
      expect(one.y + one.height).toBeCloseTo(layout.sheet.bottom);
    else expect(one.y + one.height).toBeLessThanOrEqual(layout.sheet.bottom);
  }
});

it('an empty section is only as high as its title and stays on the page', () => {
  const full = { title: 'Game', practices: [row(words(400))] };
  const sections = [{ title: 'Warm-up' }, full, { title: 'Break' }, full];
  const layout = lay({ template: 'standardKVLandscape', sections });
  const [warmUp, game, pause, next] = rowsOf(layout);
  expect([warmUp.height, pause.height]).toEqual([0, 0]);
  expect([game.page, pause.page, next.page]).toEqual([1, 1, 2]);
  // The row of "Game" takes up the spare height of page 1, which pushes the title of "Break" down
  // until it ends at the bottom edge.
  expect(pause.y).toBeCloseTo(layout.sheet.bottom);
});

it('splits a row that is higher than a page and leaves its other columns empty', () => {
  const layout = lay({
    template: 'standardKVLandscape',
    sections: [{ practices: [{ ...row(words(2500), 'short'), duration: '5' }, row('after')] }],
  });
  const rows = rowsOf(layout);
  // Leaves out the row "after", so `first` and `rest` are the parts of the long row.
  const [first, ...rest] = rows.slice(0, -1);
  expect(rest.length).toBeGreaterThan(0);
  const said = [first, ...rest].map(({ columns }) =>
    columns.map(({ notes }) =>
      notes.map(({ lines }) => lines.flatMap((line) => line.words).length),
    ),
  );
  expect(said.reduce((sum, [, [count]]) => sum + count, 0)).toBe(2500);
  for (const [time, , other] of said.slice(1)) expect([time, other]).toEqual([[], []]);
  expect(rest[0].title).toBe('');
});

it('keeps text beside photos on their page if the photos need two', () => {
  const photo = { customPractice: { imageSource: '/a.png', width: 400, height: 800 } };
  const note = { heading: '*Rules', notes: words(100), sessionPractices: [photo, photo] };
  const sections = [{ practices: [{ columns: [{ notes: [note] }] }] }];
  const parts = rowsOf(lay({ template: 'standardKVLandscape', sections })).map(
    ({ columns }) =>
      columns.flatMap(({ notes }) => notes).filter(({ pictures }) => pictures.length)[0],
  );
  expect(parts.map(({ pictures }) => pictures.length)).toEqual([1, 1]);
  const counts = parts.map(({ lines }) => lines.flatMap((line) => line.words).length);
  // Text beside pictures is cut by its own height, so all 100 words stay with the first photo.
  // Text below the pictures would move on with the second.
  expect(counts).toEqual([100, 0]);
});

it('prints the words of a heading without their code', () => {
  expect(plainText(textOf(headingLines('Rules &amp; roles', 200, measure)))).toBe('Rules & roles');
});

it('never leaves a heading alone at the bottom of a page', () => {
  // Tries 20 lengths of the first note, so that the heading lands at different distances from the
  // end of a page.
  for (let count = 700; count < 1400; count += 35) {
    const note = { heading: '*Rules', notes: words(400) };
    const columns = [{ notes: [{ notes: words(count) }, note] }];
    const rows = rowsOf(
      lay({ template: 'simpleKVPortrait', sections: [{ practices: [{ columns }] }] }),
    );
    const headed = rows
      .flatMap((one) => one.columns)
      .flatMap(({ notes }) => notes)
      .filter(({ heading }) => heading);
    // A single `true` also shows that the heading is printed once: `cutNote` empties it in the
    // part that moves on.
    expect(headed.map(({ lines }) => lines.length > 0)).toEqual([true]);
  }
});

it('an empty section has the same columns as the others', () => {
  const sections = [{ title: 'Warm-up' }, { title: 'Game', practices: [row('One', 'two')] }];
  const [first, second] = rowsOf(lay({ template: 'standardKVLandscape', sections }));
  const places = ({ columns }: typeof first) => columns.map(({ x, width }) => [x, width]);
  expect(places(first)).toEqual(places(second));
});

it('prints each diagram of a clipboard as a row', () => {
  const detail = { practiceName: 'Drill', description: 'How' };
  const entry = { practiceVariant: { practice: { width: 3, height: 2, practiceDetail: detail } } };
  const [section] = lay({ sessionPractices: [entry, entry] }).sections;
  expect(section).toMatchObject({ title: '', rows: [{ title: 'DRILL' }, { title: 'DRILL' }] });
  expect(plainText(section.rows[0].columns[1].notes[0].text)).toBe('Description\nHow');
});

it('refuses to print a plan with too many pages or too many diagrams in a note', () => {
  // At 12.48 points per line, 9000 lines need more than 140 pages, even in portrait format.
  const endless = { sections: [{ practices: [row('x<br>'.repeat(9000))] }] };
  expect(() => lay(endless)).toThrow(PracticesTooLarge);
  // The count in the record may be out of date.
  const withDiagrams = (count: number, sessionPracticeCount: number) => ({
    notes: [{ notes: '', sessionPracticeCount, sessionPractices: Array(count).fill(diagram) }],
  });
  const print = (column: object) => lay({ sections: [{ practices: [{ columns: [column] }] }] });
  // The length of the array decides, not `sessionPracticeCount`: four diagrams are refused though
  // the record says three, and three pass though it says four.
  expect(() => print(withDiagrams(4, 3))).toThrow(TooManyDiagrams);
  expect(() => print(withDiagrams(3, 4))).not.toThrow();
});

it.each([
  { template: 'standardKVPortrait', movieScale: 0, size: [225, 150] },
  { template: 'standardKVPortrait', movieScale: 50, size: [150, 100] },
  { template: 'lessonPlanLandscape', movieScale: 75, size: [225, 150] },
])('prints diagrams as large as the screen shows them: %o', ({ template, movieScale, size }) => {
  const note = { notes: '', sessionPractices: [diagram] };
  const sections = [{ practices: [{ columns: [{ notes: [note] }] }] }];
  // Builds a new record from cloned data for each call, so nothing that `setupDoc` changes can
  // reach `layoutPlan`.
  const plan = () =>
    Object.assign(new SessionEntityBean(), structuredClone({ template, movieScale, sections }));
  // Stops before `layOut`, where `fitPicture` could still resize the picture to suit its column.
  const printed = setupDoc(plan(), source).sections[0].rows[0].columns;
  const [picture] = printed.flatMap(({ notes }) => notes.flatMap(({ pictures }) => pictures));
  const shown = layoutPlan(plan(), () => '').sections[0].practiceRows[0].columns;
  const [box] = shown.flatMap(({ pdfPracticeNotes }) =>
    pdfPracticeNotes.flatMap(({ pdfSessionPractices }) => pdfSessionPractices),
  );
  expect([picture.width, picture.height]).toEqual(size);
  expect([box.imageWidth, box.imageHeight]).toEqual(size);
});
