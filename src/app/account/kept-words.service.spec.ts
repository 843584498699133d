import 'fake-indexeddb/auto';
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { StorageService } from '../core/storage.service';
import { keepWords, KeptWordsService } from './kept-words.service';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

const person = (userAccountId: number) => ({ user: { userAccountId } }) as UserDetails;
const loggedInUser = new BehaviorSubject<UserDetails>({});

/** The app after a reload: nothing but the device's store remembers. */
async function start(userAccountId: number) {
  TestBed.resetTestingModule();
  loggedInUser.next(person(userAccountId));
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: { loggedInUser } }],
  });
  const kept = TestBed.inject(KeptWordsService);
  await settled(kept);
  return kept;
}

async function settled(kept: KeptWordsService) {
  TestBed.tick();
  await vi.waitFor(() => expect(kept.isReady()).toBe(true));
  TestBed.tick();
}

function field(first: string | undefined) {
  const words = signal('');
  const place = signal(first);
  const { send } = TestBed.runInInjectionContext(() => keepWords(words, place));
  TestBed.tick();
  const type = (text: string) => {
    words.set(text);
    TestBed.tick();
  };
  const moveTo = (next: string | undefined) => {
    place.set(next);
    TestBed.tick();
    return words();
  };
  return { words, type, moveTo, send };
}

beforeEach(() => void loggedInUser.next({}));

it('keeps half a text with its place and its person until it is emptied', async () => {
  await start(1);
  const reply = field('comment 7');
  reply.type('Half a');
  expect(reply.moveTo('comment 8')).toBe('');
  reply.type('Another');
  expect([reply.moveTo(undefined), reply.moveTo('comment 7')]).toEqual(['', 'Half a']);

  await start(2);
  expect(field('comment 7').words()).toBe('');

  await start(1);
  const again = field('comment 7');
  expect(again.words()).toBe('Half a');
  again.type('');

  await start(1);
  expect([field('comment 7').words(), field('comment 8').words()]).toEqual(['', 'Another']);
});

it('keeps what was typed in the moment in which the page went', async () => {
  await start(1);
  const { words } = field('bio');
  vi.spyOn(TestBed.inject(StorageService), 'updateItem').mockResolvedValue(undefined);
  words.set('The last letter');
  dispatchEvent(new Event('pagehide'));

  await start(2);
  expect(field('bio').words()).toBe('');
  await start(1);
  const again = field('bio');
  expect(again.words()).toBe('The last letter');
  again.type('');
  await expect.poll(() => localStorage.length).toBe(0);
  await start(1);
  expect(field('bio').words()).toBe('');
});

it('keeps what was typed in the moment in which its field went', async () => {
  await start(1);
  const page = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
  const words = signal('');
  runInInjectionContext(page, () => keepWords(words, () => 'answer'));
  TestBed.tick();
  words.set('The last letter');
  page.destroy();
  expect(field('answer').words()).toBe('The last letter');
});

it('hands no words to whoever comes next on the same device', async () => {
  const kept = await start(3);
  const comment = field('comment 9');
  comment.type('Mine');
  loggedInUser.next(person(4));
  await settled(kept);
  expect([comment.words(), kept.read('comment 9')]).toEqual(['', undefined]);
  loggedInUser.next(person(3));
  await settled(kept);
  expect(comment.words()).toBe('Mine');
});

it('gives back what was refused, also to who has typed on or gone elsewhere', async () => {
  const kept = await start(5);
  const reply = field('reply 1');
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
  await refuse(() => void reply.moveTo('reply 2'));
  expect([reply.words(), reply.moveTo('reply 1')]).toEqual(['', 'First\nSecond']);
});

it('shows the same in all fields of a place, and nothing after it was sent', async () => {
  const kept = await start(6);
  const [one, twin] = [field('comment 1'), field('comment 1')];
  one.type('Well');
  expect(twin.words()).toBe('Well');
  await twin.send(async () => undefined);
  TestBed.tick();
  expect([one.words(), twin.words(), kept.read('comment 1')]).toEqual(['', '', undefined]);
});

it('forgets on purpose', async () => {
  await start(7);
  field('comment 1').type('Mine');
  await TestBed.inject(KeptWordsService).forgetAll('7 ');
  await start(7);
  expect(field('comment 1').words()).toBe('');
});
