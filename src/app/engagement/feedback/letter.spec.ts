/*
 * Checks subject and text of the letters for both kinds of feedback. The `normal` case has a
 * ticked reason to show that it is left out.
 */
import { expect, it } from 'vitest';
import { letterOf, REASONS } from './letter';

/**
 * Positions count from 1, so `reasons(1, 5)` ticks the first and the last.
 */
const reasons = (...ticked: number[]) =>
  REASONS.map((text, index) => ({ text, isTicked: ticked.includes(index + 1) }));

it.each([
  ['normal', reasons(1), 'General (Desktop)', 'Too slow & "loud"'],
  ['backToOld', reasons(), 'Return Old Kestrova (Desktop)', 'Too slow & "loud"'],
  [
    'backToOld',
    reasons(1, 5),
    'Return Old Kestrova (Desktop)',
    'Too slow & "loud"\n*** Reason: It is difficult to use\n*** Reason: Other',
  ],
] as const)('writes a letter of the kind %s', (kind, ticked, subject, text) => {
  expect(letterOf(kind, 'Too slow & "loud"', ticked)).toEqual({ subject, text });
});
