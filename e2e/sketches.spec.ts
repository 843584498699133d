/*
 * These tests drive a browser through the life of items in folders: files are uploaded, played and
 * downloaded, texts and drawings are edited, and items are copied and commented on. Each test
 * starts with `openApp`, directly or through `SketchPage.open`, and wraps the page it gets in page
 * objects that know the locators. Failures and delays are arranged before the step that meets
 * them, with `control` for the server's next answer or with a route in the browser. Where
 * something must survive a change of layout, the tests hold on to the element itself and look at
 * it again afterwards.
 */
import { join } from 'node:path';
import { addSketch } from '../local-server/sketches/sketch.ts';
import { ChalkboardPage } from './pages/chalkboard.page.ts';
import { DrillPage } from './pages/drill.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { PlayerPage } from './pages/player.page.ts';
import { HOME, SketchPage } from './pages/sketch.page.ts';
import { expect, test } from './support/test.ts';

/**
 * `setInputFiles` needs a MIME type when a file is given as a buffer instead of a path.
 */
const WORD = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
/**
 * Built from this module's directory, so the samples are found whatever directory the tests are
 * started from.
 */
const sample = (name: string) => join(import.meta.dirname, '../local-server/samples/media', name);

test('a video uploaded to the open folder can be played there', async ({ openApp }) => {
  test.slow();
  const page = await openApp(HOME, { width: 1280 });
  await page.getByRole('button', { name: 'Add to this folder' }).click();
  await page.getByRole('button', { name: 'ADD FILE' }).click();
  // Without `exact`, the label would match any other that contains "files", in upper or lower
  // case.
  await page.getByLabel('Files', { exact: true }).setInputFiles(sample('netball-shot.mp4'));
  await page.getByRole('button', { name: 'Upload' }).click();
  await page.getByText('netball-shot.mp4').first().click();
  const sketch = new SketchPage(page);
  await sketch.button('Play').click();
  const video = sketch.shown().locator('video');
  // A time above zero proves that the video runs, which its presence on the page would not. It is
  // polled because playback starts some time after the press.
  await expect
    .poll(() => video.evaluate((one) => (one as HTMLVideoElement).currentTime))
    .toBeGreaterThan(0);
  // This is the height in the file's own pixels, not the one on the page. It stays 0 until the
  // video's metadata has loaded, so it is read after the time has moved.
  expect(await video.evaluate((one) => (one as HTMLVideoElement).videoHeight)).toBe(640);
});

