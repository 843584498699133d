import { expect, it } from 'vitest';
import { accepted, unrefused } from './accepted';

it.each([
  ['success', true],
  ['thanks for telling us', true],
  ['{"comment": "error: no role, ENV-01, pleaseLogin.jsp"}', true],
  [' \n', false],
  ['null\n', false],
  ['{ }', false],
  ['[]\n', false],
  ['error', false],
  ['\n Error: no such comment', false],
  ['planner error', false],
  ['\n no role ', false],
  ['<form action="/drills/pleaseLogin.jsp">', false],
  ['<p>Login Failed</p>', false],
  ['<p>Expired Page</p>', false],
  ['requiresAdminAccess.jsp', false],
  ['Admin access is required', false],
])('takes the text "%s" for success: %s', (reply, isSuccess) => {
  expect(accepted(reply)).toBe(isSuccess);
});

it('lets a form answer with nothing, but not with a refusal', () => {
  expect(['', null, 'thanks', 'error', 'no role'].map(unrefused)).toEqual([
    true,
    true,
    true,
    false,
    false,
  ]);
});

it('takes a record for success, and none for a failure', () => {
  const replies = [{ done: 1 }, [{}], {}, [], null, undefined];
  expect(replies.map((reply) => accepted(reply))).toEqual([true, true, false, false, false, false]);
  expect([true, false].map((reply) => accepted(reply as never))).toEqual([true, false]);
  const saved: { id?: number }[] = [{ id: 5 }, {}, { id: 0 }];
  expect(saved.map((reply) => accepted(reply, 'id'))).toEqual([true, false, false]);
});
