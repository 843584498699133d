/*
 * Exercises the path of a typed text from a field's signal through `keepWords` and
 * `KeptWordsService` into the device's storage and back. `start` plays a reload with a given user,
 * and `field` plays an input box whose place can change. Storing happens in an effect, so a test
 * has to tick before it looks at the result, unless it is about what happens without a tick. The
 * storage isn't cleared between tests; they stay apart by their user ids and places, so a new test
 * needs its own.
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
import { Undone } from '../core/http/send-and-confirm';
import { ToastService } from '../core/toast.service';
import { CANCELLED, keepWords, KeptWordsService } from './kept-words.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

const person = (userAccountId: number) => ({ user: { userAccountId } }) as UserDetails;
const loggedInUser = new BehaviorSubject<UserDetails>({});

/** Starts the app as after a reload: only the device's storage remains. */
function start(userAccountId: number) {
  // The old fields are destroyed while their own user is still signed in. With the next two steps
  // swapped, they would see the new user first.
  TestBed.resetTestingModule();
  loggedInUser.next(person(userAccountId));
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: { loggedInUser } }],
  });
  const kept = TestBed.inject(KeptWordsService);
  TestBed.tick();
  return kept;
}

/**
 * Plays an input box that starts out empty. The tick runs the field's effect once, so that `words`
 * already holds the stored text when this returns.
 */
function field(first: string | undefined) {
  const words = signal('');
  const place = signal(first);
  const { send } = TestBed.runInInjectionContext(() => keepWords(words, place));
  TestBed.tick();
  const type = (text: string) => {
    words.set(text);
    TestBed.tick();
  };
  // Returns what the field shows once the effect has followed it to the new place.
  const moveTo = (next: string | undefined) => {
    place.set(next);
    TestBed.tick();
    return words();
  };
  return { words, type, moveTo, send };
}

beforeEach(() => void loggedInUser.next({}));

it('keeps an unfinished text for its place and user until the field is emptied', () => {
  start(1);
  const reply = field('comment 7');
  reply.type('Half a');
  expect(reply.moveTo('comment 8')).toBe('');
  reply.type('Another');
  // The entries run from left to right: the field first leaves for no place, which shows nothing,
  // and then returns to the text it left behind.
  expect([reply.moveTo(undefined), reply.moveTo('comment 7')]).toEqual(['', 'Half a']);

  start(2);
  expect(field('comment 7').words()).toBe('');

  start(1);
  const again = field('comment 7');
  expect(again.words()).toBe('Half a');
  again.type('');

  start(1);
  expect([field('comment 7').words(), field('comment 8').words()]).toEqual(['', 'Another']);
});

it('stores the letters that are typed just before the page closes', () => {
  start(1);
  const { words } = field('bio');
  // Without a tick the storing effect hasn't seen this text. The service's `pagehide` listener
  // ticks the app and so runs it.
  words.set('The last letter');
  dispatchEvent(new Event('pagehide'));

  start(2);
  expect(field('bio').words()).toBe('');
  start(1);
  const again = field('bio');
  expect(again.words()).toBe('The last letter');
  again.type('');
  start(1);
  expect(field('bio').words()).toBe('');
});

it('stores the letters that are typed just before the field closes', () => {
  start(1);
  // The field gets an injector of its own, so that it can close while the service lives on.
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const words = signal('');
  runInInjectionContext(page, () => keepWords(words, () => 'answer'));
  // The effect must have run once: on closing, a field stores its text only if it has already
  // settled on its place.
  TestBed.tick();
  words.set('The last letter');
  // No tick since the last letter, so the field's destroy callback has to store it.
  page.destroy();
  expect(field('answer').words()).toBe('The last letter');
});

it('does not show a text to the next user of the device', async () => {
  const kept = start(3);
  const comment = field('comment 9');
  comment.type('Mine');
  loggedInUser.next(person(4));
  TestBed.tick();
  expect([comment.words(), kept.read('comment 9')]).toEqual(['', undefined]);
  // A change of owner makes the service read the device's texts again, which is how 'Mine' returns
  // without a reload.
  loggedInUser.next(person(3));
  TestBed.tick();
  expect(comment.words()).toBe('Mine');
});

