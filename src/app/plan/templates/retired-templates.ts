import { jolmEvaluation, jolmFooter, jolmHeader } from './jolm-texts';
import { LandscapeTemplate, StandardLandscapeTemplate } from './landscape-templates';
import { ColumnHeaders, PracticeLayout, type PlanTemplate } from './plan-template';
import { cell, logo, row, text } from './template-cells';

/* Templates of older plans. New plans can't use them. */

class ProblemToSolveTemplate extends LandscapeTemplate {
  documentName = 'Kestrova Problem To Solve Landscape';
  header = {
    rows: [
      row(
        cell('Problem To Solve', 'title', { fontSize: 16, fontWeight: 'bold', width: 0.5 }),
        text('Duration', 0, { fontWeight: 'bold', width: 0.175 }),
        text('Min. Of Players', 1, { fontWeight: 'bold' }),
        text('Max. Of Players', 2, { fontWeight: 'bold' }),
        logo({ width: 160 }),
      ),
      row(text('Areas To Consider', 3, { width: 0.675 }), text('Session Objectives', 'purpose')),
    ],
  };
  footer = { rows: [] };
  override columnHeaders = new ColumnHeaders();
  practiceLayout = new PracticeLayout(
    true,
    ['type2', 'type3'],
    { title: '2 Columns', columns: [0, 0] },
    { title: '3 Columns', columns: [30, 0.5, 0] },
  );
}

class JolmLevel1Template extends LandscapeTemplate {
  documentName = 'Jolm Level 1 Template 2010';
  header = jolmHeader(1);
  footer = jolmFooter('Level 1 Coaching Assistant', 'Level 2 Coach Leading Session');
  override evaluation = jolmEvaluation([
    'Coaching assistant leading session',
    'Level 2 coach Witness / mentor',
  ]);
}

const fourColumns = ['Practice/Exercise', 'Instructions', 'Coaching Points', 'Progressions'].map(
  (name) => ({ title: name, width: 0 }),
);

class FourColumnTemplate extends StandardLandscapeTemplate {
  override documentName = '4 Column Lesson Plan A4 Landscape';
  override columnHeaders = new ColumnHeaders(fourColumns);

  constructor() {
    super();
    this.header.rows[2] = row(
      text('Aims of Session', 'purpose', { minHeight: 40 }),
      text('Notes', 3, { minHeight: 40 }),
    );
  }
}

class FourColumnTimeTemplate extends FourColumnTemplate {
  override documentName = '4 Column Lesson Plan A4 Landscape with Time';
  override columnHeaders = new ColumnHeaders([{ title: 'Time', width: 30 }, ...fourColumns]);
}

export const retiredTemplates: Record<string, new () => PlanTemplate> = {
  problemKVLandscape: ProblemToSolveTemplate,
  jolmLevel1Landscape2010: JolmLevel1Template,
  Col4KVLandscapeTime: FourColumnTimeTemplate,
  Col4KVLandscape: FourColumnTemplate,
};
