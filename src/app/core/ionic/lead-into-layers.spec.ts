import { beforeAll, beforeEach, expect, it } from 'vitest';
import { trackLastUsedElement } from '../focus/last-used-element';
import { leadIntoLayers } from './lead-into-layers';

beforeAll(() => {
  // The test page has no layout.
  HTMLElement.prototype.checkVisibility = () => true;
  trackLastUsedElement();
  leadIntoLayers();
});

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;

beforeEach(() => {
  document.body.innerHTML =
    '<button>Share</button><ion-modal aria-modal="true"><h1>Share Folder</h1></ion-modal>';
  find('button').focus();
});

/** Sends an event as Ionic does. Before a dialog opens, Ionic takes the focus from the page. */
function dispatch(moment: string): void {
  if (moment === 'WillPresent') find('button').blur();
  find('ion-modal').dispatchEvent(new CustomEvent(`ionModal${moment}`, { bubbles: true }));
}

it('moves the focus into a dialog, names the dialog by its heading, and returns the focus afterwards', () => {
  dispatch('WillPresent');
  dispatch('DidPresent');
  expect(document.activeElement).toBe(find('h1'));
  expect(find('ion-modal').ariaLabel).toBe('Share Folder');
  expect(find('ion-modal').hasAttribute('aria-modal')).toBe(false);
  find('h1').textContent = 'Set pieces';
  dispatch('DidPresent');
  expect(find('ion-modal').ariaLabel).toBe('Set pieces');
  dispatch('WillDismiss');
  expect(document.activeElement).toBe(find('button'));
  // Only while it closes may the user leave it, not when it opens again.
  expect(find('ion-modal').className).toBe('ion-disable-focus-trap');
  dispatch('WillPresent');
  expect(find('ion-modal').className).toBe('');
});

it('leaves the focus as it is when a dialog only shows a message', async () => {
  Object.assign(find('ion-modal'), { focusTrap: false });
  dispatch('WillPresent');
  dispatch('DidPresent');
  expect(document.activeElement).toBe(find('button'));

  // The Enter key in a field presses the form's button without focusing it.
  find('button').blur();
  find('button').click();
  await undefined;
  dispatch('WillPresent');
  expect(document.activeElement).toBe(document.body);
});

it('leaves the focus in a field when a modal that does not block the page opens by itself', () => {
  document.body.innerHTML = '<input><ion-modal class="glimpse"></ion-modal>';
  Object.assign(find('ion-modal'), { focusTrap: false });
  find('input').focus();
  find('input').blur();
  find('ion-modal').dispatchEvent(new CustomEvent('ionModalWillPresent', { bubbles: true }));
  expect(document.activeElement).toBe(find('input'));
});

it('moves the focus from the last link of an open menu to the first one', () => {
  document.body.innerHTML = `
    <ion-menu class="show-menu"><a href="#">Folders</a><a href="#">Help</a></ion-menu>
    <main class="menu-content-open"><button>Drills</button></main>`;
  find('a:last-child').focus();
  find('main button').focus();
  expect(document.activeElement).toBe(find('a'));
});

it('does not return the focus to the opener of a closed menu once a dialog has opened', async () => {
  const dialog = find('ion-modal');
  dialog.innerHTML = '';
  dispatch('WillPresent');
  dialog.blur();
  document.dispatchEvent(new CustomEvent('ionPopoverDidDismiss'));
  // Ionic does this right after the event.
  find('button').focus();
  expect(document.activeElement).toBe(document.body);
});

it('leaves the focus in a menu that was opened before the dialog below had finished opening', () => {
  document.body.innerHTML = `
    <ion-modal id="lower" style="z-index: 1"></ion-modal>
    <ion-modal id="upper" style="z-index: 2"><button>Edit</button></ion-modal>`;
  find('button').focus();
  for (const id of ['upper', 'lower'])
    find(`#${id}`).dispatchEvent(new CustomEvent('ionModalDidPresent', { bubbles: true }));
  // With this, Ionic doesn't focus the dialog.
  expect(find('#lower')).toHaveProperty('keyboardClose', false);
  expect(find('#upper')).not.toHaveProperty('keyboardClose');
});

it('lets screen readers read only the topmost dialog, but the one below a message about loading', async () => {
  document.body.innerHTML = `
    <app-signed-in-frame><ion-menu id="menu"></ion-menu></app-signed-in-frame>
    <ion-modal id="lower" style="z-index: 1"></ion-modal>
    <ion-modal id="upper" style="z-index: 2"></ion-modal>
    <ion-loading style="z-index: 3"></ion-loading>`;
  const say = (moment: string) =>
    find('#upper').dispatchEvent(new CustomEvent(`ionModal${moment}`, { bubbles: true }));
  // Without an id: parts that Ionic adds if another test has loaded its elements.
  const hidden = () =>
    [...document.querySelectorAll('[id][aria-hidden="true"]')].map(({ id }) => id);
  say('WillPresent');
  await undefined;
  expect(hidden()).toEqual(['menu', 'lower']);
  // Ionic blocks presses on a dialog as soon as it begins to close.
  find('#upper').style.pointerEvents = 'none';
  find('#lower').className = 'ion-disable-focus-trap';
  say('WillDismiss');
  expect(hidden()).toEqual([]);
});
