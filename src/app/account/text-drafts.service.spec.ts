/*
 * Checks that unfinished texts survive closing a field or the page, stay with their user and key,
 * and come back when sending fails. Each test calls start, which builds a new TextDraftsService
 * over the same localStorage, and then binds fields that act like the inputs of a page. Effects
 * run on TestBed.tick, so the helpers tick after a change; tests that leave the tick out do so to
 * check the last moment before closing. Storage is not cleared between tests, which is why they
 * use different user ids.
 */
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ChangeFailedError } from '../core/http/send-and-confirm';
import { ToastService } from '../core/toast.service';
import { CANCELLED, bindDraft, TextDraftsService } from './text-drafts.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

const person = (userAccountId: number) => ({ user: { userAccountId } }) as UserDetails;
/**
 * Shared by all the services that start() creates. A BehaviorSubject gives its current value to a
 * new subscriber, so a service learns the user as soon as it subscribes.
 */
const loggedInUser = new BehaviorSubject<UserDetails>({});

/** Starts the app as after a reload: only the device's storage remains. */
function start(userAccountId: number) {
  // Discards the old injector with its services, so whatever the new service knows must come from
  // localStorage or the user's record.
  TestBed.resetTestingModule();
  loggedInUser.next(person(userAccountId));
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: { loggedInUser } }],
  });
  const textDrafts = TestBed.inject(TextDraftsService);
  TestBed.tick();
  return textDrafts;
}

/**
 * Binds a signal to a draft key, as a page does with its input. An undefined key stands for a
 * field that belongs to nothing at the moment. moveTo changes the key of the same field and
 * returns the text it then shows.
 */
function field(first: string | undefined) {
  const field = signal('');
  const draftKey = signal(first);
  const { send } = TestBed.runInInjectionContext(() => bindDraft(field, draftKey));
  TestBed.tick();
  const type = (text: string) => {
    field.set(text);
    TestBed.tick();
  };
  const moveTo = (next: string | undefined) => {
    draftKey.set(next);
    TestBed.tick();
    return field();
  };
  return { text: field, type, moveTo, send };
}

// The subject outlives the tests, so the user of the previous one is removed here.
beforeEach(() => void loggedInUser.next({}));

it('keeps an unfinished text for its key and user until the field is emptied', () => {
  start(1);
  const reply = field('comment 7');
  reply.type('Half a');
  expect(reply.moveTo('comment 8')).toBe('');
  reply.type('Another');
  expect([reply.moveTo(undefined), reply.moveTo('comment 7')]).toEqual(['', 'Half a']);

  // The same key under another user shows nothing, and the text is still there when user 1
  // returns.
  start(2);
  expect(field('comment 7').text()).toBe('');

  start(1);
  const again = field('comment 7');
  expect(again.text()).toBe('Half a');
  again.type('');

  start(1);
  expect([field('comment 7').text(), field('comment 8').text()]).toEqual(['', 'Another']);
});

it('stores the letters that are typed just before the page closes', () => {
  start(1);
  const { text } = field('bio');
  // Set without a tick, so the effects have not yet seen this text when the page closes.
  text.set('The last letter');
  dispatchEvent(new Event('pagehide'));

  start(2);
  expect(field('bio').text()).toBe('');
  start(1);
  const again = field('bio');
  expect(again.text()).toBe('The last letter');
  // Emptying the field must also delete the stored text, or it would be back after the next start.
  again.type('');
  start(1);
  expect(field('bio').text()).toBe('');
});

it('stores the letters that are typed just before the field closes', () => {
  start(1);
  // This injector has the lifetime of one page. Destroying it closes the field while the service
  // lives on, unlike start(), which replaces both.
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const text = signal('');
  runInInjectionContext(page, () => bindDraft(text, () => 'answer'));
  TestBed.tick();
  text.set('The last letter');
  page.destroy();
  expect(field('answer').text()).toBe('The last letter');
});

it('does not show a text to the next user of the device', async () => {
  const textDrafts = start(3);
  const comment = field('comment 9');
  comment.type('Mine');
  // The user changes without a restart, so the open field itself has to drop the text and bring it
  // back for user 3.
  loggedInUser.next(person(4));
  TestBed.tick();
  expect([comment.text(), textDrafts.read('comment 9')]).toEqual(['', undefined]);
  loggedInUser.next(person(3));
  TestBed.tick();
  expect(comment.text()).toBe('Mine');
});

