/*
 * Turns a plan's records into the blocks of one page, with sizes in points. layoutPlan first fills
 * in what the plan lacks, then goes down from sections to rows, columns, notes and diagrams,
 * handing the same context to each section. Records flagged deleted are skipped before anything is
 * numbered, so the indexes in the blocks are positions on the page and not in the stored lists.
 * Sections, rows, notes and diagrams keep a reference to their record. The plan is changed on the
 * way, so callers must not expect it to stay as it was.
 */
import { inCapitals } from '../../ui/texts';
import { sectionsOf } from '../clipboard-plan';
import { diagramSize } from '../diagram-size';
import { PdfPracticeNote, PdfSessionPractice } from '../layout-model';
import { withoutDeleted } from '../plan-edits';
import type {
  PracticeNoteBean,
  SectionPracticeBean,
  SessionEntityBean,
  SessionPracticeBean,
  SessionSectionBean,
} from '../session-plan';
import { templateOf } from '../templates';
import type { PlanTemplate } from '../templates/plan-template';
import { layoutCells } from './cell-rows';
import { hasTimeColumn, pageColumnWidths } from './column-widths';
import { PADDING, pageSizes, type Size } from './page-sizes';
import type {
  CellsBlock,
  PageColumn,
  PageSection,
  PracticeRowBlock,
  SectionHeadingBlock,
} from './render-object';

/** Returns the address of a diagram's picture: see `diagramPicture`. */
export type DiagramPicture = (entry: SessionPracticeBean) => string;

/** A whole plan, laid out as one page of A4 width. */
export interface PlanPage {
  template: PlanTemplate;
  outerPage: Size;
  innerPage: Size;
  header?: CellsBlock;
  sections: PageSection[];
  footer?: CellsBlock;
  evaluation?: CellsBlock;
}

/** Returns the plan's template, which is the same on the screen and on paper. */
export function templateFor({ template }: Pick<SessionEntityBean, 'template'>): PlanTemplate {
  // A record can hold null here, so a missing name is looked up as an empty one.
  return templateOf(template ?? '');
}

/** Adds what the layout needs: a diagram scale, and sections if the plan is a clipboard. */
export function completePlan(plan: SessionEntityBean, template = templateFor(plan)): void {
  // A scale of 0 counts as missing. The plan's own scale comes first, then the template's, then
  // 50.
  plan.movieScale ||= template.movieScale || 50;
  // Deleted sections count here: a plan whose sections are all flagged deleted stays a plan
  // without visible sections, and isn't rebuilt from its drills.
  if (!plan.sections?.length) plan.sections = ifNoSections(plan);
}

/** Turns a clipboard into a plan and returns its one section, with a row for each drill. */
export function ifNoSections(plan: SessionEntityBean): SessionSectionBean[] {
  // A template that is already named is kept, but the session type is overwritten in any case.
  plan.template ||= 'simpleKVPortrait';
  plan.sessionType = 2010;
  // sectionsOf gets a shallow copy with an empty list of sections; the caller has to store the
  // result in the plan.
  return sectionsOf({ ...plan, sections: [] });
}

/** Adds what a plan lacks, then lays it out. */
export function layoutPlan(plan: SessionEntityBean, picture: DiagramPicture): PlanPage {
  const template = templateFor(plan);
  // This must come before the sections are laid out, as they read plan.sections and
  // plan.movieScale.
  completePlan(plan, template);
  // Cells that aren't printed are taken out of the template object itself, before layoutCells gets
  // it. Doing this again changes nothing. The evaluation form isn't filtered.
  for (const area of [template.header, template.footer]) {
    for (const row of area.rows) row.columns = row.columns.filter((cell) => cell.printDisplay);
  }
  const { outerPage, innerPage } = pageSizes(template.orientation);
  const cells = (type: CellsBlock['type']) => layoutCells(type, plan, template, innerPage.width);
  return {
    template,
    outerPage,
    innerPage,
    header: cells('header'),
    sections: withoutDeleted(plan.sections).map((section, index) =>
      layoutSection(section, index, { plan, template, width: innerPage.width, picture }),
    ),
    footer: cells('footer'),
    evaluation: cells('evaluation'),
  };
}

/**
 * What stays the same for all sections of one layout; `width` is that of the inner page.
 */
interface Context {
  plan: SessionEntityBean;
  template: PlanTemplate;
  width: number;
  picture: DiagramPicture;
}

function layoutSection(record: SessionSectionBean, index: number, context: Context): PageSection {
  const rows = withoutDeleted(record.practices);
  return {
    header: layoutHeading(record, index, rows[0], context),
    practiceRows: rows.map((row, practiceIndex) =>
      layoutRow(row, { sectionIndex: index, practiceIndex }, context),
    ),
    record,
  };
}

function layoutHeading(
  record: SessionSectionBean,
  sectionIndex: number,
  firstRow: SectionPracticeBean | undefined,
  { template, width }: Context,
): SectionHeadingBlock {
  const title = inCapitals(record.title);
  const headers = template.columnHeaders.columns;
  // The headings follow the first row's columns, so they line up with that row. There are at least
  // as many widths as headings, even if the section has no row.
  const widths = pageColumnWidths(template, width, firstRow?.columns?.length);
  const columnHeaders = {
    width,
    height: 6 + 2 * PADDING.header,
    columns: headers.map((column, at) => ({
      title: column.title.toUpperCase(),
      width: widths[at],
    })),
  };
  return {
    type: 'sectionHeader',
    pdfLayout: { height: 40 },
    fontSize: 12,
    heading: { sectionIndex, title, width, height: title ? 10 + 3 * PADDING.default : 0 },
    ...(sectionIndex === 0 && firstRow && { columnHeaders }),
  };
}

function layoutRow(
  record: SectionPracticeBean,
  position: { sectionIndex: number; practiceIndex: number },
  { plan, template, width, picture }: Context,
): PracticeRowBlock {
  const columns = record.columns ?? [];
  const isTimed = hasTimeColumn(template);
  return {
    type: 'sessionPracticeRow',
    ...position,
    width,
    title: inCapitals(record.title),
    ...(isTimed && { duration: record.duration ?? '' }),
    columns: pageColumnWidths(template, width, columns.length).map((each, at): PageColumn => {
      // The time column has no record, so it holds no notes.
      if (isTimed && at === 0) return { isTime: true, width: each, pdfPracticeNotes: [] };
      // With a time column, page column 1 shows record column 0. A page column beyond the record's
      // columns stays empty.
      const notes = withoutDeleted(columns[isTimed ? at - 1 : at]?.notes);
      const laidOut = notes.map((note) => layoutNote(note, plan.movieScale, picture));
      return { width: each, pdfPracticeNotes: laidOut };
    }),
    record,
  };
}

function layoutNote(
  note: PracticeNoteBean,
  movieScale: number,
  picture: DiagramPicture,
): PdfPracticeNote {
  // flatMap lets an entry that can't be drawn vanish without leaving a gap, and each drawn one
  // takes its own record along, so later entries aren't matched by index.
  const diagrams = withoutDeleted(note.sessionPractices).flatMap((entry) => {
    // Only an entry with a variant but neither its practice nor a custom one is dropped; entries
    // without a variant, such as videos, pass.
    if (entry.practiceVariant && !entry.practiceVariant.practice && !entry.customPractice) {
      console.error('!sessp.practiceVariant.practice');
      return [];
    }
    const { width, height } = diagramSize(entry, movieScale);
    return [new PdfSessionPractice(picture(entry), width, height, entry)];
  });
  return new PdfPracticeNote(note.heading ?? '', note.notes ?? '', true, diagrams, true, note);
}
