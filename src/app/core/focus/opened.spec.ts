import { beforeAll, beforeEach, expect, it } from 'vitest';
import { painted } from '../pause';
import { hasClosed, hasOpened } from './opened';
import { followReader } from './reader';

beforeAll(() => {
  // The test's page lays nothing out.
  HTMLElement.prototype.checkVisibility = function () {
    return this.isConnected;
  };
  followReader();
});

const find = (id: string) => document.getElementById(id)!;
const press = (id: string) => {
  find(id).focus();
  find(id).click();
};
/** Puts something into the page that has a heading and a button of its own. */
const open = (id: string) => {
  const place = Object.assign(document.createElement('section'), { id });
  place.innerHTML = `<h2 id="${id}-title">${id}</h2><button id="in-${id}">Use ${id}</button>`;
  document.body.append(place);
  hasOpened(place);
};
const close = (id: string) => {
  const place = find(id);
  place.remove();
  hasClosed(place);
};
const drop = (...ids: string[]) => ids.forEach((id) => find(id).remove());
/** What waits for a change of the page looks at it once that is drawn. */
const settled = async () => {
  await new Promise((resolve) => setTimeout(resolve));
  await painted();
};
const focused = () => document.activeElement?.id;

beforeEach(async () => {
  document.body.innerHTML = `
    <div class="ion-page">
      <h1 id="list">Drills</h1>
      <button id="rondo">Rondo</button><button id="gates">Gates</button>
    </div>
    <aside class="ion-page"><input id="field" /></aside>`;
  press('rondo');
  await settled();
});

it.each<[string, () => void, string]>([
  ['into what opens', () => open('item'), 'item-title'],
  ['back to its opener', () => (open('item'), close('item')), 'rondo'],
  [
    'back to what was pressed last, when one item gives its place to the next',
    () => {
      open('item');
      press('gates');
      hasOpened(find('item'));
      find('in-item').focus();
      close('item');
    },
    'gates',
  ],
  [
    'back from what lay under it and closed first',
    () => {
      open('menu');
      press('in-menu');
      open('dialog');
      close('menu');
      close('dialog');
    },
    'rondo',
  ],
  [
    'back from what was opened by a choice in a menu',
    () => {
      open('menu');
      press('in-menu');
      close('menu');
      open('dialog');
      close('dialog');
    },
    'rondo',
  ],
  ['to the next in the row', () => (open('item'), drop('rondo'), close('item')), 'gates'],
  ['to the heading', () => (open('item'), drop('rondo', 'gates'), close('item')), 'list'],
  ['nobody who is elsewhere', () => (open('item'), press('gates'), close('item')), 'gates'],
  [
    'nobody into what was closed before it was seen',
    () => {
      const item = Object.assign(document.createElement('section'), { id: 'item' });
      item.innerHTML = '<h2 id="item-title">Rondo</h2>';
      item.setAttribute('inert', '');
      document.body.append(item);
      hasOpened(item);
      hasClosed(item);
      item.removeAttribute('inert');
    },
    'rondo',
  ],
  ['nobody twice for one press', () => (open('item'), open('prompt')), 'item-title'],
  ['nobody who types', () => (press('field'), open('item')), 'field'],
])('leads %s', async (_, steps, place) => {
  steps();
  await settled();
  expect(focused()).toBe(place);
});

it('holds the focus until the heading stands there, and hands it over once', async () => {
  const item = Object.assign(document.createElement('section'), { id: 'item' });
  document.body.append(item);
  hasOpened(item);
  expect(focused()).toBe('item');
  item.innerHTML = '<h2 id="title">Rondo</h2>';
  await settled();
  expect(focused()).toBe('title');
  press('gates');
  item.innerHTML = '<h2 id="title">Relay</h2>';
  await settled();
  expect(focused()).toBe('gates');

  hasOpened(item);
  press('field');
  item.innerHTML = '<h2>Gates</h2>';
  await settled();
  expect(focused()).toBe('field');
});
