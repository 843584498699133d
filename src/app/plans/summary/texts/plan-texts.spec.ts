/*
 * Checks which fields `textEntries` offers for a plan, and what the two markup helpers find.
 */
import { expect, it } from 'vitest';
import { commentsIn, isTooRich, textEntries, textsOf } from './plan-texts';

it.each([
  [{}, ['title', 'purpose']],
  [{ longStory: 'Long' }, ['title', 'purpose', 'longStory']],
  [{ shortStory: 'Short' }, ['publicTitle', 'shortStory']],
  [{ shortStory: 'Short', longStory: 'Long' }, ['publicTitle', 'shortStory', 'longStory']],
])('a plan with %o can be edited in the fields %j', (plan, names) => {
  // `textsOf` turns missing texts into '', which `textEntries` takes as absent.
  const texts = textsOf({ sessionEntityId: 1, title: 'Corners', ...plan });
  expect(textEntries(texts).map(({ name }) => name)).toEqual(names);
});

it('finds the comments of a text, and what its editor would lose', () => {
  // The second comment contains a line break, so the pattern's dot must match those too.
  expect(commentsIn('<p>Go</p><!-- PDFONLY --><!--\nA -->')).toBe('<!-- PDFONLY --><!--\nA -->');
  expect(['<p>Go</p>', '<h3>Aim</h3>', '<table>'].map(isTooRich)).toEqual([false, true, true]);
});