it('restores a refused text, even if the user has typed more or replies to another comment', async () => {
  const textDrafts = start(5);
  const reply = field('reply 1');
  // Starts sending, lets something happen in the meantime, and then waits for the refusal. The
  // tick in between lets the field react to the sending before the next step.
  const refuse = async (meanwhile: () => void) => {
    const sending = reply.send(() => Promise.reject(new Error('Refused')));
    TestBed.tick();
    meanwhile();
    await expect(sending).rejects.toThrow();
    TestBed.tick();
  };
  reply.type('First');
  await refuse(() => reply.type('Second'));
  // "First" was being sent when "Second" was typed, so the refused text returns in front of the
  // new one, on a line of its own.
  expect([reply.text(), textDrafts.read('reply 1')]).toEqual(['First\nSecond', 'First\nSecond']);
  // The field has moved on to "reply 2" when the refusal arrives. The text must go back to the
  // draft of "reply 1" and leave the field empty.
  await refuse(() => void reply.moveTo('reply 2'));
  expect([reply.text(), reply.moveTo('reply 1')]).toEqual(['', 'First\nSecond']);
});

it('shows the same text in all fields with the same key, and empties them all after sending', async () => {
  const textDrafts = start(6);
  const [one, twin] = [field('comment 1'), field('comment 1')];
  one.type('Well');
  expect(twin.text()).toBe('Well');
  await twin.send(async () => undefined);
  TestBed.tick();
  expect([one.text(), twin.text(), textDrafts.read('comment 1')]).toEqual(['', '', undefined]);
});

// The column "left" is the text expected both in the field and in storage, "said" the toasts. A
// refusal is announced because the field that sent the text is gone; a cancelled sending restores
// the text silently.
it.each([
  { outcome: 'accepted', left: 'Next', said: [] },
  { outcome: 'refused', left: 'Sent\nNext', said: [expect.stringContaining('was not sent')] },
  { outcome: 'cancelled', left: 'Sent\nNext', said: [] },
])('a field that opens again while its text is sent keeps the next text: $outcome', async (row) => {
  const textDrafts = start(9);
  const say = vi.spyOn(TestBed.inject(ToastService), 'presentToast').mockResolvedValue();
  const { outcome, left, said } = row;
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const text = signal('Sent');
  const { send } = runInInjectionContext(page, () => bindDraft(text, () => 'reply 9'));
  // Receives the resolver once the callback runs. Nothing is awaited before answer() is called, so
  // send has to call its callback at once; otherwise the test would wait forever.
  let answer = () => {};
  const sending = send(async () => {
    await new Promise<void>((resolve) => (answer = resolve));
    if (outcome !== 'accepted')
      throw outcome === 'refused' ? new ChangeFailedError(true) : CANCELLED;
  }).catch(() => undefined);
  TestBed.tick();
  page.destroy();
  // The text stays stored while it is on its way, so closing the app now would not lose it. The
  // field that opens again is still empty, because the text is being sent.
  expect(textDrafts.read('reply 9')).toBe('Sent');
  const again = field('reply 9');
  expect(again.text()).toBe('');
  again.type('Next');
  answer();
  await sending;
  TestBed.tick();
  expect([again.text(), textDrafts.read('reply 9')]).toEqual([left, left]);
  expect(say.mock.calls.flat()).toEqual(said);
});

it('drops a text that another tab has sent, unless this one has another version', () => {
  start(8);
  field('comment 1').type('Sent');
  field('comment 2').type('Sent, too');
  // After this restart the first two fields get their texts from storage, and the third has none
  // until it is typed into.
  start(8);
  const [seen, changed, typed] = [1, 2, 3].map((number) => field(`comment ${number}`));
  changed.type('Changed');
  // The old value equals what the first and third fields hold, so they are emptied. The second
  // holds "Changed" instead of "Sent, too" and keeps it.
  typed.type('Typed here, sent there');
  // Another tab deletes the texts after sending them.
  const texts = { 'comment 1': 'Sent', 'comment 2': 'Sent, too', 'comment 3': typed.text() };
  for (const [draftKey, text] of Object.entries(texts)) {
    // Must match the key under which the service stores a draft, with the user's id before the
    // colon.
    const key = `last words of 8 : ${draftKey}`;
    localStorage.removeItem(key);
    // A browser sends storage events only to the other tabs, so removing the item here does not
    // raise one and the test has to dispatch it.
    dispatchEvent(new StorageEvent('storage', { key, oldValue: JSON.stringify({ text }) }));
  }
  TestBed.tick();
  expect([seen, changed, typed].map(({ text }) => text())).toEqual(['', 'Changed', '']);
});

it('deletes the texts of a deleted account', () => {
  start(7);
  field('comment 1').type('Mine');
  // The argument ends with the blank that follows the id in a stored key, so it matches user 7 but
  // not user 70.
  TestBed.inject(TextDraftsService).forgetAll('7 ');
  start(7);
  expect(field('comment 1').text()).toBe('');
});
