import { of, throwError } from 'rxjs';
import { expect, it } from 'vitest';
import { carryOut, nobodyKnows, notSaved } from './carry-out';

const NOT_SAVED = 'Your rating was not saved. Please try again.';
const UNSURE = 'We could not confirm that your rating was saved. Please try again.';

const isThere = async () => 'found';
const isNotThere = async () => undefined;

it.each([
  { reply: 'done', find: nobodyKnows, result: 'read' },
  { reply: 'error: no such drill', find: isThere, result: NOT_SAVED },
  { reply: 'no role', find: isThere, result: NOT_SAVED },
  { reply: ' ', find: isThere, result: 'found' },
  { reply: 'cut of', find: isThere, result: 'found' },
  { reply: undefined, find: isThere, result: 'found' },
  { reply: undefined, find: isNotThere, result: NOT_SAVED },
  { reply: undefined, find: nobodyKnows, result: UNSURE },
])('tells what came of "$reply": $result', async ({ reply, find, result }) => {
  const deed = reply === undefined ? throwError(() => 0) : of(reply);
  const read = (text: string) => (text === 'done' ? 'read' : undefined);
  const told = carryOut<string>(deed, read, find).catch((error) => notSaved(error, 'rating'));
  expect(await told).toBe(result);
});
