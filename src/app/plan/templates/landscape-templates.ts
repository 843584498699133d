import {
  ColumnHeaders,
  PracticeLayout,
  type PlanTemplate,
  type TemplateRow,
} from './plan-template';
import { cell, heading, line, logo, picture, row, text, title } from './template-cells';

abstract class LandscapeTemplate implements PlanTemplate {
  width = 960;
  orientation = 'Landscape' as const;
  movieScale = 50;
  evaluation = { rows: [] as TemplateRow[] };
  columnHeaders = new ColumnHeaders([
    { title: 'Time', width: 30 },
    { title: 'Task / Activity / Session Content', width: 0 },
    { title: 'Coaching Points', width: 0 },
  ]);
  abstract documentName: string;
  abstract header: { rows: TemplateRow[] };
  abstract footer: { rows: TemplateRow[] };
}

export class StandardLandscapeTemplate extends LandscapeTemplate {
  documentName = 'Kestrova Standard A4 Landscape (UKCC Compliant)';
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
        text('Session Goals', 'purpose', { minHeight: 40 }),
        text('Personal Coaching Goals', 3, { minHeight: 40 }),
      ),
    ],
  };
  footer = {
    rows: [
      row(text('Other Comments', 4, { minHeight: 50 }), text('Evaluation', 5, { minHeight: 50 })),
    ],
  };
}

export class LessonPlanTemplate extends LandscapeTemplate {
  documentName = 'School Lesson Plan';
  header = {
    rows: [
      row(
        title({ name: 'Topic', borders: true }),
        line('Year', 0, { width: 160 }),
        line('Session', 1, { width: 160 }),
        line('Length of Session', 2, { width: 320 }),
      ),
      row(text('Aim', 'purpose'), text('Key Vocabulary', 3)),
      row(text('Resources', 4)),
    ],
  };
  footer = {
    rows: [
      row(text('Expected Outcomes', 5)),
      row(text('Final Plenary', 6)),
      row(text("Coach's Comment", 7)),
    ],
  };
  override columnHeaders = new ColumnHeaders();
  practiceLayout = new PracticeLayout(
    true,
    ['type2', 'type3'],
    { title: '2 Columns', columns: [0.666, 0.333] },
    { title: '3 Columns', columns: [0.333, 0.333, 0.333] },
  );
}

const organisationColumns = () =>
  new ColumnHeaders([
    { title: 'Content', width: 0.5 },
    { title: 'Key Points', width: 0.25 },
    { title: 'Differentiation / Maximise activity', width: 0.25 },
  ]);

const labelled = { minHeight: 20, sideBySide: true };

export class FenkLandscapeTemplate extends LandscapeTemplate {
  documentName = 'Fenk Landscape Template';
  header = {
    rows: [
      row(picture('fenkHeader.gif', 141, 'center')),
      row(line('Title', 'title', labelled), line('Personalise', 0, labelled)),
      row(line('Equipment', 'equipment'), line('Learning outcomes', 'purpose')),
    ],
  };
  footer = { rows: [row(text('Lesson Review', 1, { minHeight: 40 }))] };
  override columnHeaders = organisationColumns();
}

export class FenkPrimaryTemplate extends LandscapeTemplate {
  documentName = 'Fenk Primary Landscape Template';
  header = {
    rows: [
      row(
        picture('RidorevBalance.jpg', 60, 'left'),
        picture('fenkHeader.gif', 141, 'center'),
        picture('RidorevJumping.jpg', 60, 'right'),
      ),
      // The second, hidden field holds the colour of the band behind the first.
      row(line('', 0, { fontColour: 'white', fontSize: 14 }), line('', 1, { printDisplay: false })),
      row(line('Title', 'title', labelled), line('Personalise', 2, labelled)),
      row(text('Equipment', 'equipment', labelled), text('Learning outcomes', 'purpose', labelled)),
    ],
  };
  footer = { rows: [row(text('Lesson Review', 3, { minHeight: 40 }))] };
  override columnHeaders = organisationColumns();
}

const signed = (role: string) => [text(`${role}:\n\nSigned:`), text('Print Name'), text('Date')];
const signature = (name: string) => [
  text(name, '', { width: 0.4 }),
  text('Print Name', '', { width: 0.4 }),
  text('Date'),
];

export class JolmLevel2Template extends LandscapeTemplate {
  documentName = 'Jolm Level 2 Template 2010';
  header = {
    rows: [
      row(
        title({ name: '' }),
        cell('Level 2 Coaching Session Plan', '', {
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
  footer = {
    rows: [
      row(text('Contingency Plan', 10)),
      row(...signature('Signature of Coach Leading Session')),
      row(...signature('Signature of Witness/Mentor')),
    ],
  };
  override evaluation = {
    rows: [
      row(heading('Coaching Session Evaluation', { multiLine: true })),
      row(
        text('Venue', 11, { sideBySide: true }),
        text('Club or Team', 12, { sideBySide: true }),
        text('Date of Session', 13, { sideBySide: true }),
        text('Completed by', 14, { sideBySide: true }),
      ),
      row(text('Were the goals/objectives of the session met? How?', 15)),
      row(text('Is there  anything  you would  change?', 16)),
      row(heading('Feedback From Others', { multiLine: true })),
      row(
        text(
          'Did you receive  feedback from others?\nWhat  was  the method of feedback and who from?',
          17,
        ),
      ),
      row(heading('Self Evaluation', { multiLine: true })),
      row(text('What  were  your areas of strength?', 18)),
      row(
        text('What are your priorities for development\nand  your personal  action  plan?', '', {
          width: 0.2,
        }),
        text('Development', 19),
        text('Action', 20),
      ),
      row(...signed('Coach leading session'), ...signed('Witness / mentor')),
    ],
  };
}
