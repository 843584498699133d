import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { expect, test } from './support/test.ts';

test('a coach draws a drill on a phone, and it looks the same when it is opened again', async ({
  openApp,
}) => {
  const page = await openApp('/app/folders/104101', { menu: true });
  const board = new ChalkboardPage(page);
  await board.begin('Overlap on the wing', 'Full Pitch');
  await board.ready();

  await board.press('Equipment', 'Arrow Players', 'Red Arrow Player');
  for (const x of [60, 110, 160, 210]) await board.draw([x, 300]);
  await board.press('Done', 'Equipment', 'Arrow Players', 'Blue Arrow Player');
  for (const x of [70, 120, 170, 220]) await board.draw([x, 200]);
  await board.press('Done', 'Lines/Shapes', 'Straight Lines');
  const lines = [
    ['Straight Line', [72, 310], [120, 310]],
    ['Straight Line', [124, 312], [170, 312]],
    ['Straight Line', [174, 310], [220, 310]],
    ['Dribble Line', [72, 300], [90, 150]],
    ['Shot Line', [222, 300], [190, 80]],
  ] as const;
  for (const [tool, from, to] of lines) {
    await board.press(tool);
    await board.draw(from, to);
    await board.letGo();
  }
  await board.press('Areas', 'Rectangle Area');
  await board.draw([240, 260], [310, 330]);
  await board.letGo();
  await board.press('Back', 'Text');
  await page.getByPlaceholder('Type your text').fill('Overlap');
  await board.press('Confirm the text');
  await board.letGo();

  const drawn = await board.picture();
  await board.leave('Save & Exit');
  await board.edit();
  await expect(board.title).toHaveText('Overlap on the wing');
  await expect.poll(() => board.picture()).toBe(drawn);
});

test('nothing drawn is lost by a failed save, the way back or a reload', async ({
  openApp,
  control,
  expectedErrors,
}) => {
  const page = await openApp('/app/folders/104101', { width: 1280 });
  const board = new ChalkboardPage(page);
  await board.begin('Press', 'Full Pitch');
  await board.ready();
  await board.press('Lines/Shapes');
  await board.draw([100, 200], [300, 260]);
  await board.letGo();
  const drawn = await board.picture();

  await control('next', { action: 'drills/SaveCustomPractice.do', status: 500, times: 1 });
  await board.leave('Save & Exit');
  await page.getByRole('button', { name: 'OK' }).click();
  expect(await board.picture()).toBe(drawn);
  expectedErrors();

  await page.goBack();
  await expect(page.getByRole('alertdialog')).toContainText('You have unsaved changes');
  await page.keyboard.press('Escape');
  expect(await board.picture()).toBe(drawn);

  // The browser asks first; this coach leaves all the same.
  page.on('dialog', (dialog) => dialog.accept());
  await page.waitForTimeout(2000);
  await page.reload();
  await board.begin('Another', 'Full Pitch');
  await page.getByRole('button', { name: 'Carry on' }).click();
  await board.ready();
  await expect(board.title).toHaveText('Press');
  await expect.poll(() => board.picture()).toBe(drawn);
});
