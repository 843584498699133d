/*
 * Prints one deliberately awkward plan with each template and reads the PDF back with pdf.js, to
 * prove that no word is lost, covered or pushed off the page. `print` runs `buildPdf` with files
 * from disk and returns the position of each text. `wordsOf` collects the words that are expected,
 * and `textInEditor` lays out the same plan for the editor, so that both outputs are held against
 * one list. A second test counts drawn paths to check lines under and through text.
 */
import { readFileSync } from 'node:fs';
import { getDocument, OPS } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { expect, it } from 'vitest';
import { defaultSettings } from '../../core/settings';
import { layoutPlan } from '../../plan/layout/page-layout';
import { noteStyles } from '../../plan/plan-styles';
import { SessionEntityBean } from '../../plan/session-plan';
import { planTemplates, templateOf } from '../../plan/templates';
import { LOGO } from '../../plan/templates/template-cells';
import type { FontFiles } from '../drawing/pdf-paper';
import { buildPdf } from './build-pdf';

// The test browser replaces Node's `Uint8Array`, but PDFKit needs the original.
globalThis.Uint8Array = Object.getPrototypeOf(Buffer);

/**
 * The blank at the end keeps the last and first words apart when the text is repeated.
 */
const ADVICE =
  'The pass leaves early and the receiver is already moving, so nobody has to stop the ball. ';

/**
 * Stands in for `getRequiredFiles`, which fetches the same fonts and drawings. The drawings keep
 * their original path as key, and only reading from disk swaps `./` for `src/`.
 */
const files = {
  fonts: Object.fromEntries(
    ['normal', 'bold', 'italic', 'bolditalic'].map((face) => [
      face,
      new Uint8Array(readFileSync(`src/assets/fonts/print-${face}.woff`)),
    ]),
  ) as unknown as FontFiles,
  drawings: new Map(
    [LOGO, ...Object.values(noteStyles()).map(({ iconPath }) => iconPath)].map((path) => [
      path,
      readFileSync(path.replace('./', 'src/'), 'utf8'),
    ]),
  ),
};

/** The badge of the coach's club: a single pixel. */
const BADGE =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==';

/** Height of capital letters, as a part of the font's size. */
const CAPITALS = 0.6;

/**
 * Positions use the PDF's own axes: `y` is the baseline, counted upwards from the bottom of the
 * page. `height` is that of the last page, and the test applies it to all pages.
 */
interface Print {
  pages: { text: string; x: number; y: number; width: number; size: number }[][];
  text: string;
  title: string;
  height: number;
  /** Number of lines and shapes. */
  paths: number;
}

/** Prints a plan, then reads the text of the PDF. */
async function print(plan: object, link?: string): Promise<Print> {
  const hosts = defaultSettings('http://localhost');
  // The plans are shared between test cases, so a deep copy goes into the bean and changes made
  // while printing can't reach the next case.
  const bytes = await buildPdf(Object.assign(new SessionEntityBean(), structuredClone(plan)), {
    files,
    link,
    hosts,
    language: 'en',
    drillPicture: () => '/drill.gif',
    drawLetters: () => undefined,
    groupIcon: '/badge.png',
    // Any address but the badge's yields no picture, so drills are laid out but the badge stays
    // the only image in the PDF.
    loadPicture: async (address) =>
      address === '/badge.png' ? new Uint8Array(Buffer.from(BADGE, 'base64')) : undefined,
  });
  const document = await getDocument({ data: bytes, verbosity: 0 }).promise;
  const { info } = (await document.getMetadata()) as unknown as { info: { Title: string } };
  const pages = [];
  let height = 0;
  let paths = 0;
  for (let number = 1; number <= document.numPages; number++) {
    const page = await document.getPage(number);
    height = page.view[3];
    const { argsArray, fnArray } = await page.getOperatorList();
    paths += fnArray.filter((action: number) => action === OPS.constructPath).length;
    // The badge is the only picture here. Its position is measured from the top of the page.
    const badges = fnArray.flatMap((action: number, index: number) => {
      // An image is painted into a unit square that the transform before it scales and moves, so
      // the nearest earlier transform holds its width and place. Dividing by `CAPITALS` cancels
      // the later multiplication: a badge 30 wide gets size 50, and 50 * 0.6 gives a box 30 high
      // again.
      if (action !== OPS.paintImageXObject) return [];
      const [width, , , , x, y] = argsArray[fnArray.lastIndexOf(OPS.transform, index)];
      return [{ text: 'BADGE', x, y: height - y, width, size: width / CAPITALS }];
    });
    // Blank items are dropped, because they would count as overlaps although nothing is visible
    // there.
    const { items } = await page.getTextContent();
    pages.push([
      ...badges,
      ...items.flatMap((item) =>
        'str' in item && item.str.trim()
          ? [
              {
                text: item.str,
                x: item.transform[4],
                y: item.transform[5],
                width: item.width,
                size: item.height,
              },
            ]
          : [],
      ),
    ]);
  }
  const text = pages
    .flat()
    .map((item) => item.text)
    .join(' ');
  return { pages, text, title: info.Title, height, paths };
}

