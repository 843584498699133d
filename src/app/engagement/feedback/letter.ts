/**
 * Turns the kind of feedback, the comment and the reasons into the subject and text of a letter.
 */
export type FeedbackKind = 'normal' | 'backToOld';

export interface Reason {
  text: string;
  isTicked: boolean;
}

/** Reasons for going back to the previous version. */
export const REASONS = [
  'It is difficult to use',
  'I can’t find what I want',
  'The previous version is easier',
  'It’s not working correctly',
  'Other',
];

export interface Letter {
  subject: string;
  text: string;
}

export function letterOf(kind: FeedbackKind, comment: string, reasons: readonly Reason[]): Letter {
  if (kind === 'normal') return { subject: 'General (Desktop)', text: comment };
  const ticked = reasons.filter(({ isTicked }) => isTicked);
  // Adds a line such as `*** Reason: Other` for each ticked reason, in list order. With none
  // ticked, the text is the comment alone.
  const text = comment + ticked.map((reason) => `\n*** Reason: ${reason.text}`).join('');
  return { subject: 'Return Old Kestrova (Desktop)', text };
}
