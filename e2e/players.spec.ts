import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { DrillPage } from './pages/drill.page.ts';
import { PlayerPage } from './pages/player.page.ts';
import { boxOf } from './support/box.ts';
import { expect, test } from './support/test.ts';

const sample = (name: string) =>
  readFileSync(join(import.meta.dirname, '../local-server/viewer/sample-animations', name), 'utf8');

test("every kind of drill is shown by its own player, or as a picture if it can't play", async ({
  openApp,
  expectedErrors,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/push-and-glide-S28001', {
    width: 1280,
  });
  const kinds = ['still', 'still', 'video', 'video', 'video'];
  kinds.push('older animation', 'drawing', 'older animation', 'still', 'video');
  for (const [index, kind] of kinds.entries()) {
    if (index) await player.next();
    // Adverts follow the second and the eighth drill.
    if (index % 6 === 2) {
      await expect(player.page.getByText('Paid promotion')).toBeVisible();
      await player.next();
    }
    await expect.poll(() => player.kind(), { message: `drill ${index + 1}` }).toBe(kind);
  }
  // Some drills have no prebuilt list of related items, and requesting it fails.
  expectedErrors();
});

test('an older animation fits the width of a phone', async ({ openApp }) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/scull-in-front-S28006');
  await expect.poll(() => player.kind()).toBe('older animation');
  const width = () => player.animation().evaluate((drawing) => drawing.clientWidth);
  await expect.poll(width).toBe(390);
});

test('a video stops when the user moves on or the clipboard covers it, and the next one keeps the sound on', async ({
  openApp,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/catch-up-S28003');
  await player.playOn();
  await expect.poll(() => player.videoState()).toBe('playing without sound');
  await player.button('Mute/Unmute').click();
  await expect.poll(() => player.videoState()).toBe('playing with sound');
  const video = await player.video().elementHandle();
  await player.next();
  await expect.poll(() => video?.evaluate((left) => (left as HTMLVideoElement).paused)).toBe(true);
  await player.playOn();
  await expect.poll(() => player.videoState()).toBe('playing with sound');
  await player.button('Play/Pause').click();
  await expect.poll(() => player.videoState()).toBe('paused with sound');
  await player.button('Play/Pause').click();
  await expect.poll(() => player.videoState()).toBe('playing with sound');
  await new DrillPage(player.page).use('Add to Clipboard');
  await expect.poll(() => player.videoState()).toBe('paused with sound');
});

test('the next drill already shows its description, which stays in place like its video when the rest arrives', async ({
  openApp,
}) => {
  const start = 'Netball/shooting-and-circle-play/feeding-round-the-circle-N22002';
  const player = await PlayerPage.open(openApp, start);
  const { page } = player;
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => (release = resolve));
  await page.route(/N22001.*dirDrill/, (route) => isReleased.then(() => route.continue()));
  const next = page.locator('app-drills', { hasText: 'Catch, Turn and Shoot' });
  const text = next.getByText('The shooter holds the defender off');
  await expect(text).toBeAttached();
  await page.getByRole('button', { name: 'Previous', exact: true }).last().click();
  await player.playOn();
  await expect.poll(() => player.videoState()).toBe('playing without sound');
  const { y } = await boxOf(text);
  release();
  await expect(next.getByText('One shooting circle')).toBeVisible();
  expect(await player.videoState()).toBe('playing without sound');
  // The setup may be a line longer than the space reserved for it.
  expect(Math.abs((await boxOf(text)).y - y)).toBeLessThan(30);
});

test('a video plays without its temporary addresses, and can be tried again if nothing plays', async ({
  openApp,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/catch-up-S28003');
  await player.page.route('**/lent/**', (route) => route.abort());
  await player.page.route('**/uploads/**', (route) => route.abort());
  await player.play();
  await expect(player.button('Try again')).toBeVisible();
  await player.page.unroute('**/uploads/**');
  await player.button('Try again').click();
  await expect.poll(() => player.videoState()).toBe('playing without sound');
});

test('a drawing moves and stops with its own buttons', async ({ openApp }) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/three-five-seven-S28007');
  const place = () => player.item().getAttribute('x');
  const start = await place();
  await player.play();
  await expect.poll(place).not.toBe(start);
  await player.button('Stop').click();
  expect(await place()).toBe(start);
});

for (const [file, kind] of [
  ['hostile.svg', 'drawing'],
  ['broken.svg', 'still'],
]) {
  test(`the untrusted drawing ${file} is shown if possible, and its scripts never run`, async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    const action = 'drills/animations/S28007.svg';
    await control('next', { action, body: sample(file) });
    const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/three-five-seven-S28007');
    await expect.poll(() => player.kind()).toBe(kind);
    expect(await player.page.evaluate(() => Reflect.has(window, 'harmed'))).toBe(false);
    // A reply that is not a drawing counts as a failed request.
    expectedErrors();
  });
}

test('an older animation in an unknown format is shown as a picture', async ({
  openApp,
  control,
}) => {
  const action = 'viewer/movies/swimming/html5a/S28006.html';
  await control('next', { action, body: '<script>swiffyobject = { frames: [1, 2] };</script>' });
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/scull-in-front-S28006');
  await expect.poll(() => player.kind()).toBe('still');
});