/**
 * The count and the length of the list come from one number, so they can't disagree.
 */
const note = (notes: string, heading = '', pictures = 0) => ({
  heading,
  notes,
  sessionPracticeCount: pictures,
  sessionPractices: Array.from({ length: pictures }, () => ({
    practiceVariant: { practice: { width: 600, height: 400, practiceDetail: {} } },
  })),
});
/**
 * Each further argument is one column, given as the list of its notes.
 */
const row = (title: string, duration: string, ...columns: object[][]) => ({
  title,
  duration,
  columns: columns.map((notes) => ({ notes })),
});

/** A plan with everything that is difficult to print. */
const hardPlan = {
  title:
    'Žluťoučký kůň, Ğülay, Ελλάδα und Київ: ein Titel, der für eine einzige Zeile viel zu lang ist & bleibt',
  venue: 'Sportovní hala v Příbrami, Ostrołęka',
  date: 'Wednesday, 23 December 2026',
  equipment: ADVICE.repeat(2),
  purpose: ADVICE.repeat(60),
  headerFields: Array.from({ length: 21 }, (_, index) => ({ value: `Field${index} ${ADVICE}` })),
  sections: [
    {
      title: 'Warm-up',
      practices: [
        row(
          'First',
          '15 minutes',
          [note(`<p><b>${ADVICE.repeat(80)}</b></p>`, '*Rules', 1)],
          [note('Shortword')],
        ),
        row(
          '',
          '',
          [
            note('Beside', '*Recap', 2),
            note(
              `Below ${ADVICE.repeat(20)}`,
              'A heading of my own that is wider than its column can ever be, whatever the template',
            ),
          ],
          [note('Rightmost')],
          [note('x<y or <i>wide</i>'), note('www.example.org/'.repeat(20))],
        ),
        row(
          'Many columns',
          '5',
          ...['One', 'Two', 'Three', 'Four', 'Five'].map((word) => [note(word)]),
        ),
      ],
    },
    { title: 'Emptysection', practices: [] },
  ],
};

/** Returns the words of all texts in a plan, without markup. */
function wordsOf(value: unknown, key = ''): string[] {
  // Skips values that start with `*`, such as the heading `*Rules`, because they are not expected
  // in print as written. Only tags of one letter are removed: `x<y or <i>wide</i>` keeps `x<y`,
  // `or` and `wide`. Empty strings may remain, but they do no harm, since every text includes
  // them.
  if (typeof value === 'string') {
    if (/^\*|^sess/.test(value)) return [];
    return value.replace(/<\/?[a-z]>/g, ' ').split(/\s+/);
  }
  // Numbers and null hold no words. Arrays and objects are searched to any depth, and only their
  // values count, not their property names.
  if (!value || typeof value !== 'object') return [];
  return Object.entries(value).flatMap(([name, inner]) => wordsOf(inner, name || key));
}

