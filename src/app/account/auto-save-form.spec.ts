/*
 * Tests the form that saves by itself against a small model of a server and its devices. `server`
 * is the one stored record; each device opens a form on it and can go offline, fail to read or
 * lose replies. Drafts are stored under the device's name, so they outlast a reload. The tests
 * first take single conflicts between a draft and the server's value, and then make random edits
 * on two devices, after which every word must be on the server exactly once.
 */
import 'fake-indexeddb/auto';
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  runInInjectionContext,
  signal,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { of } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { draftStorage } from '../core/draft-storage';
import { recordWith, ChangeFailedError } from '../core/http/send-and-confirm';
import { ToastService } from '../core/toast.service';
import { AutoSaveForm, RecordGone, storedRecord } from './auto-save-form';
import { UserAccountService } from './user-account.service';

interface Fields {
  text?: string;
  choice?: number;
}

let seed = 1;
/**
 * Gives numbers between 0 and 1, in the same order in each run because the seed is fixed. The
 * modulus is prime, so the seed never becomes 0 and the sequence can't get stuck.
 */
const random = () => (seed = (seed * 48_271) % 2_147_483_647) / 2_147_483_647;

/**
 * Drafts are kept for each user. This owner belongs to the account id 1 that the tests sign in
 * with.
 */
const OWNER = '1 ';
let server: Fields;

/** One device with the form open. */
class Device {
  isOffline = false;
  /** What reading the record fails with. */
  failure: unknown;
  /** The server saves, but its answers get lost. */
  losesReplies = false;
  form!: AutoSaveForm<Fields>;
  shown: Fields = {};
  /** The record as the device last read it. */
  private known = { ...server };
  /**
   * Each `open` makes a new object, and the form's callbacks hold on to theirs. So an old form
   * stays closed after a new one is open.
   */
  private page = { isOver: false };
  private injector!: EnvironmentInjector;

  constructor(private readonly name = 'phone') {}

  async open(): Promise<this> {
    const page = (this.page = { isOver: false });
    const shown: Fields = (this.shown = {});
    // A closed form may still send changes, which must not reach the next test.
    const record = server;
    // Waits one to five turns of the event loop: 3.2 gives four. The connection is checked after
    // that, so going offline or reloading in the meantime makes the request fail.
    const connect = async () => {
      for (let wait = random() * 5; wait > 0; wait--) await new Promise((done) => setTimeout(done));
      if (this.isOffline || page.isOver) throw new Error('offline');
    };
    // The form gets an injector of its own, so `reopen` can destroy it as leaving the page would.
    this.injector = createEnvironmentInjector([], TestBed.inject(EnvironmentInjector));
    const create = () =>
      new AutoSaveForm<Fields>({
        // After a reload, the old form's drafts go to another key and can't overwrite those of the
        // new form.
        draftKey: () => (page.isOver ? 'nowhere' : this.name),
        stored: signal(this.known),
        read: async () => {
          await connect();
          if (this.failure) throw this.failure;
          return (this.known = { ...record });
        },
        // The record is changed before the reply can get lost. The server then has the text,
        // although the form only learns of a failure.
        send: async (changes) => {
          Object.assign(record, changes);
          // The real server changes the markup, but not the words.
          record.text &&= record.text.replace(/ +/g, '  ');
          if (this.losesReplies) throw new ChangeFailedError(false);
          return { ...record };
        },
        show: (values) => Object.assign(shown, values),
      });
    this.form = runInInjectionContext(this.injector, create);
    // What the form returns on opening, such as a text from a draft, replaces what is shown.
    Object.assign(shown, await this.form.open());
    return this;
  }

  reload(): Promise<this> {
    this.page.isOver = true;
    return this.open();
  }

  /** Closes the form and opens it again while its last save is still running. */
  reopen(): Promise<this> {
    // Unlike `reload`, this doesn't mark the page as over. The old form can still reach the server
    // and uses the same draft key as the new one.
    this.injector.destroy();
    void this.form.flush();
    return this.open();
  }

