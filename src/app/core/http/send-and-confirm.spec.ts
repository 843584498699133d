/*
 * Feeds sendAndConfirm one reply or failure at a time and checks whether the change counts as
 * made, refused or unconfirmed. The helpers turn a rejection into the user's message, so comparing
 * one value tells these outcomes apart. Small terms objects play the check on the server and are
 * combined by spreading.
 */
import { HttpErrorResponse } from '@angular/common/http';
import { of, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { notSaved, notSent, sendAndConfirm, type Terms } from './send-and-confirm';

/**
 * Both texts must match what notSaved builds from the word "rating", which the helpers pass to it.
 */
const NOT_SAVED = 'Your rating was not saved. Please try again.';
const UNCONFIRMED = 'We could not confirm that your rating was saved. Please try again.';

const resultOf = (reply: unknown, terms?: Terms<unknown, unknown>) =>
  sendAndConfirm(of(reply), terms).catch((error) => notSaved(error, 'rating'));

const failed = (failure: unknown, terms?: Terms<unknown, unknown>) =>
  sendAndConfirm(
    throwError(() => failure),
    terms,
  ).catch((error) => notSaved(error, 'rating'));

/**
 * The three outcomes of a check: a truthy value is the result, false becomes null for "not made",
 * and a rejection becomes undefined for "unknown".
 */
const found = { find: async () => 'found' };
const isAbsent = { find: async () => false };
const isUnknown = { find: () => Promise.reject(new Error('offline')) };
const needed = { read: () => 'read' };

it.each([
  'error',
  '\n Error: no such comment',
  '"error"',
  'planner error',
  '\n no role ',
  'false',
  false,
  '<form action="/drills/pleaseLogin.jsp">',
  '<p>Login Failed</p>',
  '<p>Expired Page</p>',
  'requiresAdminAccess.jsp',
  'Admin access is required',
])('treats the answer "%s" as a refusal, whatever the server has stored', async (reply) => {
  // The check would answer "found", so this also shows that a refusal throws before the server is
  // asked.
  expect(await resultOf(reply, found)).toBe(NOT_SAVED);
});

it.each(['success', 'thanks for telling us', 'true', true, { id: 1 }, [{}]])(
  'treats the answer "%s" as success, without checking the server',
  async (reply) => expect(await resultOf(reply, isAbsent)).toBe(true),
);

it("does not mistake users' words for an answer of the server", async () => {
  // The general pattern for refusals is anchored at the start of the text, so "error" inside a
  // field does not match it.
  expect(await resultOf('{"comment": "error: no role, ENV-01, pleaseLogin.jsp"}')).toBe(true);
  expect(await resultOf('This address is taken', { refusal: /taken/ })).toBe(NOT_SAVED);
});

it.each(['', ' \n', 'null\n', '{ }', '[]', null, {}, []])(
  'checks the server after the empty answer "%s"',
  async (reply) => {
    expect(await resultOf(reply, found)).toBe('found');
    expect(await resultOf(reply, isAbsent)).toBe(NOT_SAVED);
    // If the server can't be checked, an empty answer is enough for an action that returns nothing.
    expect(await resultOf(reply, isUnknown)).toBe(true);
    // Without `find` the outcome is as unknown as after a failed check.
    expect(await resultOf(reply)).toBe(true);
    // An empty answer never reaches `read`, and once `read` is given, it no longer counts as
    // success.
    expect(await resultOf(reply, needed)).toBe(UNCONFIRMED);
  },
);

/**
 * Mimics Angular's error for a reply with status 200 that is not valid JSON; the raw text is in
 * `error.text`.
 */
const unreadable = (text: string) =>
  new HttpErrorResponse({ status: 200, error: { error: new SyntaxError(), text } });

// `ifAbsent` differs only where no answer came. After 503 a missing change is final, so the
// message is NOT_SAVED; after 504 the server may still be working, so it stays UNCONFIRMED. A
// refusing status such as 403 throws before any check, even if the change would be found.
it.each([
  {
    failure: 'Something bad happened',
    unchecked: UNCONFIRMED,
    ifFound: 'found',
    ifAbsent: UNCONFIRMED,
  },
  {
    failure: new HttpErrorResponse({ status: 0 }),
    unchecked: UNCONFIRMED,
    ifFound: 'found',
    ifAbsent: UNCONFIRMED,
  },
  { failure: 504, unchecked: UNCONFIRMED, ifFound: 'found', ifAbsent: UNCONFIRMED },
  { failure: 200, unchecked: UNCONFIRMED, ifFound: 'found' },
  { failure: 503, unchecked: UNCONFIRMED, ifFound: 'found' },
  { failure: unreadable('<html>Hotel</html>'), unchecked: UNCONFIRMED, ifFound: 'found' },
  { failure: unreadable('error'), unchecked: NOT_SAVED, ifFound: NOT_SAVED },
  { failure: new HttpErrorResponse({ status: 403 }), unchecked: NOT_SAVED, ifFound: NOT_SAVED },
  { failure: 404, unchecked: NOT_SAVED, ifFound: NOT_SAVED },
  { failure: 'ENV-01', unchecked: NOT_SAVED, ifFound: NOT_SAVED },
])(
  'decides after the failure $failure whether the change was made',
  async ({ failure, unchecked, ifFound, ifAbsent = NOT_SAVED }) => {
    expect(await failed(failure)).toBe(unchecked);
    expect(await failed(failure, isUnknown)).toBe(unchecked);
    expect(await failed(failure, found)).toBe(ifFound);
    expect(await failed(failure, isAbsent)).toBe(ifAbsent);
  },
);

it.each([
  { onLine: true, heading: 'Not Confirmed' },
  { onLine: false, heading: 'Invite Failed' },
])('after a mail without an answer, sent with onLine $onLine, says "$heading"', async (device) => {
  const line = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(device.onLine);
  const sending = sendAndConfirm(throwError(() => new HttpErrorResponse({ status: 0 })));
  // The connection is read synchronously when the call starts, so the spy can go before the
  // promise settles. With `isRepeated`, it would be read only after the check.
  line.mockRestore();
  const error = await sending.catch((reason: unknown) => reason);
  expect(notSent(error, 'It was not sent.', 'Invite Failed')[1]).toBe(device.heading);
});

it('checks the server first if an earlier try may have succeeded', async () => {
  const again = { isRepeated: true };
  // A change that is found makes the request unnecessary. Only a known absence lets it go out,
  // giving "read"; an unknown state stops it, since sending could make the change twice.
  expect(await resultOf('made', { ...needed, ...found, ...again })).toBe('found');
  expect(await resultOf('made', { ...needed, ...isAbsent, ...again })).toBe('read');
  expect(await resultOf('made', { ...needed, ...isUnknown, ...again })).toBe(UNCONFIRMED);
});

it('rejects an answer without the expected contents, unless the server has made the change', async () => {
  const lacking = { read: (reply: unknown) => (reply as { id?: number }).id };
  expect(await resultOf({ id: 5 }, lacking)).toBe(5);
  // The reply is not empty but lacks `id`, so `read` gives nothing and only a check could settle
  // the outcome.
  expect(await resultOf({ name: 'a' }, lacking)).toBe(UNCONFIRMED);
  expect(await resultOf({ name: 'a' }, { ...lacking, ...found })).toBe('found');
});
