/*
 * Checks which drills count as videos, how stored answers turn into plain text, and which users
 * are invited to answer.
 */
import { expect, it } from 'vitest';
import { answerText, isDrillVideo } from './card-texts';

it.each([
  [{ fileType: '2' }, true],
  [{ fileType: 'CHLK' }, false],
  [{ fileName: 'tip-one', sportCodeId: 1003 }, false],
  [{ fileName: 'tip-one', sportCodeId: 1011 }, true],
])('recognises whether the drill %o is a video', (drill, plays) => {
  expect(isDrillVideo(drill)).toBe(plays);
});

// "%C3%A9" is valid UTF-8 and "%E9" alone is not, yet both give "é". The small letters in "%ef"
// keep "100%effort" as typed.
it.each([
  ['<p>Two%20lines</p><p>and more</p>', 'Two lines and more'],
  ['<b>Not &lt;b&gt; &amp;</b>A&lt;B 3 < 4', 'Not <b> &A<B 3 < 4'],
  ['100% sure, %zz', '100% sure, %zz'],
  ['caf%E9 %C3%A9', 'café é'],
  ['Give 100%effort for 3*10 reps', 'Give 100%effort for 3*10 reps'],
])('shows the answer "%s" as plain text', (message, text) => {
  expect(answerText({ answer: { message } })).toBe(text);
});

it('invites only those to answer a question who can', () => {
  expect(answerText({})).toMatch(/no answer yet. Can you help/);
  expect(answerText({}, false)).toMatch(/no answer yet.$/);
});
