/*
 * Plays the toolkit's events on a small page with a button and a dialog, and checks where the
 * focus goes. The listeners sit on the document and are added once, so they outlast the body that
 * each test replaces.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest';
import { followReader } from '../focus/reader';
import { leadIntoLayers } from './lead-into-layers';

beforeAll(() => {
  // The test's page lays nothing out.
  HTMLElement.prototype.checkVisibility = () => true;
  followReader();
  leadIntoLayers();
});

const find = (selector: string) => document.querySelector<HTMLElement>(selector)!;

beforeEach(() => {
  document.body.innerHTML = '<button>Share</button><ion-modal><h1>Share Folder</h1></ion-modal>';
  find('button').focus();
});

/** As the toolkit opens a dialog: first it takes the focus from the page. */
function tell(moment: string): void {
  // The focus is gone before the event arrives, so the way back must come from a place remembered
  // earlier.
  if (moment === 'WillPresent') find('button').blur();
  find('ion-modal').dispatchEvent(new CustomEvent(`ionModal${moment}`, { bubbles: true }));
}

it('leads into a dialog, which is called by its heading, and back to what has opened it', () => {
  tell('WillPresent');
  tell('DidPresent');
  expect(document.activeElement).toBe(find('h1'));
  // The dialog has neither a label nor an inner element with a dialog role, so its heading's text
  // becomes its own label.
  expect(find('ion-modal').ariaLabel).toBe('Share Folder');
  tell('WillDismiss');
  expect(document.activeElement).toBe(find('button'));
});

it('leaves the focus to the page under what only shows itself', () => {
  Object.assign(find('ion-modal'), { focusTrap: false });
  tell('WillPresent');
  tell('DidPresent');
  expect(document.activeElement).toBe(find('button'));
});
