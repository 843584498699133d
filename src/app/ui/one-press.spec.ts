/*
 * Checks which clicks `countEachPressOnce` lets through. Each test gets its own small document, on
 * which a listener notes the id of every click that arrives. The code under test listens in the
 * capture phase and stops unwanted clicks there, before they reach this listener.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { countEachPressOnce } from './one-press';

const pressed = vi.fn();
let page: Document;

beforeEach(() => {
  pressed.mockReset();
  // A new document leaves behind the listeners and the remembered last press of the test before.
  page = document.implementation.createHTMLDocument();
  page.body.innerHTML = `
    <ion-modal><button id="in-dialog">Move here</button></ion-modal>
    <button id="bin">Delete</button>
    <div data-repeat><button id="zoom">Larger</button></div>
    <ion-backdrop id="beside"></ion-backdrop>
    <div data-beside id="beside-menu"></div>
    <p id="text">Words</p>`;
  countEachPressOnce(page);
  page.addEventListener('click', ({ target }) => pressed((target as Element).id));
});
afterEach(() => void vi.restoreAllMocks());

/**
 * Scripted clicks aren't trusted, so position and time don't count here: only a `detail` above 1
 * marks a second click.
 */
function click(id: string, detail = 1): void {
  page.getElementById(id)?.dispatchEvent(new MouseEvent('click', { bubbles: true, detail }));
}

it.each([
  { id: 'bin', times: 1 },
  { id: 'beside', times: 1 },
  { id: 'beside-menu', times: 1 },
  { id: 'zoom', times: 2 },
  { id: 'text', times: 2 },
])('counts a double click on "$id" $times times', ({ id, times }) => {
  click(id);
  click(id, 2);
  expect(pressed).toHaveBeenCalledTimes(times);
});

it('a press reaches the element where it began, even if that has moved away', () => {
  // The test's page has no layout, so every element would count as invisible.
  HTMLElement.prototype.checkVisibility = () => true;
  const bin = page.getElementById('bin')!;
  bin.dispatchEvent(new MouseEvent('pointerdown', { bubbles: true }));
  // Without layout, the button's box is 0 by 0 at the origin, and this click at 0, 0 lies within
  // it. It is stopped, and the button is clicked instead.
  click('text');
  expect(pressed.mock.calls).toEqual([['bin']]);
});

it('ignores presses in a dialog that is closing, until it opens again', () => {
  const dialog = page.querySelector('ion-modal')!;
  const dispatch = (moment: string) =>
    dialog.dispatchEvent(new CustomEvent(`ionModal${moment}`, { bubbles: true }));
  for (const moment of ['WillPresent', 'WillDismiss', 'WillPresent']) {
    dispatch(moment);
    click('in-dialog');
  }
  // The clicks after the first and third event count; the one after `WillDismiss` doesn't.
  expect(pressed).toHaveBeenCalledTimes(2);
});

it('a press beside a dialog that has just opened does not close it', () => {
  // Sets the opening time to 1000. The press at 1400 comes 400 ms later, within the 500 ms limit,
  // and is ignored; the one at 1600 counts.
  const times = vi.spyOn(performance, 'now').mockReturnValue(1000);
  page
    .querySelector('ion-modal')!
    .dispatchEvent(new CustomEvent('ionModalWillPresent', { bubbles: true }));
  times.mockRestore();
  for (const time of [1400, 1600]) {
    const press = new MouseEvent('click', { bubbles: true, detail: 1 });
    // `timeStamp` is read-only, so an own property hides it.
    Object.defineProperty(press, 'timeStamp', { value: time });
    page.getElementById('beside')!.dispatchEvent(press);
  }
  expect(pressed).toHaveBeenCalledOnce();
});
