/*
 * Checks that a story's markup becomes plain text, cut at the given length.
 */
import { expect, it } from 'vitest';
import { storyStart } from './rated-session';

// The first story has exactly 40 characters and stays whole. The second has 41, so it is cut to 40
// and gains three dots.
it.each([
  ['Forty characters and not a single more..', 'Forty characters and not a single more..'],
  ['Forty characters and not a single more...', 'Forty characters and not a single more.....'],
  ['<ul><li>Passing &amp; moving</li><li>Scoring</li></ul>', 'Passing & moving Scoring'],
  [
    '<p>Long enough to be cut <b class="wide">inside a tag</b></p>',
    'Long enough to be cut inside a tag',
  ],
  ['<img src=x onerror=alert(1)>Hello', 'Hello'],
  [undefined, ''],
])('shortens the story %j to plain text', (markup, start) => {
  expect(storyStart(markup, 40)).toBe(start);
});
