/*
 * Drives the country picker through its rendered page, with the API and the saving service
 * replaced by fakes. `open` renders the picker and returns helpers that read its rows, click a
 * country and press the main button. The outcome shows in two shared mocks: `dismiss` receives the
 * result when the picker closes, and `save` receives the change meant for the server.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { of } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import { BasicDetailsService } from '../basic-details.service';
import type { UserAccount } from '../user-details';
import { EditCountryComponent } from './edit-country.component';

const dismiss = vi.fn();
const save = vi.fn();

beforeEach(() => {
  // Both mocks outlive a test, so old calls and queued results would otherwise distort the next
  // one's counts.
  vi.resetAllMocks();
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      { provide: ApiService, useValue: { getKvText: () => of('') } },
      { provide: BasicDetailsService, useValue: { save } },
    ],
  });
});

function open(inputs: { user?: UserAccount; saveToDB?: boolean }) {
  const fixture = TestBed.createComponent(EditCountryComponent);
  // Whatever selector is asked for, `closest` on the host element returns this object, so closing
  // can be observed without a real container.
  fixture.nativeElement.closest = () => ({ dismiss });
  // Inputs are set before the first rendering, so the picker starts with the user's country.
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const page: HTMLElement = fixture.nativeElement;
  // The rows are collected once, so the helpers don't see any that are added later.
  const rows = [...page.querySelectorAll('label')];
  return {
    names: () => rows.map((row) => row.textContent.trim()),
    chosen: () =>
      rows
        .filter((row) => row.querySelector('input')?.checked)
        .map((row) => row.textContent.trim()),
    async choose(name: string) {
      // A name that isn't listed clicks nothing and raises no error; only a later expectation
      // would reveal the typing mistake.
      rows.find((row) => row.textContent.trim() === name)?.click();
      await fixture.whenStable();
    },
    finish: () => page.querySelector<HTMLElement>('.main')?.click(),
  };
}

const account = (countryId: string | number, countryName: string): UserAccount => ({
  userAccountId: 7,
  userName: 'a',
  countryId,
  countryName,
});

// A chosen country is expected twice because it has two rows. Wales has both among the usual 248,
// while Kenya gets an extra one at the top, which makes 249. The id may be a number or a text.
it.each([
  [undefined, 'England', []],
  [account(1240, 'Wales'), 'England', ['Wales', 'Wales']],
  [account('1112', 'Kenya'), 'Kenya', ['Kenya', 'Kenya']],
])('lists the countries for %j beginning with %s', (user, first, chosen) => {
  const picker = open({ user });
  expect(picker.names()).toHaveLength(first === 'Kenya' ? 249 : 248);
  expect(picker.names()[0]).toBe(first);
  expect(picker.chosen()).toEqual(chosen);
});

// The label shows a plain `&`, but the result carries the name with `&amp;`.
it('returns the chosen country, or an empty one', async () => {
  const picker = open({ saveToDB: false });
  picker.finish();
  expect(dismiss).toHaveBeenLastCalledWith({ id: '', name: '' });
  await picker.choose('Saint Kitts & Nevis');
  picker.finish();
  expect(dismiss).toHaveBeenLastCalledWith({ id: '1181', name: 'Saint Kitts &amp; Nevis' });
  expect(save).not.toHaveBeenCalled();
});

it('stays open until the server has saved the choice', async () => {
  const picker = open({ user: account('1112', 'Kenya') });
  await picker.choose('Scotland');
  expect(picker.chosen()).toEqual(['Scotland', 'Scotland']);
  // The first press of the button is refused and the second accepted, so the picker may close only
  // after the second.
  save.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
  picker.finish();
  await expect.poll(() => save.mock.settledResults).toHaveLength(1);
  expect(dismiss).not.toHaveBeenCalled();
  // Every poll presses the button again, so `save` could run more than twice; that is why only its
  // last call is compared.
  await expect
    .poll(() => {
      picker.finish();
      return dismiss.mock.calls;
    })
    .toHaveLength(1);
  expect(save.mock.lastCall?.[0]).toEqual({ countryId: '1239', countryName: 'Scotland' });
});

it('chooses the country that begins with the typed letters, but not for shortcuts such as Ctrl+C', () => {
  const picker = open({ saveToDB: false });
  const radio = document.querySelector<HTMLElement>('input')!;
  radio.focus();
  // Sends the key to whichever element has the focus and returns the label focused afterwards, so
  // consecutive calls follow the focus as it moves.
  const press = (init: KeyboardEventInit) => {
    document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', { ...init, bubbles: true }));
    return document.activeElement!.closest('label')!.textContent.trim();
  };
  for (const modifier of ['ctrlKey', 'metaKey', 'altKey']) {
    expect(press({ key: 'c', [modifier]: true })).toBe('England');
  }
  // The letters have to add up, space included: 'k' alone couldn't lead to a name that begins with
  // 'Saint'.
  const typed = [...'saint k'].map((key) => press({ key }));
  expect(typed.at(-1)).toMatch(/^Saint Kitts/);
  picker.finish();
  // Typing must choose the country and not just focus it, since nothing was clicked before
  // finishing.
  expect(dismiss).toHaveBeenLastCalledWith({ id: '1181', name: 'Saint Kitts &amp; Nevis' });
});
