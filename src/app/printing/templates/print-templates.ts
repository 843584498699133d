/*
 * Describes the page layouts of older plans as data and picks the template for a key. A shared
 * base class supplies page settings and empty footer and evaluation parts, and the concrete
 * classes add a name and a header and replace whichever other parts they need. The lookup at the
 * end tries the older classes first and passes other keys on to the current plan templates. Its
 * classes are instantiated on each call, so the field objects written inside them are not shared
 * between two prints.
 */
import { planTemplates, templateOf } from '../../plan/templates';
import { StandardLandscapeTemplate } from '../../plan/templates/landscape-templates';
import {
  ColumnHeaders,
  PracticeLayout,
  type PlanTemplate,
  type TemplateRow,
} from '../../plan/templates/plan-template';
import { cell, heading, line, logo, row, text, title } from '../../plan/templates/template-cells';

/* Templates of older plans: they are still printed, but no new plan is made with them. */

abstract class OlderTemplate implements PlanTemplate {
  width = 960;
  /**
   * A plain field would widen to `string`; the assertion keeps the literal type.
   */
  orientation = 'Landscape' as const;
  movieScale = 50;
  /**
   * The assertion gives the empty list its row type, which the subclasses that override this field
   * have to match.
   */
  footer = { rows: [] as TemplateRow[] };
  evaluation = { rows: [] as TemplateRow[] };
  columnHeaders = new ColumnHeaders();
  /**
   * Subclass fields are set only after the base constructor has run, so nothing in this class may
   * read the name or the header during construction.
   */
  abstract documentName: string;
  abstract header: { rows: TemplateRow[] };
}

export class ProblemToSolveTemplate extends OlderTemplate {
  documentName = 'Kestrova Problem To Solve Landscape';
  header = {
    rows: [
      row(
        line('Problem To Solve', 'title', { fontSize: 16, fontWeight: 'bold', width: 0.5 }),
        text('Duration', 0, { fontWeight: 'bold', width: 0.175 }),
        text('Min. Of Players', 1, { fontWeight: 'bold' }),
        text('Max. Of Players', 2, { fontWeight: 'bold' }),
        logo({ width: 160 }),
      ),
      row(text('Areas To Consider', 3, { width: 0.675 }), text('Session Objectives', 'purpose')),
    ],
  };
  /**
   * The `columns` list of each choice has one entry per column: two for the first, three for the
   * second.
   */
  practiceLayout = new PracticeLayout(
    true,
    ['type2', 'type3'],
    { title: '2 Columns', columns: [0, 0] },
    { title: '3 Columns', columns: [30, 0.5, 0] },
  );
}

const signature = (name: string) =>
  row(text(name, '', { width: 0.4 }), text('Print Name', '', { width: 0.4 }), text('Date'));
/**
 * Returns loose cells rather than a row, so that two signers can be spread into a single row of
 * six cells.
 */
const signed = (role: string) => [text(`${role}\n\nSigned:`), text('Print Name'), text('Date')];

/**
 * The numbers in the cells run on across the parts without repeating: 0 to 9 in the header, 10 in
 * the footer and 11 to 16 in the evaluation. A new cell needs a number that is still free in the
 * whole template.
 */