  type(text: string): void {
    this.shown.text = text;
    this.form.changed({ text });
  }

  /** Adds the words that only the server's text has to the device's own text, and saves it. */
  async merge(): Promise<void> {
    // Each failed save leads to another round. With "start word1" here and "start word2" on the
    // server, the device types "start word1 word2" and chooses its own text, which now holds both.
    while (!(await this.form.flush())) {
      const { text = '' } = this.shown;
      const others = wordsOf(String(this.form.others()['text']));
      expect(others, "offers the user's own words").not.toEqual(wordsOf(text));
      this.type([text, ...others.filter((word) => !wordsOf(text).includes(word))].join(' '));
      this.form.choose('text', true);
    }
  }

  storedText(): string | undefined {
    return draftStorage.read(OWNER, this.name)?.text;
  }
}

/**
 * Dropping empty parts makes the doubled spaces from the server irrelevant: "a  b" and "a b" give
 * the same words.
 */
const wordsOf = (text = '') => text.split(' ').filter(Boolean);

beforeEach(() => {
  draftStorage.forget(OWNER);
  const loggedInUser = of({ user: { userAccountId: 1 } });
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { loggedInUser } },
      { provide: ToastService, useValue: { presentToast: async () => undefined } },
    ],
  });
});

it.each([
  { what: 'a text over the one that it replaces', was: 'old', own: 'own', now: 'old' },
  { what: 'a text over the tidied old one', was: 'a<br>b', own: 'own', now: '<p>a</p><p>b</p>' },
  { what: 'an emptied text', was: 'old', own: '', now: 'old' },
  { what: 'a text where the other one was deleted', was: 'old', own: 'own', now: '' },
  { what: 'a text with the same words elsewhere', was: 'old', own: 'own', now: '<p>own</p>' },
  { what: 'a text but asks first', was: 'old', own: 'own', now: 'new', isAsked: true },
  { what: 'no emptied text over a new one', was: 'old', own: '', now: 'new', isForeign: true },
  { what: 'a choice', was: undefined, own: 2, now: -1 },
  { what: 'no choice over a new one', was: 1, own: 2, now: 3, isForeign: true },
])('saves $what after a visit without a connection', async (step) => {
  // `was` is the value when the user edits it, `own` the edit, and `now` what the server has when
  // the connection is back. With `isAsked` the form must wait for a choice; with `isForeign` the
  // server's value wins.
  const { was, own, now, isAsked, isForeign } = step;
  const name = typeof own === 'string' ? 'text' : 'choice';
  server = { [name]: was };
  const phone = await new Device().open();
  phone.isOffline = true;
  phone.form.changed({ [name]: own });
  expect(await phone.form.flush()).toBe(false);
  await phone.reload();
  // Still offline after the reload, the form can show the edit only from its draft.
  expect([await phone.form.flush(), phone.shown[name]]).toEqual([false, own]);

  phone.isOffline = false;
  // The record is replaced before the reload, because a form keeps the one that was there when it
  // opened.
  server = { [name]: now };
  const { form, shown } = await phone.reload();
  expect(await form.flush()).toBe(!isAsked);
  expect(form.others()).toEqual(isAsked ? { [name]: now } : {});
  if (isAsked) {
    expect(server[name]).toBe(now);
    form.choose(name, true);
    await form.flush();
  }
  const end = isForeign ? now : own;
  // Whichever value wins, server and screen agree and no draft is left.
  expect([server[name], shown[name], phone.storedText()]).toEqual([end, end, undefined]);
});

it('takes the text from elsewhere if the user chooses it, even while a save is in progress', async () => {
  server = { text: 'old' };
  const phone = await new Device().open();
  const { form, shown } = phone;
  server.text = 'new';
  phone.type('own');
  expect(await form.flush()).toBe(false);
  // This save starts before the choice and ends after it. It must not put the user's own text
  // back.
  const saving = form.flush();
  form.choose('text', false);
  await saving;
  expect([await form.flush(), shown.text, server.text]).toEqual([true, 'new', 'new']);
  expect([form.others(), phone.storedText()]).toEqual([{}, undefined]);
});

