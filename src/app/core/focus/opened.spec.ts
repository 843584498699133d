/*
 * Reports openings, loadings and closings on a bare page and checks which element has the focus
 * afterwards. Presses set the last used element and the count of moves, from which the
 * notifications pick a target or give up. This state and the list of open elements outlast a test,
 * so the setup builds a new page and presses Rondo before the steps run.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { afterNextPaint } from '../timing';
import { trackLastUsedElement } from './last-used-element';
import { notifyClosed, notifyLoaded, notifyOpened } from './opened';

beforeAll(() => {
  // The test page has no layout.
  HTMLElement.prototype.checkVisibility = function () {
    return this.isConnected;
  };
  trackLastUsedElement();
});

const find = (id: string) => document.getElementById(id)!;
/**
 * The order matters: `focusin` clears the pressed state and the click sets it again. A click alone
 * would not move the focus.
 */
const press = (id: string) => {
  find(id).focus();
  find(id).click();
};
/** Adds an element with a heading and a button to the page, and opens it. */
const open = (id: string) => {
  const element = Object.assign(document.createElement('section'), { id });
  element.innerHTML = `<h2 id="${id}-title">${id}</h2><button id="in-${id}">Use ${id}</button>`;
  document.body.append(element);
  notifyOpened(element);
};
/**
 * Removing the element first means that the focus is already lost when the closing is reported.
 */
const close = (id: string) => {
  const element = find(id);
  element.remove();
  notifyClosed(element);
};
const drop = (...ids: string[]) => ids.forEach((id) => find(id).remove());
/** Waits until the page is drawn, because changes are only checked after that. */
const settled = async () => {
  // The timeout lets the mutation observer in `opened.ts` begin its own wait for the paint first.
  await new Promise((resolve) => setTimeout(resolve));
  await afterNextPaint();
};
const focused = () => document.activeElement?.id;

beforeEach(async () => {
  document.body.innerHTML = `
    <div class="ion-page">
      <h1 id="list">Drills</h1>
      <button id="rondo">Rondo</button><button id="gates">Gates</button>
    </div>
    <aside class="ion-page"><input id="field" /></aside>
    <nav id="menu-place" data-opened><button id="round-menu">Menu</button></nav>`;
  press('rondo');
  await settled();
});

it.each<[string, () => void, string]>([
  ['into an item that opens', () => open('item'), 'item-title'],
  ['back to the opener of a closed item', () => (open('item'), close('item')), 'rondo'],
  [
    'back to the button pressed last, when another item replaced the first',
    () => {
      open('item');
      press('gates');
      // The item is already in the list, but a new press came before this call, so Gates replaces
      // Rondo as its opener.
      notifyOpened(find('item'));
      find('in-item').focus();
      close('item');
    },
    'gates',
  ],
  [
    'back to the first opener, when the menu under a dialog closes before it',
    () => {
      open('menu');
      press('in-menu');
      open('dialog');
      // The dialog's opener was inside the menu, so the dialog inherits the menu's opener, Rondo.
      // The focus stays in the dialog.
      close('menu');
      close('dialog');
    },
    'rondo',
  ],
  [
    'back to the first opener, after a menu opened a dialog',
    () => {
      open('menu');
      press('in-menu');
      // The focus returns to Rondo as a move by the app, which keeps the press in the menu valid.
      // The dialog therefore opens with Rondo as its opener.
      close('menu');
      open('dialog');
      close('dialog');
    },
    'rondo',
  ],
  [
    'back to a menu that is hidden until the dialog has closed',
    () => {
      press('round-menu');
      open('dialog');
      find('menu-place').setAttribute('inert', '');
      close('dialog');
      // The attempt to return is still waiting. It watches `inert`, so this change makes it look
      // again.
      find('menu-place').removeAttribute('inert');
    },
    'round-menu',
  ],
  [
    'to the next button, when the opener is gone',
    () => (open('item'), drop('rondo'), close('item')),
    'gates',
  ],
  [
    'to the next button, when the opener is disabled',
    () => {
      open('item');
      // The search then begins after the heading, which is Rondo's previous sibling, and reaches
      // Gates.
      find('rondo').setAttribute('disabled', '');
      close('item');
    },
    'gates',
  ],
  [
    'to the heading, when all buttons are gone',
    () => (open('item'), drop('rondo', 'gates'), close('item')),
    'list',
  ],
  [
    'nowhere, when the user has gone elsewhere',
    () => (open('item'), press('gates'), close('item')),
    'gates',
  ],
  [
    'nowhere, when an item closes before it is visible',
    () => {
      const item = Object.assign(document.createElement('section'), { id: 'item' });
      item.innerHTML = '<h2 id="item-title">Rondo</h2>';
      item.setAttribute('inert', '');
      document.body.append(item);
      notifyOpened(item);
      // Closing must end the attempt that waits for the item, or removing `inert` below would let
      // it take the focus.
      notifyClosed(item);
      item.removeAttribute('inert');
    },
    'rondo',
  ],
  [
    'nowhere, when the user presses a button of a menu that is still sliding in',
    () => {
      const menu = Object.assign(document.createElement('nav'), { id: 'menu' });
      menu.innerHTML = '<button>Profile</button><button id="bell">Notifications</button>';
      document.body.append(menu);
      notifyOpened(menu);
      press('bell');
      // The press has raised the count of moves, so the menu no longer awaits the focus. Otherwise
      // its first button, Profile, would get it.
      notifyLoaded(menu);
    },
    'bell',
  ],
  [
    'to a title that comes with the contents',
    () => {
      const plan = Object.assign(document.createElement('section'), { id: 'plan' });
      plan.innerHTML = '<button>Close</button><p aria-busy="true"></p>';
      document.body.append(plan);
      notifyOpened(plan);
      // While something inside is busy, only a title counts as a target, so the focus doesn't
      // settle on Close.
      notifyLoaded(plan);
      plan.innerHTML = '<h1 id="plan-title">Tuesday</h1><button>Close</button>';
    },
    'plan-title',
  ],
  ['only once for one press', () => (open('item'), open('prompt')), 'item-title'],
  ['nowhere, while the user types', () => (press('field'), open('item')), 'field'],
])('moves the focus %s', async (_, steps, target) => {
  steps();
  await settled();
  expect(focused()).toBe(target);
});

it('focuses an item until its heading appears, and moves the focus to the heading only once', async () => {
  const item = Object.assign(document.createElement('section'), { id: 'item' });
  document.body.append(item);
  notifyOpened(item);
  expect(focused()).toBe('item');
  item.innerHTML = '<h2 id="title">Rondo</h2>';
  await settled();
  expect(focused()).toBe('title');
  press('gates');
  // The first heading ended the attempt, so nothing watches for this one.
  item.innerHTML = '<h2 id="title">Relay</h2>';
  await settled();
  expect(focused()).toBe('gates');

  // The heading Relay was there before this call and doesn't count as new, so the attempt keeps
  // waiting until the press on the field makes it give up.
  notifyOpened(item);
  press('field');
  item.innerHTML = '<h2>Gates</h2>';
  await settled();
  expect(focused()).toBe('field');
});
