/*
 * Turns a session plan into the sections, rows, columns and notes that the page layout works on.
 * Control runs from setupDoc down through rowOf and noteOf, and withoutDeleted filters the entries
 * at each level. Positions, widths and heights are all 0 here; the layout fills them in later by
 * changing these same objects.
 */
import type { Settings } from '../../core/settings';
import { sectionsOf } from '../../plan/clipboard-plan';
import { diagramPicture, diagramTitle } from '../../plan/diagram-picture';
import { diagramSize } from '../../plan/diagram-size';
import { templateFor } from '../../plan/layout/page-layout';
import { withoutDeleted } from '../../plan/plan-edits';
import type { PracticeVariantBean } from '../../plan/practice-variant';
import type {
  PracticeNoteBean,
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
} from '../../plan/session-plan';
import { type ColumnHeader, isTimeColumn } from '../../plan/templates/plan-template';
import { inCapitals } from '../../ui/texts';
import { paragraphsOf } from './markup';
import { TooManyDiagrams } from './print-errors';
import type {
  PrintedColumn,
  PrintedNote,
  PrintedPicture,
  PrintedPlan,
  PrintedRow,
} from './printed-plan';

/** Highest number of diagrams in one note. */
const MOST_PICTURES = 3;

export interface PictureSource {
  hosts: Settings;
  drillPicture(drill: PracticeVariantBean): string | undefined;
}

/** Converts a plan for printing, with its texts and pictures but without positions. */
export function setupDoc(plan: SessionEntityBean, source: PictureSource): PrintedPlan {
  const template = templateFor(plan);
  // Changes the template in place, and the same object goes into the result, so the layout sees
  // only the cells meant for print. A row may lose all its cells; calculateCells leaves such rows
  // out.
  for (const { rows } of [template.header, template.footer]) {
    for (const row of rows) row.columns = row.columns.filter(({ printDisplay }) => printDisplay);
  }
  const headers = template.columnHeaders.columns;
  const addressOf = (entry: SessionPracticeBean) =>
    diagramPicture(entry, source.hosts, source.drillPicture);
  // An empty address marks an entry that noteOf will drop. The plan's own movieScale wins unless
  // it is 0 or missing.
  const pictureOf = (entry: SessionPracticeBean): PrintedPicture => ({
    // Links to videos without a diagram are not printed.
    address: entry.practiceVariant || entry.customPractice ? addressOf(entry) : '',
    name: diagramTitle(entry),
    // The same size as on the screen.
    ...diagramSize(entry, plan.movieScale || template.movieScale),
  });
  const sections = withoutDeleted(sectionsOf(plan)).map(({ title, practices }) => {
    const rows = withoutDeleted(practices).map((row) => rowOf(row, headers, pictureOf));
    // An empty section still needs a row, because its title and the column names are drawn above
    // one.
    const columns = headers.map(() => columnOf([]));
    // The row has no title and no notes, so it adds no height of its own. A section with neither
    // title nor rows stays without rows.
    if (title && !rows.length) rows.push({ title: '', columns, y: 0, height: 0, page: 0 });
    return { title: inCapitals(title), rows };
  });
  return { template, sections };
}

function rowOf(
  { title, duration, columns }: SectionPracticeBean,
  headers: readonly ColumnHeader[],
  pictureOf: (entry: SessionPracticeBean) => PrintedPicture,
): PrintedRow {
  const own = withoutDeleted(columns).map(({ notes }) =>
    columnOf(withoutDeleted(notes).map((note) => noteOf(note, pictureOf))),
  );
  // The time column must come before the padding below: with three headers and one column of
  // notes, the row grows to two and is then filled up to three. A row with neither columns nor a
  // duration stays without columns.
  if (isTimeColumn(headers[0]) && (own.length || duration)) {
    own.unshift({ ...columnOf([blockOf('', duration ?? '')]), isTime: true });
  }
  // As in the editor, a row has at least one column for each column name.
  while (own.length && own.length < headers.length) own.push(columnOf([]));
  return { title: inCapitals(title), columns: own, y: 0, height: 0, page: 0 };
}

/**
 * Makes a new object on each call, because the layout writes x and width into every column.
 */
const columnOf = (notes: PrintedNote[]): PrintedColumn => ({
  isTime: false,
  x: 0,
  width: 0,
  notes,
});

function noteOf(
  { heading, notes, sessionPractices }: PracticeNoteBean,
  pictureOf: (entry: SessionPracticeBean) => PrintedPicture,
): PrintedNote {
  const pictures = withoutDeleted(sessionPractices)
    .map(pictureOf)
    .filter(({ address }) => address);
  // Counts only pictures that have an address, so three diagrams and a video link pass, while four
  // diagrams stop the whole conversion.
  if (pictures.length > MOST_PICTURES) throw new TooManyDiagrams(pictures.length);
  // The pictures must follow the spread, or the empty list from blockOf would replace them.
  return { ...blockOf(heading ?? '', notes ?? ''), pictures };
}

function blockOf(heading: string, notes: string): PrintedNote {
  const text = paragraphsOf(notes);
  return { heading, text, pictures: [], lines: [], fontSize: 9, isBeside: false, y: 0, height: 0 };
}