// One test is made for each row. `as const` keeps the rows as tuples, so that width, name and
// content each have their own type below.
for (const [width, name, content] of [
  [390, 'season-overview.pdf', sample('season-overview.pdf')],
  [1280, 'letter.docx', { name: 'letter.docx', mimeType: WORD, buffer: Buffer.from('Dear all') }],
] as const) {
  test(`a user uploads ${name} at ${width} px, and opens it`, async ({ openApp, server }) => {
    const page = await openApp('/app/folders/9', { width });
    const folders = new FoldersPage(page);
    await folders.button('Add to this folder').click();
    await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
    await page.getByLabel('Files', { exact: true }).setInputFiles(content);
    await folders.inDialog('Upload').click();
    // The newest item comes first.
    await expect(folders.cards.first()).toContainText(name);
    await folders.card(name).click();
    // A headless browser downloads the document instead of showing it.
    const download = page.waitForEvent('download');
    // The wait for the download is set up before this press, since an event that came earlier than
    // the wait would be missed.
    await page.locator('.slide.active').getByRole('button', { name: 'View' }).click();
    expect((await download).suggestedFilename()).toBe(name);

    // The PDF's test, at 390 px, ends here; the steps below run for the letter at 1280 px alone.
    if (width < 768) return;
    // The file has no pages to preview, and none for visitors.
    await page.locator('.slide.active').getByRole('button', { name: 'Plan menu' }).click();
    const menu = page.locator('lib-planner-file-menu');
    // Given an array, the check covers the number, the order and the text of the entries, so one
    // button more would fail it.
    await expect(menu.getByRole('button')).toHaveText(['Print / PDF', 'Share Plan', 'Delete']);
    const copy = page.waitForEvent('download');
    await menu.getByText('Print / PDF').click();
    expect((await copy).suggestedFilename()).toBe(name);

    await page.goto(new URL('/app/home', page.url()).href);
    await page.getByRole('button', { name: 'Recents' }).click();
    const again = page.waitForEvent('download');
    await new PlannerPage(page).recentPlan(name).click();
    expect((await again).suggestedFilename()).toBe(name);

    // The storage may have a host of its own, and the browser may block the new tab.
    const storage = server.origin.replace('localhost', '127.0.0.1');
    // The server's real answer is fetched and only its address is changed: the storage origin is
    // put in front, which works because `expiringUrl` is a path. To the browser, the loopback
    // number is another origin than `localhost`, though both reach the same machine.
    await page.route('**/GetPdfEmbedableTempUrl.do*', async (route) => {
      const { expiringUrl } = await (await route.fetch()).json();
      await route.fulfill({ json: { expiringUrl: storage + expiringUrl } });
    });
    // Blocks a single window: the first call puts the real function back and returns null, as a
    // browser does for a blocked window. Later calls work normally.
    await page.evaluate(() => {
      const { open } = window;
      window.open = () => {
        window.open = open;
        return null;
      };
    });
    await page.getByRole('button', { name: 'Recents' }).click();
    await new PlannerPage(page).recentPlan(name).click();
    // The wait is on the context, not on the page, because the file may open in a tab of its own.
    // The start of the address tells this request from those to the app's own origin.
    const opened = page.context().waitForEvent('request', (one) => one.url().startsWith(storage));
    await page.getByRole('alertdialog').getByRole('button', { name: 'Open' }).click();
    expect((await opened).url()).toContain(name);
  });
}

test('a file is kept until the user removes it, and sent again if its upload failed', async ({
  openApp,
  control,
}) => {
  const page = await openApp(HOME, { width: 1280 });
  // Only opens the dialog; the sending is done by its Upload button. The second and third calls
  // choose no file, so what the dialog shows then must have been kept.
  const upload = async () => {
    await page.getByRole('button', { name: 'Add to this folder' }).click();
    await page.getByRole('button', { name: 'ADD FILE' }).click();
  };
  await upload();
  await page.getByLabel('Files', { exact: true }).setInputFiles(sample('netball-shot.jpg'));
  const card = page.locator('app-file-selector article');
  await card.waitFor();
  // Both ways of leaving have to ask first. They are functions so that each runs in its own turn,
  // after the question of the one before has gone.
  for (const leave of [() => page.keyboard.press('Escape'), () => page.goBack()]) {
    await leave();
    await page.getByRole('alertdialog').getByRole('button', { name: 'Keep' }).click();
    await expect(page.getByRole('alertdialog')).toHaveCount(0);
  }
  // Has to be set before Upload is pressed. It must be used up by that one attempt, as the last
  // upload of this test succeeds.
  await control('next', { action: 'storage/kestrova-uploads/', status: 503 });
  await page.getByRole('button', { name: 'Upload' }).click();
  await expect(page.locator('ion-toast')).toContainText('netball-shot.jpg');
  await upload();
  await expect(card).toContainText('The storage answered 503');
  await page.locator('app-file-selector').getByRole('button', { name: 'Close' }).click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Keep' }).click();
  // The card goes with the dialog, but the file doesn't: the next Upload sends it without another
  // `setInputFiles`.
  await expect(card).toHaveCount(0);
  await upload();
  await page.getByRole('button', { name: 'Upload' }).click();
  await expect(page.locator('app-folder-card', { hasText: 'netball-shot.jpg' })).toBeVisible();
});

