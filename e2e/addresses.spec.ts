import { sketches } from '../local-server/sketches/sketch.ts';
import { AnswersPage } from './pages/answers.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { ViewerPage } from './pages/viewer.page.ts';
import { expect, test } from './support/test.ts';

/** The app can be served at the top of a host, or below "/kv/". */
const BASES = ['', '/kv'];
const PRESS = /How Do You Teach a Press/;

for (const base of BASES) {
  test(`below "${base}/", the address names the open item, and the tab remembers that it was closed`, async ({
    openApp,
    server,
  }) => {
    const { customPracticeId } = sketches(server.store).find(({ title }) => title === 'Board 2')!;
    const folder = `${base}/app/folders/990004`;
    const page = await openApp(`${folder}/${customPracticeId}`, { width: 1280 });
    const frame = new FramePage(page);
    const item = page.locator('app-virtual-content-swiper');
    await expect(item).toContainText('Board 2');
    await page.waitForFunction(() => history.state?.over);
    await page.goBack();
    await expect(item).toHaveCount(0);
    await expect.poll(() => frame.path()).toBe(folder);
    await page.goForward();
    await expect(item).toContainText('Board 2');
    expect(frame.path()).toBe(`${folder}/${customPracticeId}`);

    await frame.choose('Home');
    await expect.poll(() => frame.path()).toBe(`${base}/app/home`);
    await frame.choose('Folders');
    await expect(item).toContainText('Board 2');
    await page.getByRole('button', { name: 'Close', exact: true }).first().click();
    await expect.poll(() => frame.path()).toBe(folder);
    await page.goBack();
    await expect.poll(() => frame.path()).toBe(`${base}/app/home`);
    await frame.choose('Folders');
    await expect.poll(() => frame.path()).toBe(folder);
    await expect(new FoldersPage(page).card('Board 2')).toBeVisible();
    await expect(item).toHaveCount(0);
  });

  test(`below "${base}/", the address names the question in view, also after "Next" and a search`, async ({
    openApp,
  }) => {
    const page = await openApp(`${base}/app/answers`, { width: 1280 });
    const [forum, frame] = [new AnswersPage(page), new FramePage(page)];
    await forum.viewAll('Most Read');
    await forum.open(PRESS);
    await expect(forum.heading).toContainText(PRESS);
    await expect.poll(() => frame.path()).toContain(`${base}/app/answers/`);
    const first = frame.path();
    await new ViewerPage(page).next().click();
    await expect(forum.heading).not.toContainText(PRESS);
    await expect.poll(() => frame.path()).not.toBe(first);
    expect(frame.path()).toContain(`${base}/app/answers/`);
    await forum.open(PRESS);
    await expect(forum.heading).toContainText(PRESS);
    await expect.poll(() => frame.path()).toBe(first);
    await frame.choose('Plans');
    await expect.poll(() => frame.path()).toBe(`${base}/app/plans`);
    await frame.choose('Answers');
    await expect(forum.heading).toContainText(PRESS);

    await forum.search.fill('winter');
    await forum.search.press('Enter');
    await forum.open(/First Session After the Winter Break/);
    await expect(forum.heading).toContainText('Winter Break');
    await expect.poll(() => frame.path()).toContain(`${base}/app/answers/`);
    const found = frame.path();
    await forum.thread.locator('app-community-profile button').first().click();
    await expect.poll(() => frame.path()).toContain(`${found}?profile=`);
    await page.locator('app-settings').getByRole('button', { name: 'Close' }).click();
    await expect.poll(() => frame.path()).toBe(found);
    await page.reload();
    await expect(forum.heading).toContainText('Winter Break');
  });
}
