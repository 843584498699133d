/*
 * Takes one story through the running app on three signed-in pages: a colleague invites a coach by
 * email, the coach registers and joins the club, and a second colleague reads her question. The
 * steps build on each other, so their order matters: the invitation goes out before the
 * registration with the same address, and the question is posted before the last page is opened.
 */
import { AnswersPage } from './pages/answers.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { leaveIntroduction } from './pages/introduction.page.ts';
import { WritingPage } from './pages/writing.page.ts';
import { expect, test } from './support/test.ts';

const email = 'ottilie@example.test';
/**
 * Typed into the form and used later as the name of the button to click. The two patterns that
 * check the shown text repeat parts of it, so they have to fit if it changes.
 */
const QUESTION = 'How long is a warm-up for under 12s?';

test('an invited coach registers, joins her club and asks a question that a colleague reads', async ({
  openApp,
}) => {
  // Triples the time limit, because three pages are opened and used one after another.
  test.slow();
  const admin = await openApp('/app/home/myTeam', { user: 'colleague@kestrova.test' });
  // The colleague's clipboard opens by itself and covers the page.
  const clipboard = admin.getByRole('navigation', { name: 'Clipboard' });
  await clipboard.getByRole('button', { name: 'Close', exact: true }).click();
  await admin.getByRole('button', { name: 'Add', exact: true }).click();
  await admin.getByLabel('Email').fill(email);
  await admin.getByLabel('Name', { exact: true }).fill('Ottilie Varga');
  await admin.getByLabel('Give this user access to Larkfield Hockey Club').check();
  await admin.getByRole('button', { name: 'INVITE' }).click();
  // Without this wait, the registration could overtake the invitation.
  await expect(admin.getByText('Invite Sent')).toBeVisible();

  // After registering, new users reach the page that they had opened.
  const page = await openApp('/app/home/myTeam', { user: null });
  const entry = new EntryPage(page);
  await page.getByRole('link', { name: 'Create an account' }).click();
  await page.getByRole('link', { name: 'Sign Up With Email' }).click();
  await entry.fillRegistration({ name: 'Ottilie Varga', email, password: 'practice' });
  await entry.acceptTerms();
  await expect.poll(() => entry.path()).toBe('/app/home/myTeam');
  // The full address leads back here after she has joined, and is the base for the address of the
  // answers page.
  const home = page.url();
  const sports = page.locator('app-edit-my-sports');
  await sports.getByRole('button', { name: 'Add Hockey', exact: true }).click();
  await sports.getByRole('button', { name: 'Close' }).click();
  await leaveIntroduction(page, 'Close');
  await page.getByRole('button', { name: /^Manage/ }).click();
  await page.getByRole('button', { name: 'Accept' }).click();
  await expect(page.locator('app-my-team').getByText('Maya Thornbury')).toBeVisible();
  await page.goto(home);
  await page.getByRole('tab', { name: 'Trending' }).click();
  await page.getByRole('button', { name: 'RESOURCES' }).click();
  await expect(page.getByText('How we warm up')).toBeVisible();
  // She can delete a folder that she has made there, and then sees the club's folder again.
  const resources = new FoldersPage(page);
  await resources.addFolder('Set pieces');
  await resources.card('Set pieces').click();
  await resources.setting('Delete');
  await resources.inDialog('Okay').click();
  // The club's folder is awaited first, because a count of zero would also hold while no folders
  // are shown yet.
  await expect(page.getByText('How we warm up')).toBeVisible();
  await expect(resources.card('Set pieces')).toHaveCount(0);

  const writer = new WritingPage(page);
  await page.goto(new URL('/app/answers', home).href);
  await page.getByRole('button', { name: 'ASK A QUESTION' }).click();
  await writer.writeQuestion(QUESTION, 'We have the pitch for an hour, and it is cold.');
  await page.getByRole('button', { name: 'ASK QUESTION' }).click();
  await expect(new AnswersPage(page).row('Newest')).toContainText(/warm-up for under 12s/i);

  const colleague = await openApp('/app/home', { user: 'jonas@kestrova.test' });
  // If several buttons carried the question, a click without first() would fail.
  await colleague.getByRole('button', { name: QUESTION }).first().click();
  await expect(new AnswersPage(colleague).heading).toContainText(/warm-up/i);
});