test('an edited title saves itself, and a message says if that failed', async ({ openApp }) => {
  const sketch = await SketchPage.open(openApp, 600_001, { width: 1280 });
  await sketch.editTexts();
  const saving = '**/SaveCustomPractice.do*';
  // A fulfilled route answers with status 200 unless told otherwise. The failure is in the body
  // alone, so the app has to read that to notice it.
  await sketch.page.route(saving, (route) => route.fulfill({ body: 'error' }));
  await sketch.titleField().fill('Corner for two');
  await sketch.button('Close').last().click();
  await sketch.alert().getByRole('button', { name: 'Stay' }).click();
  // The refused title is still there after a reload.
  sketch.page.on('dialog', (dialog) => dialog.accept());
  // The reload may raise the browser's question about unsaved changes and then waits for an
  // answer, so the handler above has to be there first.
  await sketch.page.reload();
  await expect(sketch.titleField()).toHaveValue('Corner for two');
  // From here on, saves reach the server again; otherwise the next title would be refused too.
  await sketch.page.unroute(saving);
  // Closing at once doesn't lose the last words.
  const title = 'Corner for <b>three</b>';
  // The tags must come back as plain characters. Rendered as HTML, the title would read "Corner
  // for three" and fail the checks below.
  await sketch.titleField().fill(title);
  await sketch.button('Close').last().click();
  await expect(sketch.title()).toHaveText(title);
  // After this, the title can't come from the page's memory any more.
  await sketch.page.reload();
  await expect(sketch.title()).toHaveText(title);
  await sketch.shown().locator('app-interaction-button button').click();
  await expect(sketch.page.locator('app-interaction-modal h2')).toHaveText(title);
});

test('a video plays on and a text stays open while the user turns the phone', async ({
  openApp,
}) => {
  const sketch = await SketchPage.open(openApp, 600_009);
  const player = new PlayerPage(sketch.page);
  await player.playOn();
  await expect.poll(() => player.videoState()).toContain('playing');
  // A handle stays bound to this one element. A locator would find a replacement as well, and the
  // test would pass although the video had been built anew.
  const video = (await player.video().elementHandle())!;
  // The widest window shows the video beside its texts, the others above them.
  for (const [width, height] of [
    [844, 390],
    [1100, 800],
    [1440, 900],
  ]) {
    await sketch.page.setViewportSize({ width, height });
    // A fixed wait, because the checks below are about something that must not happen: without it,
    // they could pass before the layout had changed.
    await sketch.page.waitForTimeout(300);
    // `isConnected` turns false once the element is taken out of the document. The second argument
    // names the width in the failure message.
    expect(await video.evaluate((one) => one.isConnected), `${width} px`).toBe(true);
    expect(await player.videoState()).toContain('playing');
  }
  await player.video().evaluate((one: HTMLVideoElement) => one.pause());
  await sketch.page.setViewportSize({ width: 390, height: 844 });
  await sketch.page.waitForTimeout(300);
  expect(await player.videoState()).toContain('paused');
  await sketch.editTexts();
  await sketch.text('Description').click();
  await sketch.page.keyboard.type('Bend the knees, ');
  await sketch.page.setViewportSize({ width: 844, height: 390 });
  await sketch.page.waitForTimeout(300);
  // Typed without another click, so the words land in the field only if it kept its focus and its
  // caret through the turn.
  await sketch.page.keyboard.type('then shoot');
  await expect(sketch.text('Description')).toHaveText('Bend the knees, then shoot');
});

test('the drawing editor opens with a title that was typed just before', async ({ openApp }) => {
  const sketch = await SketchPage.open(openApp, 600_001, { width: 1280 });
  await sketch.editTexts();
  await sketch.titleField().fill('Corner for two');
  // Pressed right after the typing, with no wait for a save, so the editor has to get the title as
  // it stands in the field.
  await sketch.button('Edit Sketch').click();
  await expect(new ChalkboardPage(sketch.page).title).toHaveText('Corner for two');
});

