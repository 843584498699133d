import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../core/api.service';
import { UserAccountService } from './user-account.service';
import { UserAttributesService } from './user-attributes.service';

const getKv = vi.fn();
let user: { userAccountId: number } | undefined;

beforeEach(() => {
  getKv.mockReset();
  user = { userAccountId: 7 };
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: UserAccountService, useValue: { currentUser: () => ({ user }) } },
    ],
  });
});

const bot = { name: 'usedHockeyBot', value: 'thread 3' };

it.each([
  { reply: { attributes: [{ name: 'other' }, bot] }, answer: [bot] },
  { reply: { attributes: [{ name: 'other' }] }, answer: 'none found' },
  { reply: null, answer: 'none found' },
])('returns $answer for a name', ({ reply, answer }) => {
  getKv.mockReturnValue(of(reply));
  const answers: unknown[] = [];
  TestBed.inject(UserAttributesService)
    .hasKvAttribute(bot.name)
    ?.subscribe((value) => answers.push(value));
  expect(answers).toEqual([answer]);
});

it('sends no request while nobody is signed in', () => {
  user = undefined;
  expect(TestBed.inject(UserAttributesService).hasKvAttribute(bot.name)).toBeUndefined();
  expect(getKv).not.toHaveBeenCalled();
});

it('sends a new value with special characters and without an id of its own', () => {
  getKv.mockReturnValue(of(null));
  const answers: unknown[] = [];
  const stored = TestBed.inject(UserAttributesService).setAttribute('a', 'b & "c"=d');
  stored.subscribe((value) => answers.push(value));
  const [path, query] = getKv.mock.calls[0];
  expect(path).toBe('drills/User/SetAttribute.do');
  expect(JSON.parse(new URLSearchParams(query).get('attribute') ?? '')).toEqual({
    attributeId: -1,
    userAccountId: 7,
    created: -1,
    edited: -1,
    name: 'a',
    value: 'b & "c"=d',
  });
  expect(answers).toEqual([false]);
});