it('does not ask about its own text if the save got no answer, even after a reload', async () => {
  server = { text: 'old' };
  const phone = await new Device().open();
  phone.losesReplies = true;
  phone.type('ow');
  // The server already has "ow", but the form can't know. After the reload, it must recognise this
  // text as its own instead of asking about it.
  expect([await phone.form.flush(), phone.form.obstacle()]).toEqual([false, 'unsure']);
  phone.type('own');
  phone.losesReplies = false;
  await phone.reload();
  expect([await phone.form.flush(), server.text]).toEqual([true, 'own']);
});

it.each([
  ['it is gone', new RecordGone(), 'deleted'],
  ["a filter in the user's network refuses it", { status: 403 }, 'unread'],
  ['the server does not find it', 404, 'unread'],
])('tells a deleted record from one that could not be read: %s', async (_, failure, obstacle) => {
  server = { text: 'old' };
  const phone = await new Device().open();
  phone.failure = failure;
  phone.type('own');
  expect([await phone.form.flush(), phone.form.obstacle()]).toEqual([false, obstacle]);
});

it('neither loses nor doubles a word in random edits on two devices', async () => {
  for (let round = 0; round < 100; round++) {
    draftStorage.forget(OWNER);
    server = { text: 'start' };
    const devices = [await new Device('phone').open(), await new Device('desk').open()];
    const typed = ['start'];
    const steps = [
      (device: Device) => {
        // The list's length numbers the words, so each one is new: "word1" follows "start".
        typed.push(`word${typed.length}`);
        device.type(`${device.shown.text} ${typed.at(-1)}`);
      },
      (device: Device) => {
        // Both devices sometimes write the same word.
        const word = `same${Math.floor(random() * 4)}`;
        // A word already in the text isn't typed again, and `typed` holds it once even if both
        // devices write it. Any second copy at the end therefore comes from merging.
        if (wordsOf(device.shown.text).includes(word)) return;
        if (!typed.includes(word)) typed.push(word);
        device.type(`${device.shown.text} ${word}`);
      },
      (device: Device) => void device.form.flush(),
      (device: Device) => void (device.isOffline = !device.isOffline),
      (device: Device) => void (device.losesReplies = !device.losesReplies),
      (device: Device) => device.reload(),
      (device: Device) => device.reopen(),
    ];
    for (let count = 0; count < 20; count++) {
      const device = devices[Math.floor(random() * 2)];
      // Saves and switches return at once, so the next steps happen while a save is running. Only
      // opening the form again is waited for.
      await steps[Math.floor(random() * steps.length)](device);
    }
    for (const device of devices) {
      // Both devices need a working connection now, or `merge` would never finish.
      Object.assign(device, { isOffline: false, losesReplies: false });
      await device.merge();
    }
    // The order of the words depends on the merges, so both lists are sorted. A lost word and a
    // doubled one each make them differ.
    expect(wordsOf(server.text).sort(), `round ${round}`).toEqual(typed.sort());
  }
});

it.each([
  ['{"id":7,"canEdit":"true","title":null}', { id: 7, canEdit: true }],
  ['error', RecordGone],
  ['', Error],
  ['{"role":"no role"}', Error],
])('reads the record in "%s", or tells whether it is gone', (reply, expected) => {
  const read = () => {
    try {
      return storedRecord(reply, recordWith<{ id: number }>('id'));
    } catch (error) {
      // Comparing the constructor tells `RecordGone` from a plain `Error`. Only the reply "error"
      // means that the record is gone; an empty reply or one without an id doesn't.
      return (error as Error).constructor;
    }
  };
  expect(read()).toEqual(expected);
});
