/*
 * Goes through the Create menu on the home page: a YouTube video is saved from its address, and
 * the other three entries open their dialogs. The tests pick an entry with choose and then work in
 * the dialog that follows. Both saving tests disturb the save, one with a status 500 and one with
 * a lost reply, and still expect the address of a saved item.
 */
import type { Page } from '@playwright/test';
import type { Sketch } from '../local-server/sketches/sketch-record.ts';
import { sketches } from '../local-server/sketches/sketch.ts';
import { expect, dropReplies, test } from './support/test.ts';

const VIDEO = 'https://www.youtube.com/watch?v=hK3gate7Run';

/**
 * Waits until the menu is gone, so that later lookups by button name can't find its entries.
 * Without exact, "Create" would also match longer names that contain it.
 */
async function choose(page: Page, name: string): Promise<void> {
  const menu = page.locator('app-answer-attachment-modal');
  await page.getByRole('button', { name: 'Create', exact: true }).click();
  await menu.getByRole('button', { name }).click();
  await expect(menu).toHaveCount(0);
}

for (const width of [390, 1280]) {
  test(`a video from YouTube is saved in the coach’s folder at ${width} px`, async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { width, menu: true });
    await choose(page, 'Insert YouTube');
    const address = page.getByLabel('Paste video URL from YouTube');
    // A bare video code is refused, and the message has to appear before the full address replaces
    // it.
    await address.fill('hK3gate7Run');
    await expect(page.getByText('Website address is not valid')).toBeVisible();
    await address.fill(VIDEO);
    await control('next', { action: 'drills/SaveCustomPractice.do', status: 500 });
    const go = page.getByRole('button', { name: 'CONTINUE' });
    await go.click();
    await expect(go).toBeEnabled();
    expectedErrors();
    await go.click();
    await expect(page).toHaveURL(/\/app\/folders\/\d+\/\d+$/);
    await expect(page.locator('app-youtube-modal')).toHaveCount(0);
  });
}

test("a video is saved only once if the server's reply is lost", async ({
  openApp,
  expectedErrors,
  server,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  await choose(page, 'Insert YouTube');
  await page.getByLabel('Paste video URL from YouTube').fill(VIDEO);
  await dropReplies(page, '**/SaveCustomPractice.do*');
  await page.getByRole('button', { name: 'CONTINUE' }).click();
  await expect(page).toHaveURL(/\/app\/folders\/\d+\/\d+$/);
  // An older item has the same video, but also a title.
  const isIt = ({ externalId, title }: Sketch) =>
    JSON.stringify(externalId).includes('hK3gate7Run') && !title;
  // Counted in the server's own store, because the page could look the same after a double save. A
  // second copy without a title would make it 2.
  expect(sketches(server.store).filter(isIt)).toHaveLength(1);
  expectedErrors();
});

test('the Create menu opens the chalkboard, the upload and the animator', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  const dialog = page.locator('ion-modal');
  const close = async () => {
    await dialog.getByRole('button', { name: 'Close' }).click();
    // The locator matches any ion-modal, so a dialog that is still closing would be mixed up with
    // the next one.
    await expect(dialog).toHaveCount(0);
  };
  await choose(page, 'Chalkboard');
  await expect(page.getByText('Full Pitch').first()).toBeVisible();
  await close();
  await choose(page, 'Upload Video');
  await expect(page.locator('app-file-selector')).toBeVisible();
  await close();
  await choose(page, 'Animator');
  await page.getByRole('button', { name: 'Live' }).click();
  await expect(page.locator('ion-modal.animator iframe')).toBeVisible();
});
