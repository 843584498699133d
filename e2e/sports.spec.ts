import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { control, expectedErrors, openApp } from './support/browser.ts';

const mySports = (page: Page) => page.getByTestId('my-sport').allInnerTexts();
const add = (page: Page, sport: string) =>
  page.getByRole('button', { name: `Add ${sport}` }).click();

it('asks a newcomer for sports, and asks again when the last one goes', async () => {
  const page = await openApp('/app/drills', { user: 'newcomer@kestrova.test', width: 1280 });
  await page.getByText('Edit my sports').waitFor();
  expect(await page.getByRole('button', { name: 'Close' }).count()).toBe(0);
  await add(page, 'Netball');
  await add(page, 'Rugby');
  await page.getByRole('tab', { name: 'My Sports' }).click();
  await expect.poll(() => mySports(page)).toEqual(['Netball', 'Rugby']);
  await page.getByRole('button', { name: 'Close' }).click();

  await page.reload();
  await page.getByRole('button', { name: 'Netball' }).click();
  await page.getByRole('button', { name: 'Rugby' }).waitFor();
  await page.getByRole('button', { name: 'Manage Sports' }).click();
  for (const sport of ['Netball', 'Rugby']) {
    await page.getByRole('button', { name: `Remove ${sport}` }).click();
  }
  await page.getByText('Please select a sport').waitFor();
  await page.getByRole('button', { name: 'Add Hockey' }).waitFor();
});

it.each([390, 1280])('asks members of one sport for another, once, at %i px', async (width) => {
  const page = await openApp('/app/home', { user: 'newcomer@kestrova.test', width });
  await add(page, 'Gymnastics');
  await page.getByRole('button', { name: 'Close' }).click();
  await page.reload();
  await page.getByRole('heading', { name: 'Choose sport' }).waitFor();
  await page.waitForLoadState('networkidle');
  expect(await page.locator('app-change-sport').count()).toBe(1);
});

it('adds the sport that an address names for a newcomer, who is asked where that fails', async () => {
  const user = 'newcomer@kestrova.test';
  const address = '/app/home?fromSport=Netball&forwardDrill=/app/drills/Netball';
  await control('next', { action: 'ltad/UpdateSportInterest.do', status: 500 });
  const page = await openApp(address, { user, width: 1280 });
  await page.getByText('Edit my sports').waitFor();
  expectedErrors();
  await page.reload();
  await expect.poll(() => new URL(page.url()).pathname).toBe('/app/drills/Netball');
  expect(await page.getByText('Edit my sports').count()).toBe(0);
});
