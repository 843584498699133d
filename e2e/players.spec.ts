import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { PlayerPage } from './pages/player.page.ts';
import { expect, test } from './support/test.ts';

const sample = (name: string) =>
  readFileSync(join(import.meta.dirname, '../local-server/viewer/sample-animations', name), 'utf8');

test('shows every kind of drill as what it is, and those that do not play as their still', async ({
  openApp,
  expectedErrors,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/push-and-glide-S28001', {
    width: 1280,
  });
  const kinds = ['still', 'still', 'film', 'film', 'film'];
  kinds.push('older animation', 'drawing', 'older animation', 'still', 'film');
  for (const [index, kind] of kinds.entries()) {
    if (index) await player.next();
    // An advert stands after the second drill, and after the eighth.
    if (index % 6 === 2) {
      await expect(player.page.getByText('Paid promotion')).toBeVisible();
      await player.next();
    }
    await expect.poll(() => player.kind(), { message: `drill ${index + 1}` }).toBe(kind);
  }
  // Not every drill has a prebuilt list of what goes with it.
  expectedErrors();
});

test('fits an older animation into a phone', async ({ openApp }) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/scull-in-front-S28006');
  await expect.poll(() => player.kind()).toBe('older animation');
  const width = () => player.animation().evaluate((drawing) => drawing.clientWidth);
  await expect.poll(width).toBe(390);
});

test('silences a film when its slide leaves, and starts the next one with sound again', async ({
  openApp,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/catch-up-S28003');
  await player.playOn();
  await expect.poll(() => player.filmState()).toBe('runs without sound');
  await player.button('Mute/Unmute').click();
  await expect.poll(() => player.filmState()).toBe('runs with sound');
  const film = await player.film().elementHandle();
  await player.next();
  await expect.poll(() => film?.evaluate((left) => (left as HTMLVideoElement).paused)).toBe(true);
  await player.playOn();
  await expect.poll(() => player.filmState()).toBe('runs with sound');
  await player.button('Play/Pause').click();
  await expect.poll(() => player.filmState()).toBe('stands with sound');
});

test('plays the plain film when the lent addresses have expired, and says so when nothing plays', async ({
  openApp,
}) => {
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/catch-up-S28003');
  await player.page.route('**/lent/**', (route) => route.abort());
  await player.page.route('**/uploads/**', (route) => route.abort());
  await player.play();
  await expect(player.button('Try again')).toBeVisible();
  await player.page.unroute('**/uploads/**');
  await player.button('Try again').click();
  await expect.poll(() => player.filmState()).toBe('runs without sound');
});

test('moves a drawing by its own buttons', async ({ openApp }) => {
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
  test(`lets the foreign file ${file} draw if it can, and do nothing else`, async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    const action = 'drills/animations/S28007.svg';
    await control('next', { action, body: sample(file) });
    const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/three-five-seven-S28007');
    await expect.poll(() => player.kind()).toBe(kind);
    expect(await player.page.evaluate(() => Reflect.has(window, 'harmed'))).toBe(false);
    // A page in a drawing's place is a failed request.
    expectedErrors();
  });
}

test('shows the still of an older animation in a format that the runtime does not know', async ({
  openApp,
  control,
}) => {
  const action = 'viewer/movies/swimming/html5a/S28006.html';
  await control('next', { action, body: '<script>swiffyobject = { frames: [1, 2] };</script>' });
  const player = await PlayerPage.open(openApp, 'Swimming/front-crawl/scull-in-front-S28006');
  await expect.poll(() => player.kind()).toBe('still');
});
