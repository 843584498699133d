/*
 * Repeats the riskiest journeys in Safari: changing pages while one is loading, signing out,
 * typing under a menu, saving a plan and going back. Each test drives the browser through the
 * `safari` helper, which takes CSS selectors, XPath expressions or the names of buttons. Later
 * steps depend on earlier ones, so most tests wait with `find` or `gone` before they go on.
 */
import { plans } from '../../local-server/planner/plan-store.ts';
import { expect, test } from '../support/safari.ts';

test('every page opens, even if the last one was still loading', async ({ openSafari }) => {
  const safari = await openSafari('/app/home');
  for (const address of [
    '/app/folders',
    '/app/drills',
    '/app/home',
    '/app/plans',
    '/app/answers',
  ]) {
    // A heading is enough to go on, so the next address is opened while the rest of the page may
    // still be loading.
    await safari.find('ion-content h1, ion-content h2');
    await safari.open(address);
  }
  await safari.find('app-answers-home');
  await safari.back();
  await safari.find('app-plans');
});

test('after signing out, Back leads to no page of the user', async ({ openSafari }) => {
  const safari = await openSafari('/app/plans');
  await safari.find('app-plans');
  await safari.open('/app/home');
  await safari.press('Open the menu');
  await safari.press('Settings');
  await safari.press('Log Out');
  await safari.find('app-main-welcome');
  // The browser remembers both pages.
  for (let step = 0; step < 3; step++) {
    // Three steps are more than the two pages visited, so each of them gets its turn, and none may
    // show anything but the welcome page.
    await safari.back();
    await safari.find('app-main-welcome');
  }
});

test('keys change no answer while a menu covers it', async ({ openSafari }) => {
  const safari = await openSafari('/app/answers/open/52000');
  const text = '[aria-label="Your answer"]';
  await safari.pressAt('app-answers button.reply');
  await safari.pressAt(text);
  await safari.type('Press high');
  await safari.press('Add an attachment');
  await safari.find('app-answer-attachment-modal');
  // Nothing is pressed first, so the keys go to whatever has the focus. They would end up in the
  // answer if it had kept the focus under the menu.
  await safari.type('abc');
  expect(await safari.textOf(text)).toBe('Press high');
});

test('a plan keeps quickly typed titles, and opens again after a new start', async ({
  openSafari,
}) => {
  const safari = await openSafari('/app/home');
  await safari.press('Plan');
  await safari.pressAt('app-choose-planner-template input');
  await safari.type('Tuesday');
  await safari.pressAt('//app-choose-planner-template//button[contains(., "Simple")]');
  // XPath counts from 1, so the first row is 1 and the two added ones are 2 and 3.
  const row = (index: number) => `(//lib-planner-practice-row)[${index}]`;
  await safari.find(row(1));
  for (const index of [2, 3]) {
    await safari.press('Add Practice');
    await safari.find(row(index));
  }
  for (const index of [1, 2, 3]) {
    await safari.pressAt(`${row(index)}//button[@aria-label="Edit Practice Title"]`);
    await safari.type(`Warm ${index}`);
  }
  await safari.press('Save');
  // The Save button disappears when saving is done. Leaving before that could open the plan again
  // without its last titles.
  await safari.gone('//lib-planner//button[text()="Save"]');
  await safari.open('/app/folders');
  await safari.pressAt('//app-folder-card//*[contains(text(), "Tuesday")]');
  await safari.press('VIEW');
  // The opened plan holds its titles in capitals and XPath distinguishes case, so "Warm 1" is
  // looked up as "WARM 1".
  for (const index of [1, 2, 3])
    await safari.find(`//lib-planner//*[normalize-space()="WARM ${index}"]`);
});

test('Back closes a dialog that has opened by itself, not the page', async ({ openSafari }) => {
  const safari = await openSafari('/app/folders');
  const address = '/app/drills/Hockey?answerTitle=Pressing';
  // The pages before it are left while they start.
  for (const page of ['/app/plans', '/app/home', '/app/folders', address]) await safari.open(page);
  await safari.pressAt('app-ask-question textarea');
  expect(await safari.canStore()).toBe(true);
  await safari.type(' high');
  await safari.back();
  await safari.gone('app-ask-question');
  // The question in the address is gone along with the dialog, while the page of drills has
  // stayed.
  expect(await safari.address()).toBe('/app/drills/Hockey');
});

test('the picture of a plan from the clipboard shows its drills', async ({
  openSafari,
  server,
}) => {
  // It has no picture yet.
  plans(server.store).find(({ title }) => title === 'Clipboard 14/12')!.directory = '';
  const safari = await openSafari('/app/drills/Hockey', 'colleague@kestrova.test');
  await safari.press('Clear Clipboard');
  await safari.pressAt('//ion-alert//button[contains(., "Yes")]');
  await safari.press('Folders');
  const picture = 'app-folder-card img[src*="/upload/plans/"]';
  // The image element can be there before its picture has loaded, or with an empty picture, so the
  // colour is polled and not just the element.
  await expect.poll(() => safari.colourIn(picture)).toBeGreaterThan(0.1);
});
