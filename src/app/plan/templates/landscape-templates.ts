import { jolmEvaluation, jolmFooter, jolmHeader } from './jolm-texts';
import {
  ColumnHeaders,
  PracticeLayout,
  type PlanTemplate,
  type TemplateRow,
} from './plan-template';
import { cell, logo, picture, row, text, title } from './template-cells';

export abstract class LandscapeTemplate implements PlanTemplate {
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
        cell('Year', 0, { width: 160 }),
        cell('Session', 1, { width: 160 }),
        cell('Length of Session', 2, { width: 320 }),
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
      row(cell('Title', 'title', labelled), cell('Personalise', 0, labelled)),
      row(cell('Equipment', 'equipment'), cell('Learning outcomes', 'purpose')),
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
      row(cell('', 0, { fontColour: 'white', fontSize: 14 }), cell('', 1, { printDisplay: false })),
      row(cell('Title', 'title', labelled), cell('Personalise', 2, labelled)),
      row(text('Equipment', 'equipment', labelled), text('Learning outcomes', 'purpose', labelled)),
    ],
  };
  footer = { rows: [row(text('Lesson Review', 3, { minHeight: 40 }))] };
  override columnHeaders = organisationColumns();
}

export class JolmLevel2Template extends LandscapeTemplate {
  documentName = 'Jolm Level 2 Template 2010';
  header = jolmHeader(2);
  footer = jolmFooter('Coach Leading Session', 'Witness/Mentor');
  override evaluation = jolmEvaluation(
    ['Coach leading session', 'Witness / mentor'],
    ['Venue', 'Club or Team', 'Date of Session', 'Completed by'],
  );
}