test("changes made in the animation editor play on the item's page", async ({
  control,
  openApp,
}) => {
  const sketch = await SketchPage.open(openApp, 600_006, { width: 1280 });
  // The app asks a question before it opens the editor, and "Live" is the answer that leads there.
  // Both the load that fails and the one that works go this way.
  const openEditor = async () => {
    await sketch.button('Edit Animation').click();
    await sketch.alert().getByRole('button', { name: 'Live' }).click();
  };
  const dialog = sketch.page.locator('app-animator-iframe');
  // An editor that doesn't load can be closed.
  await sketch.page.route(/\/animator\/\?/, (route) => route.abort(), { times: 1 });
  // The route above aborts one load only, so the second call of `openEditor` gets the real editor.
  await openEditor();
  await dialog.getByRole('button', { name: 'Close' }).click();
  await sketch.alert().getByRole('button', { name: 'Close' }).click();
  await expect(dialog).toHaveCount(0);

  await openEditor();
  // Locators of the outer page don't look into an iframe. The editor's own fields and buttons are
  // found through `editor`, the outer Close button through `dialog`.
  const editor = dialog.frameLocator('iframe');
  await editor.getByLabel('Title').fill('Two moving things');
  await expect(dialog.getByRole('button', { name: 'Close' })).toHaveCount(0);
  await control('next', { action: 'drills/Animator/Save.do', isDone: true, times: 1 });
  await editor.getByRole('button', { name: 'Save', exact: true }).click();
  await expect(editor.getByRole('status')).toHaveText('Saved');
  await editor.getByRole('button', { name: 'Close' }).click();
  await expect(sketch.title()).toHaveText('Two moving things');
  const ball = sketch.shown().locator('app-frame-animation #i2');
  // Read before Play is pressed; any other value later proves that the ball moves, whatever its
  // path.
  const before = await ball.getAttribute('x');
  await sketch.button('Play').click();
  await expect.poll(() => ball.getAttribute('x')).not.toBe(before);
});