it('brings back a refused text, even if the user has typed on or moved to another place', async () => {
  const kept = start(5);
  const reply = field('reply 1');
  // Sends and has it refused. `send` runs at once up to its wait for the work, so `meanwhile`
  // happens after the field was emptied and before the refusal arrives.
  const refuse = async (meanwhile: () => void) => {
    const sending = reply.send(() => Promise.reject(new Error('Refused')));
    TestBed.tick();
    meanwhile();
    await expect(sending).rejects.toThrow();
    TestBed.tick();
  };
  reply.type('First');
  await refuse(() => reply.type('Second'));
  expect([reply.words(), kept.read('reply 1')]).toEqual(['First\nSecond', 'First\nSecond']);
  // The field is at 'reply 2' when the refusal comes, so the text goes back to the storage of
  // 'reply 1' and the field stays empty.
  await refuse(() => void reply.moveTo('reply 2'));
  expect([reply.words(), reply.moveTo('reply 1')]).toEqual(['', 'First\nSecond']);
});

it('shows the same text in all fields of a place, and empties them all after sending', async () => {
  const kept = start(6);
  const [one, twin] = [field('comment 1'), field('comment 1')];
  one.type('Well');
  expect(twin.words()).toBe('Well');
  await twin.send(async () => undefined);
  TestBed.tick();
  expect([one.words(), twin.words(), kept.read('comment 1')]).toEqual(['', '', undefined]);
});

// `left` is what both the reopened field and the storage hold at the end; `said` is what the
// toasts were given. A toast appears because the sending field is gone by then, but not if the
// user cancelled.
it.each([
  { outcome: 'accepted', left: 'Next', said: [] },
  { outcome: 'refused', left: 'Sent\nNext', said: [expect.stringContaining('was not sent')] },
  { outcome: 'cancelled', left: 'Sent\nNext', said: [] },
])('a field that opens again while its text is sent keeps the next text: $outcome', async (row) => {
  const kept = start(9);
  const say = vi.spyOn(TestBed.inject(ToastService), 'presentToast').mockResolvedValue();
  const { outcome, left, said } = row;
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const words = signal('Sent');
  const { send } = runInInjectionContext(page, () => keepWords(words, () => 'reply 9'));
  let answer = () => {};
  const sending = send(async () => {
    // Hands `resolve` to the test, which thereby decides when the server answers.
    await new Promise<void>((resolve) => (answer = resolve));
    if (outcome !== 'accepted') throw outcome === 'refused' ? new Undone(true) : CANCELLED;
  }).catch(() => undefined);
  TestBed.tick();
  page.destroy();
  // While it is being sent, the text stays stored but is hidden from fields. So the new field is
  // empty, and typing 'Next' stores 'Sent\nNext' until the answer decides about the first part.
  expect(kept.read('reply 9')).toBe('Sent');
  const again = field('reply 9');
  expect(again.words()).toBe('');
  again.type('Next');
  answer();
  await sending;
  TestBed.tick();
  expect([again.words(), kept.read('reply 9')]).toEqual([left, left]);
  expect(say.mock.calls.flat()).toEqual(said);
});

it('drops a text that another tab has sent, unless this one has another version', () => {
  start(8);
  field('comment 1').type('Sent');
  field('comment 2').type('Sent, too');
  // The new service hasn't changed any text itself, so the two stored texts count as merely seen
  // until the test types.
  start(8);
  const [seen, changed, typed] = [1, 2, 3].map((number) => field(`comment ${number}`));
  changed.type('Changed');
  typed.type('Typed here, sent there');
  // Another tab deletes the texts after sending them.
  const texts = { 'comment 1': 'Sent', 'comment 2': 'Sent, too', 'comment 3': typed.words() };
  // A browser doesn't report a tab's own changes to it, so the test both deletes the entry and
  // sends the event. The third text was typed here, too, but equals the deleted one and therefore
  // goes; 'Changed' differs from 'Sent, too' and stays.
  for (const [place, text] of Object.entries(texts)) {
    const key = `last words of 8 : ${place}`;
    localStorage.removeItem(key);
    dispatchEvent(new StorageEvent('storage', { key, oldValue: JSON.stringify({ text }) }));
  }
  TestBed.tick();
  expect([seen, changed, typed].map(({ words }) => words())).toEqual(['', 'Changed', '']);
});

it('deletes the texts of a deleted account', () => {
  start(7);
  field('comment 1').type('Mine');
  // The trailing space belongs to the owner, as in the storage key of the test above. This clears
  // the device but not the texts that the service holds in memory, hence the new start.
  TestBed.inject(KeptWordsService).forgetAll('7 ');
  start(7);
  expect(field('comment 1').words()).toBe('');
});