/** Returns the texts that the editor shows, in capitals and without blanks. */
function textInEditor(plan: object): string {
  const page = layoutPlan(Object.assign(new SessionEntityBean(), structuredClone(plan)), () => '');
  const isRecord = (key: string) => ['record', 'sessp', 'template'].includes(key);
  // Whatever is stored under these keys is left out, so a word counts only if it occurs elsewhere
  // in the layout. JSON writes a line break as a backslash and an `n`, which the blank pattern
  // below would not match.
  const text = JSON.stringify(page, (key, value) => (isRecord(key) ? undefined : value));
  return text.replaceAll('\\n', '').replace(/\s/g, '').toUpperCase();
}

it.each(Object.keys(planTemplates))(
  'prints every word without overlaps with the template "%s", and the editor shows it',
  async (template) => {
    const { pages, text, title, height } = await print(
      { ...hardPlan, template },
      'https://example.org/published/p1',
    );
    expect(title).toBe(hardPlan.title);

    // Without blanks and in capitals, a word is found even if it was broken across lines or
    // printed in upper case.
    const printed = text.replace(/\s/g, '').toUpperCase();
    const { header, footer, evaluation } = templateOf(template);
    // Templates differ in the fields they print, so the expected words come from the cells that
    // this template marks for printing.
    const bound = [header, footer, evaluation]
      .flatMap(({ rows }) => rows.flatMap(({ columns }) => columns))
      .filter((cell) => cell.printDisplay)
      .map((cell) => cell.sessionVar);
    // Sections are expected with every template, other values only if a cell is bound to them.
    // Header fields are matched one by one: a template with just `headerFields[0]` has to print
    // `Field0` but not `Field1`.
    const shown = Object.entries(hardPlan).flatMap<unknown>(([name, value]) =>
      name === 'headerFields'
        ? hardPlan.headerFields.filter((_, index) => bound.includes(`headerFields[${index}]`))
        : name === 'sections' || bound.includes(name)
          ? [value]
          : [],
    );
    // Without a first column called "Time", the duration `15 minutes` need not appear, so its two
    // words are excused here and in the editor check.
    const hasTime = templateOf(template).columnHeaders.columns[0]?.title === 'Time';
    const missing = new Set(wordsOf(shown).filter((word) => !printed.includes(word.toUpperCase())));
    if (!hasTime) ['15', 'minutes'].forEach((word) => missing.delete(word));
    // Comparing lists instead of a count makes a failure name the missing words.
    expect([...missing]).toEqual([]);
    const inEditor = textInEditor({ ...hardPlan, template });
    const times = hasTime ? [] : ['15', 'minutes'];
    expect(
      wordsOf(shown).filter(
        (word) => !times.includes(word) && !inEditor.includes(word.toUpperCase()),
      ),
    ).toEqual([]);

    for (const items of pages) {
      // A box reaches from the baseline to the top of the capitals: size 10 at `y` 100 ends at
      // 106. Descenders are not counted.
      const boxes = items.map((item) => ({ ...item, top: item.y + item.size * CAPITALS }));
      for (const box of boxes) {
        expect(box.y, box.text).toBeGreaterThan(5);
        expect(box.top, box.text).toBeLessThan(height - 10);
        // Boxes may touch or overlap slightly, by 1 across and 0.5 up and down, which absorbs
        // rounding. After a box from 100 to 150, a neighbour on the same line may start at 149.5,
        // but one at 148 is reported.
        const over = boxes.find(
          (other) =>
            other !== box &&
            other.x < box.x + box.width - 1 &&
            other.x + other.width > box.x + 1 &&
            other.y < box.top - 0.5 &&
            other.top > box.y + 0.5,
        );
        // Passes if nothing overlaps; otherwise the failure shows both texts.
        expect(over && [box.text, over.text]).toBeUndefined();
      }
    }
  },
);

// The page has other paths too, so only the difference counts: the same words with markup must add
// exactly two, one line through the first word and one under the second.
it('draws lines under and through text, also in letters that the fonts lack', async () => {
  const pathsIn = async (purpose: string) =>
    (await print({ template: 'simpleKVPortrait', purpose, sections: [] })).paths;
  const plain = await pathsIn('never שלום');
  expect(await pathsIn('<s>never</s> <u>שלום</u>')).toBe(plain + 2);
});
