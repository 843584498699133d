import { ColumnHeaders, type PlanTemplate, type TemplateRow } from './plan-template';
import { cell, logo, row, text, title } from './template-cells';

abstract class PortraitTemplate implements PlanTemplate {
  width = 640;
  orientation = 'Portrait' as const;
  movieScale = 75;
  footer = { rows: [] as TemplateRow[] };
  evaluation = { rows: [] as TemplateRow[] };
  columnHeaders = new ColumnHeaders([
    { title: 'Time', width: 30 },
    { title: 'Task / Activity / Session Content', width: 0 },
  ]);
  abstract documentName: string;
  abstract header: { rows: TemplateRow[] };
}

export class DefaultPortraitTemplate extends PortraitTemplate {
  documentName = 'Kestrova Standard A4 Portrait';
  header = {
    rows: [
      row(title(), logo({ sideBySide: true, width: 110 })),
      row(
        cell('Date', 'date', { width: 80 }),
        text('Venue', 'venue', { width: 184 }),
        text('Duration', 0, { width: 116 }),
        text('No of Players', 1, { width: 116 }),
        text('Ability / Level', 2),
      ),
      row(text('Equipment', 'equipment'), text('Purpose', 'purpose', { minHeight: 40 })),
    ],
  };
}

export class SimplePortraitTemplate extends DefaultPortraitTemplate {
  override documentName = 'Kestrova Simple A4 Portrait';
}

export class StandardPortraitTemplate extends PortraitTemplate {
  documentName = 'Kestrova Standard A4 Portrait';
  header = {
    rows: [
      row(title(), logo()),
      row(
        cell('Date', 'date', { width: 80 }),
        cell('Venue', 'venue', { width: 184 }),
        cell('Duration', 0, { width: 116 }),
        cell('No of Players', 1, { width: 116 }),
        cell('Ability / Level', 2),
      ),
      row(cell('Equipment', 'equipment'), text('Personal Coaching Goals', 3, { minHeight: 40 })),
      row(text('Session Goals', 'purpose', { minHeight: 40 })),
    ],
  };
  override columnHeaders = new ColumnHeaders([
    { title: 'Time', width: 30 },
    { title: 'Task / Activity / Session Content', width: 0 },
    { title: 'Coaching Points', width: 0 },
  ]);
}
