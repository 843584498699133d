/*
 * Runs the check of the current password inside a real signal form, with the server, the stored
 * login and the clock replaced. Each row sets one kind of server answer and the error text
 * expected in the end. The test lets simulated time pass until all retries are over, then examines
 * the field's final state.
 */
import { Injector, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { form } from '@angular/forms/signals';
import { provideTranslateService } from '@ngx-translate/core';
import { type Observable, of, throwError } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { StorageService } from '../../../core/storage.service';
import { PasswordConfirmService } from './password-confirm.service';

// Restores the real clock even when a test fails, so that fake time doesn't reach the next row.
afterEach(() => void vi.useRealTimers());

const wrong = () => of({ errorCode: 'passwordIncorrect' });

// In a row, said is a part of the expected error, and undefined means that the field must end up
// valid.
it.each<{
  reply: string;
  answer: () => Observable<object | null>;
  said: string | undefined;
  isSocialLogin?: string;
}>([
  { reply: 'right', answer: () => of({}), said: undefined },
  { reply: 'wrong', answer: wrong, said: 'incorrect' },
  {
    reply: 'wrong for a user of a network',
    answer: wrong,
    isSocialLogin: 'google',
    said: 'missing',
  },
  { reply: 'empty', answer: () => of(null), said: 'could not be checked' },
  { reply: 'lost', answer: () => throwError(() => 0), said: 'could not be checked' },
])('checks a typed password on the server, and gives up after some tries: $reply', async (row) => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv: row.answer } },
      { provide: StorageService, useValue: { getLogin: async () => row } },
      provideTranslateService(),
      { provide: UserAccountService, useValue: { currentUser: () => ({ user: {} }) } },
    ],
  });
  const passwords = TestBed.inject(PasswordConfirmService);
  const typed = form(
    signal({ current: 'practice' }),
    (fields) => passwords.currentPasswordCheck(fields.current, 'incorrect'),
    { injector: TestBed.inject(Injector) },
  );
  const state = () => typed.current();
  state().errors();
  // Ten simulated seconds cover the longest case: three tries after pauses of 500, 3000 and 3000
  // ms end at 6500 ms. Each tick lets Angular run its effects before time moves on.
  for (let seconds = 0; seconds < 10; seconds++) {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(state().pending()).toBe(false);
  expect(state().valid()).toBe(!row.said);
  const message = state().errors()[0]?.message ?? '';
  // For the right password this compares with an empty string and passes for any text; the
  // validity check above covers that row.
  expect(message).toContain(row.said ?? '');
  // No translations are loaded, so the lookup returns its key, which ends in "missing". Only the
  // row with a social login may contain it.
  expect(message.includes('missing')).toBe(!!row.isSocialLogin);
});
