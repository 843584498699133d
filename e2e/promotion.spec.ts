import type { Page } from '@playwright/test';
import { expect, test } from './support/test.ts';

const video = (page: Page) => page.locator('app-reel-modal video');
const isPlaying = (page: Page) =>
  video(page).evaluate((video: HTMLVideoElement) => !video.paused && video.currentTime > 0);

for (const width of [390, 1280]) {
  test(`visitors watch one reel after another at ${width} px, and can replay them`, async ({
    openApp,
    requests,
  }) => {
    const page = await openApp('/corvane', { user: null, width });
    await expect(page.getByRole('heading', { name: 'Team management made easy' })).toBeVisible();
    const addressRequests = async () =>
      (await requests()).filter(({ address }) => address.includes('GetEmbedableTempUrl')).length;
    expect(await addressRequests()).toBe(0);
    // The first reel opens by itself.
    await expect.poll(() => isPlaying(page)).toBe(true);
    const first = await video(page).getAttribute('aria-label');
    await video(page).evaluate((video: HTMLVideoElement) => (video.currentTime = video.duration));
    await expect(video(page)).not.toHaveAttribute('aria-label', first!);
    await expect.poll(() => isPlaying(page)).toBe(true);
    await page.keyboard.press('Escape');
    await expect(video(page)).toHaveCount(0);
    await page.locator('lib-reel-player .active button, lib-reel-player .tile').first().click();
    await expect.poll(() => isPlaying(page)).toBe(true);
    expect(await video(page).getAttribute('aria-label')).toBe(first);
    // The address of a reel that has played is not requested again.
    expect(await addressRequests()).toBe(2);
  });
}

test.describe('when the server', () => {
  for (const [what, answer] of [
    ['fails', { status: 500 }],
    ['knows no reels', { body: '[]' }],
    ['answers something else', { body: '{"message":"no"}' }],
  ] as const) {
    test(`${what}, the built-in reels stay`, async ({ control, expectedErrors, openApp }) => {
      await control('next', { action: 'cweb/21/corvaneReels.json', ...answer });
      const page = await openApp('/corvane', { user: null });
      await expect(page.getByText('CorvaneRewards')).toHaveCount(1);
      expectedErrors();
    });
  }
});

test('a reel starts at a press if the browser lets no video start by itself', async ({
  openApp,
}) => {
  const page = await openApp('/welcome', { user: null });
  await page.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype;
    HTMLMediaElement.prototype.play = function () {
      if (window.event?.type === 'click') return play.call(this);
      return Promise.reject(new DOMException('No press', 'NotAllowedError'));
    };
  });
  await page.goto(new URL('/corvane', page.url()).href);
  const button = page.getByRole('button', { name: 'Play', exact: true });
  await button.waitFor();
  await expect(page.getByLabel('Loading')).toHaveCount(0);
  await button.click();
  await expect.poll(() => isPlaying(page)).toBe(true);
  await expect(button).toHaveCount(0);
});

test('a reel that did not load can be loaded again', async ({
  control,
  expectedErrors,
  openApp,
}) => {
  await control('next', { action: 'drills/Sketch/GetEmbedableTempUrl.do', body: '{}' });
  const page = await openApp('/corvane', { user: null });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect.poll(() => isPlaying(page)).toBe(true);
  expectedErrors();
});
