import { Injector, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { TestBed } from '@angular/core/testing';
import { type Observable, of, throwError } from 'rxjs';
import { afterEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../../../account/user-account.service';
import { ApiService } from '../../../core/api.service';
import { PasswordConfirmService } from './password-confirm.service';

afterEach(() => void vi.useRealTimers());

it.each<{ reply: string; answer: () => Observable<object | null>; said: string | undefined }>([
  { reply: 'right', answer: () => of({}), said: undefined },
  { reply: 'wrong', answer: () => of({ errorCode: 'passwordIncorrect' }), said: 'incorrect' },
  { reply: 'empty', answer: () => of(null), said: 'could not be checked' },
  { reply: 'lost', answer: () => throwError(() => 0), said: 'could not be checked' },
])('checks a typed password on the server, and gives up after some tries: $reply', async (row) => {
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv: row.answer } },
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
  for (let seconds = 0; seconds < 10; seconds++) {
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(1000);
  }
  expect(state().pending()).toBe(false);
  expect(state().valid()).toBe(!row.said);
  if (row.said) expect(state().errors()[0].message).toContain(row.said);
});