export class JolmLevel1Template extends OlderTemplate {
  documentName = 'Jolm Level 1 Template 2010';
  header = {
    rows: [
      row(
        title({ name: '' }),
        cell('Level 1 Coaching Session Plan', '', {
          borders: false,
          fontSize: 14,
          textAlign: 'right',
          width: 200,
        }),
        logo(),
      ),
      row(
        text('Date', 'date', { width: 90 }),
        text('Time', 0, { width: 110 }),
        text('Session No', 1, { width: 120 }),
        text('Venue/Facility', 'venue'),
        text('Risk Assessment Complete', 2),
      ),
      row(text('Group & Age', 3), text('Coaches & Personnel', 4), text('Equipment / Resources', 5)),
      row(text('Ability', 6), text('Others', 7), text('Participants Needs', 8)),
      row(text('Objective', 9)),
    ],
  };
  /**
   * Replaces the empty footer of the base class as a whole; nothing is merged.
   */
  override footer = {
    rows: [
      row(text('Contingency Plan', 10)),
      signature('Signature of Level 1 Coaching Assistant'),
      signature('Signature of Level 2 Coach Leading Session'),
    ],
  };
  override evaluation = {
    rows: [
      row(heading('Coaching Session Evaluation', { multiLine: true })),
      row(text('Were the goals/objectives of the session met? How?', 11)),
      row(text('Is there  anything  you would  change?', 12)),
      row(heading('Feedback From Others', { multiLine: true })),
      row(
        text(
          'Did you receive  feedback from others?\nWhat  was  the method of feedback and who from?',
          13,
        ),
      ),
      row(heading('Self Evaluation', { multiLine: true })),
      row(text('What  were  your areas of strength?', 14)),
      row(
        text('What are your priorities for development\nand  your personal  action  plan?', '', {
          width: 0.2,
        }),
        text('Development', 15),
        text('Action', 16),
      ),
      row(
        ...signed('Coaching assistant leading session:'),
        ...signed('Level 2 coach Witness / mentor:'),
      ),
    ],
  };
  override columnHeaders = new ColumnHeaders([
    { title: 'Time', width: 30 },
    { title: 'Task / Activity / Session Content', width: 0 },
    { title: 'Coaching Points', width: 0 },
  ]);
}

/**
 * Both templates below use these same column objects, so changing one in place could affect later
 * prints.
 */
const fourColumns = ['Practice/Exercise', 'Instructions', 'Coaching Points', 'Progressions'].map(
  (name) => ({ title: name, width: 0 }),
);

export class FourColumnTemplate extends OlderTemplate {
  documentName = '4 Column Lesson Plan A4 Landscape';
  header = {
    rows: [
      row(title(), logo()),
      row(
        text('Date', 'date', { width: 80 }),
        text('Venue', 'venue', { width: 170 }),
        text('Duration', 0, { width: 110 }),
        text('No of Players', 1, { width: 110 }),
        text('Ability / Level', 2, { width: 136 }),
        text('Equipment', 'equipment'),
      ),
      row(
        text('Aims of Session', 'purpose', { minHeight: 40 }),
        text('Notes', 3, { minHeight: 40 }),
      ),
    ],
  };
  override footer = {
    rows: [
      row(text('Other Comments', 4, { minHeight: 50 }), text('Evaluation', 5, { minHeight: 50 })),
    ],
  };
  override columnHeaders = new ColumnHeaders(fourColumns);
}

/**
 * Header and footer are inherited, so a change to them in the parent shows here too. Only the name
 * and the columns differ: `Time` comes first, which makes five columns.
 */
export class FourColumnTimeTemplate extends FourColumnTemplate {
  override documentName = '4 Column Lesson Plan A4 Landscape with Time';
  override columnHeaders = new ColumnHeaders([{ title: 'Time', width: 30 }, ...fourColumns]);
}

/**
 * Holds the classes, not instances, so that each lookup can build its own object.
 */
const older: Record<string, new () => PlanTemplate> = {
  problemKVLandscape: ProblemToSolveTemplate,
  jolmLevel1Landscape2010: JolmLevel1Template,
  Col4KVLandscapeTime: FourColumnTimeTemplate,
  Col4KVLandscape: FourColumnTemplate,
};

/**
 * Current keys come first. A key present in both tables would be listed twice, and
 * `printTemplateOf` would choose the older class for it.
 */
export const printTemplateKeys = [...Object.keys(planTemplates), ...Object.keys(older)];

/** A fresh template for one print; a key that nobody knows gets the standard one. */
export function printTemplateOf(key: string): PlanTemplate {
  // `hasOwn` ignores inherited names: a key such as `toString` would otherwise find a function of
  // `Object.prototype` and try to construct it.
  return Object.hasOwn(older, key) ? new older[key]() : templateOf(key, StandardLandscapeTemplate);
}