test('a copy of a drawing that is open in a dialog is shown in its folder', async ({ openApp }) => {
  const page = await openApp('/app/home', { width: 1280 });
  await page.getByRole('button', { name: 'Open the menu' }).click();
  await page.getByRole('button', { name: /^Notifications/ }).click();
  await page.getByText('Corner with two runners').click();
  const dialog = page.locator('ion-modal');
  await dialog.locator('app-interaction-button button').click();
  await page.getByRole('button', { name: 'Copy', exact: true }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  const sketch = new SketchPage(page);
  await expect(sketch.title()).toHaveText('Corner with two runners');
  await expect(sketch.title()).toBeFocused();
  await expect(dialog).toHaveCount(0);
  // With a name alone, this asks that the attribute exists, whatever its value.
  await expect(new FoldersPage(page).card('Corner with two runners')).toHaveAttribute(
    'aria-current',
  );
});

test("an upright video isn't reloaded when the user unfolds it on a phone and folds it again", async ({
  openApp,
}) => {
  const sketch = await SketchPage.open(openApp, 600_009);
  await sketch.button('Play').click();
  const video = await sketch.shown().locator('video').elementHandle();
  for (const fold of ['Show all of it', 'Show less of it']) {
    await sketch.button(fold).click();
    // The button's label changes with the state, so once the pressed one is gone, the layout has
    // switched and the video can be checked.
    await sketch.button(fold).waitFor({ state: 'detached' });
    expect(await video?.evaluate(({ isConnected }) => isConnected)).toBe(true);
  }
});

test('a colleague’s item says who made it, and when', async ({ openApp }) => {
  const sketch = new SketchPage(await openApp('/app/folders/990101/600019'));
  // The `s` flag lets `.*` run over line breaks between the name and the date, and `\d+` accepts
  // any number of days, as that grows.
  await expect(sketch.shown()).toContainText(/Maya Thornbury.*created \d+ days ago/s);
});

test('a colleague comments on a drawing, and its author reads that and answers', async ({
  openApp,
}) => {
  const text = 'My under-12s loved this';
  const address = '/app/folders/990101/600019';
  // Without a `user`, `openApp` signs in the default one, who comments here. The second call below
  // opens the same address for the item's author.
  const reader = new DrillPage(await openApp(address));
  await reader.use('Comment');
  await reader.page.getByPlaceholder('Write a comment...').pressSequentially(text);
  await reader.button('Send the comment').click();
  await reader.button('4 stars').click();
  await expect(reader.comment(text)).toContainText('Robin Ashdown');

  // Her clipboard opens by itself; in this window, it is beside the page.
  const options = { user: 'colleague@kestrova.test', width: 1600 };
  const author = new DrillPage(await openApp(address, options));
  await author.reply(text, 'Ours, too');
  await expect(author.comment(text).getByText('Ours, too')).toBeVisible();
  await expect(author.page.getByPlaceholder('Write a comment...')).toHaveCount(0);
});

test('a pupil edits the texts of an upload, but can’t publish it', async ({ openApp, server }) => {
  // These ids give the new item its author, profile and folder. The folder's id is used again in
  // the address, so both stay in step.
  const own = { authorId: 4105, userProfileId: 7003, sessionFolderId: 104_105 };
  const { customPracticeId: id } = addSketch(server.store, {
    ...own,
    customType: 'CHLK',
    title: 'Our team',
  });
  const user = 'class@kestrova.test';
  const page = await openApp(`/app/folders/${own.sessionFolderId}/${id}`, { user });
  await page.getByLabel('Select').selectOption('Li Wen');
  await page.getByRole('textbox', { name: 'phrase' }).fill('blue boots');
  await page.getByRole('button', { name: 'LOG IN' }).click();
  const sketch = new SketchPage(page);
  await sketch.editTexts();
  // The title field shows that the editing view is open. Without this check, the switch below
  // could be missing only because the view hadn't loaded.
  await expect(sketch.titleField()).toHaveValue('Our team');
  await expect(page.getByLabel('Available to public')).toHaveCount(0);
});

test("a drawing's texts can be read and edited on a small phone in landscape", async ({
  openApp,
}) => {
  const sketch = await SketchPage.open(openApp, 600_001, { width: 667, height: 375 });
  await expect(sketch.title()).toBeInViewport({ ratio: 1 });
  // A trial makes all the checks of a click, such as that nothing covers the button, but doesn't
  // press it. The drawing editor therefore stays closed.
  await sketch.button('Edit Sketch').click({ trial: true });
  await sketch.editTexts();
  await sketch.titleField().click();
  // The click may have put the caret anywhere in the title; End moves it behind the last word.
  await sketch.page.keyboard.press('End');
  await sketch.page.keyboard.type(', left');
  await expect(sketch.titleField()).toHaveValue('Corner with two runners, left');
});

test('an upright drawing can be shown at its full height', async ({ openApp }) => {
  const sketch = await SketchPage.open(openApp, 600_005);
  await sketch.button('Show all of it').click();
  // While the picture is folded, another one lies behind it.
  const picture = sketch.shown().locator('app-sketch-stage app-sketch-thumb:not(.backdrop)');
  await expect.poll(async () => (await picture.boundingBox())?.height).toBeGreaterThan(600);
});

test('signing out ends an upload, and the next user sees nothing of it', async ({
  openApp,
  control,
}) => {
  const page = await openApp('/app/folders/9', { width: 1280 });
  // All three work on the same page, so the second user signs in where the first one left, and any
  // leftovers would show.
  const [folders, frame, entry] = [new FoldersPage(page), new FramePage(page), new EntryPage(page)];
  await folders.button('Add to this folder').click();
  await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
  await page.getByLabel('Files', { exact: true }).setInputFiles(sample('netball-shot.jpg'));
  // Holds the storage's answer back for a minute, so that the upload is still running when the
  // user signs out.
  await control('next', { action: 'storage/kestrova-uploads/', delayMs: 60_000 });
  // The second tap doesn't send the file again.
  await folders.inDialog('Upload').dblclick();
  await frame.openSideMenu();
  await frame.logOut();
  const question = page.getByRole('alertdialog');
  await expect(question).toContainText('still being uploaded');
  await question.getByRole('button', { name: 'Log Out' }).click();
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('jonas@kestrova.test', 'practice');
  await frame.choose('Folders');
  await expect(folders.card('Harbour exchange')).toBeVisible();
  await folders.button('Add to this folder').click();
  await folders.shown.getByRole('button', { name: /ADD\s*FILE/ }).click();
  // A chosen file is otherwise kept when the dialog closes, so the request for a new one shows
  // that the first user's picture is gone.
  await expect(page.locator('app-file-selector')).toContainText('Choose a file to upload');
});
