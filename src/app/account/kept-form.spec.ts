import 'fake-indexeddb/auto';
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { Undone } from '../core/http/have-done';
import { lastWords } from '../core/last-words';
import { ToastService } from '../core/toast.service';
import { KeptForm } from './kept-form';
import { UserAccountService } from './user-account.service';

interface Fields {
  text?: string;
  choice?: number;
}

const OWNER = '1 ';
const PLACE = 'texts';
let server: Fields;
let isOffline = false;
/** The server saves, but its answer does not arrive. */
let isMute = false;

/** Opens the form as after a reload: only the device remembers the earlier visit. */
async function openForm() {
  TestBed.resetTestingModule();
  const loggedInUser = of({ user: { userAccountId: 1 } });
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { loggedInUser } },
      { provide: ToastService, useValue: { presentToast: async () => undefined } },
    ],
  });
  const shown: Fields = {};
  const form = TestBed.runInInjectionContext(
    () =>
      new KeptForm<Fields>({
        place: () => PLACE,
        stored: signal({}),
        read: async () => {
          if (isOffline) throw new Error('offline');
          return { ...server };
        },
        send: async (changes) => {
          Object.assign(server, changes);
          if (isMute) throw new Undone(false);
          return { ...server };
        },
        show: (values) => Object.assign(shown, values),
      }),
  );
  Object.assign(shown, await form.open());
  return { form, shown };
}

const kept = () => lastWords.read(OWNER, PLACE)?.text;

beforeEach(() => {
  lastWords.forget(OWNER);
  isOffline = isMute = false;
});

it.each([
  { what: 'a text over the one that it replaces', was: 'old', own: 'own', now: 'old' },
  { what: 'a text over the tidied old one', was: 'a<br>b', own: 'own', now: '<p>a</p><p>b</p>' },
  { what: 'an emptied text', was: 'old', own: '', now: 'old' },
  { what: 'a text where the other one was deleted', was: 'old', own: 'own', now: '' },
  { what: 'a text but asks first', was: 'old', own: 'own', now: 'new', isAsked: true },
  { what: 'no emptied text over a new one', was: 'old', own: '', now: 'new', isForeign: true },
  { what: 'a choice', was: undefined, own: 2, now: -1 },
  { what: 'no choice over a new one', was: 1, own: 2, now: 3, isForeign: true },
])('saves $what, after a visit without a connection', async (step) => {
  const { was, own, now, isAsked, isForeign } = step;
  const name = typeof own === 'string' ? 'text' : 'choice';
  server = { [name]: was };
  const first = await openForm();
  isOffline = true;
  first.form.changed({ [name]: own });
  expect(await first.form.flush()).toBe(false);

  const offline = await openForm();
  expect([await offline.form.flush(), offline.shown[name]]).toEqual([false, own]);

  isOffline = false;
  server = { [name]: now };
  const { form, shown } = await openForm();
  expect(await form.flush()).toBe(!isAsked);
  expect(form.others()).toEqual(isAsked ? { [name]: now } : {});
  if (isAsked) {
    expect(server[name]).toBe(now);
    form.choose(name, true);
    await form.flush();
  }
  const end = isForeign ? now : own;
  expect([server[name], shown[name], kept()]).toEqual([end, end, undefined]);
});

it('takes the text from elsewhere if the user chooses that, also while a save is under way', async () => {
  server = { text: 'old' };
  const { form, shown } = await openForm();
  server = { text: 'new' };
  form.changed({ text: 'own' });
  expect(await form.flush()).toBe(false);
  const saving = form.flush();
  form.choose('text', false);
  await saving;
  expect([await form.flush(), shown.text, server.text]).toEqual([true, 'new', 'new']);
  expect([form.others(), kept()]).toEqual([{}, undefined]);
});

it('replaces its own text whose save got no answer, also after a reload', async () => {
  server = { text: 'old' };
  const first = await openForm();
  isMute = true;
  first.form.changed({ text: 'ow' });
  expect([await first.form.flush(), first.form.isUnsure()]).toEqual([false, true]);
  first.form.changed({ text: 'own' });
  isMute = false;
  const { form } = await openForm();
  expect([await form.flush(), server.text]).toEqual([true, 'own']);
});

it('joins two texts that an earlier version kept of one field', async () => {
  server = { text: 'old' };
  const left = {
    unsaved: { text: 'second' },
    replaced: { text: 'old' },
    offered: { text: 'first' },
  };
  lastWords.write(OWNER, PLACE, JSON.stringify(left));
  const { form, shown } = await openForm();
  expect(shown.text).toBe('first\nsecond');
  expect([await form.flush(), server.text]).toEqual([true, 'first\nsecond']);
});
