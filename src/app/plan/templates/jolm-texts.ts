import type { TemplateCell } from './plan-template';
import { cell, heading, logo, row, text, title } from './template-cells';

/* Texts in the coaching plans of one governing body, for all levels. */

/** Number of the last header field in the header and footer. */
const LAST = 10;

export const jolmHeader = (level: number) => ({
  rows: [
    row(
      title({ name: '' }),
      cell(`Level ${level} Coaching Session Plan`, '', {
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
});

const signature = (of: string) =>
  row(
    text(`Signature of ${of}`, '', { width: 0.4 }),
    text('Print Name', '', { width: 0.4 }),
    text('Date'),
  );

export const jolmFooter = (...signers: string[]) => ({
  rows: [row(text('Contingency Plan', LAST)), ...signers.map(signature)],
});

/** `about` holds the questions about the session itself, which come first on some levels. */
export function jolmEvaluation(signers: string[], about: string[] = []) {
  let last = LAST;
  const ask = (question: string, look: Partial<TemplateCell> = {}) => text(question, ++last, look);
  return {
    rows: [
      row(heading('Coaching Session Evaluation', { multiLine: true })),
      ...(about.length ? [row(...about.map((name) => ask(name, { sideBySide: true })))] : []),
      row(ask('Were the goals/objectives of the session met? How?')),
      row(ask('Is there  anything  you would  change?')),
      row(heading('Feedback From Others', { multiLine: true })),
      row(
        ask(
          'Did you receive  feedback from others?\nWhat  was  the method of feedback and who from?',
        ),
      ),
      row(heading('Self Evaluation', { multiLine: true })),
      row(ask('What  were  your areas of strength?')),
      row(
        text('What are your priorities for development\nand  your personal  action  plan?', '', {
          width: 0.2,
        }),
        ask('Development'),
        ask('Action'),
      ),
      row(
        ...signers.flatMap((role) => [
          text(`${role}:\n\nSigned:`),
          text('Print Name'),
          text('Date'),
        ]),
      ),
    ],
  };
}
