import { findAccount } from '../local-server/samples/accounts.ts';
import { EntryPage } from './pages/entry.page.ts';
import { SettingsPage } from './pages/settings.page.ts';
import { expect, dropReplies, sendEmptyReplies, reported, test } from './support/test.ts';

const coach = 'coach@kestrova.test';

test('a new name, address, e-mail and password are still there after the phone app restarts', async ({
  openApp,
  control,
  requests,
  server,
}) => {
  const page = await openApp('/logged-out/login', { user: null, phone: true });
  const entry = new EntryPage(page);
  await entry.logIn(coach, 'practice');
  await entry.button('CONTINUE').click();
  await expect(page).toHaveURL(/app\/home/);
  const account = findAccount(server.store, coach)!;
  const settings = new SettingsPage(page);
  // Another device changes the postcode meanwhile.
  account.user['postCode'] = '00501';
  await sendEmptyReplies(control, 'UpdateBasicUserDetails', 'UpdateUNP');
  await settings.open();

  await expect(settings.field('Postcode')).toHaveValue('00501');
  await settings.field('Name').fill(' Ana Maria Lopez');
  await settings.button('SAVE CHANGES').click();
  await expect(settings.toast.getByText('Your account updates have been saved!')).toBeVisible();
  await settings.button(/^Role/).click();
  await page.getByRole('radio', { name: 'Teacher' }).click();
  await settings.button('Save').click();
  await expect(settings.toast.getByText('Your role has been saved!')).toBeVisible();
  await settings.openPage('Address');
  await settings.field('City').fill('Olum & Sons');
  await settings.button('Back').click();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Go back' }).click();
  await settings.button('SAVE ADDRESS').click();
  await expect(settings.toast.getByText('Your address has been saved!')).toBeVisible();
  expect(account.user).toMatchObject({
    firstName: 'Ana',
    lastName: 'Maria Lopez',
    fullName: 'Ana Maria Lopez',
    referrersRaw: 'involvementType5',
    city: 'Olum & Sons',
    postCode: '00501',
  });

  await settings.changeEmail('Ana@kestrova.test', 'practice');
  await expect(settings.toast.getByText('Your email has been updated!')).toBeVisible();
  await settings.button('Back').click();
  await settings.changePassword('practice', 'a&b+c%d');
  await expect(settings.toast.getByText('Your password has been updated!')).toBeVisible();
  expect([account.user.userName, account.password]).toEqual(['ana@kestrova.test', 'a&b+c%d']);

  // The app reads the account again after each change.
  const isRead = async () => {
    const asked = (await requests()).map(({ address }) => address);
    const last = (path: string) => asked.findLastIndex((address) => address.includes(path));
    return last('/properties.jsp') > last('/UpdateUNP.do');
  };
  await expect.poll(isRead).toBe(true);
  // After this, only the login stored on the phone can sign the user in.
  await control('session', { user: 'ana@kestrova.test', do: 'drop' });
  await page.context().clearCookies();
  await page.reload();
  await settings.open();
  await expect(settings.field('Name')).toHaveValue('Ana Maria Lopez');
  await expect(settings.details.getByText('ana@kestrova.test')).toBeVisible();
  const written = JSON.stringify([await requests(), await reported(page)]);
  expect(written).not.toMatch(/a&b\+c%d|a%26b%2Bc%25d|practice"/);
});

test('changes that the server refuses are reported as failed, not as saved', async ({
  openApp,
  control,
  expectedErrors,
  server,
}) => {
  const page = await openApp('/app/home', { width: 1280 });
  const { user } = findAccount(server.store, coach)!;
  const before = structuredClone(user);
  const settings = new SettingsPage(page);
  await settings.open();
  const isTold = async (text: string) => {
    await expect(settings.alert.getByText(text)).toBeVisible();
    await settings.alert.getByRole('button', { name: 'OK' }).click();
  };

  await control('next', { action: 'drills/UpdateBasicUserDetails.do', body: 'error: no' });
  await settings.field('Name').fill('Somebody Else');
  await settings.button('SAVE CHANGES').click();
  await isTold('There was an error updating your account');
  await expect(settings.field('Name')).toHaveValue('Somebody Else');

  await control('next', { action: 'corvane/UserProfile/S3SetProfileImage.do', status: 500 });
  const picture = settings.button('Change your picture');
  await picture.click();
  const choices = page.getByRole('dialog', { name: 'Profile Image' });
  await expect(choices).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(choices).toHaveCount(0);
  await expect(picture).toBeFocused();
  await picture.click();
  await settings.button('Remove Existing').click();
  await isTold('There was an error removing your picture');
  await expect(settings.field('Name')).toHaveValue('Somebody Else');

  await settings.openPage('Manage Communications');
  const mails = page.getByRole('switch', { name: 'Send Kestrova emails?' });
  await control('next', { action: 'drills/ChangeUserUnSubscribe.do', body: 'error: no' });
  await mails.click();
  await isTold('Account Update Failed');
  await expect(mails).toBeChecked();
  await dropReplies(page, '**/ChangeUserUnSubscribe.do*');
  await mails.click();
  await expect.poll(() => user['unsubscribed']).toBe(true);
  await mails.click();
  await expect.poll(() => user['unsubscribed']).toBe(false);
  await expect(mails).toBeChecked();
  await settings.button('Back').click();

  await control('next', { action: 'drills/UpdateUNP.do', body: 'error: no' });
  await settings.changePassword('practice', 'practice2');
  await isTold('Update Password Failed');
  await expect(settings.field('new password')).toHaveValue('');
  expect(user).toEqual(before);
  expectedErrors();
});

test('the account settings ask before they close with unsaved changes', async ({ openApp }) => {
  const settings = new SettingsPage(await openApp('/app/home', { width: 1280 }));
  await settings.open();
  await settings.field('Name').fill('Robin A.');
  const leave = async (way: () => Promise<void>, answer: string) => {
    await way();
    await expect(settings.alert).toContainText('not saved yet');
    await settings.alert.getByRole('button', { name: answer }).click();
    // While the question fades out, it would still get the next press of Escape.
    await expect(settings.page.locator('ion-alert')).toHaveCount(0);
  };
  const escape = () => settings.page.keyboard.press('Escape');
  const ways = ['Log Out', 'Profile'].map((name) => () => settings.button(name).click());
  for (const way of [escape, ...ways]) {
    await leave(way, 'Go back');
    await expect(settings.field('Name')).toHaveValue('Robin A.');
  }
  await leave(escape, 'Close');
  await expect(settings.details).toHaveCount(0);
});

test('a new password needs the right current one, whatever a late reply says about an earlier try', async ({
  openApp,
  control,
}) => {
  const settings = new SettingsPage(await openApp('/app/home'));
  await settings.open();
  await settings.openPage('Password');
  await settings.field('new password').fill('practice2');
  await settings.field('confirm new password').fill('practice2');
  const current = settings.field('current password');
  await current.fill('practise');
  await expect(settings.page.getByText('Your password is incorrect')).toBeVisible();
  await control('next', { action: 'corvane/User/Confirm.do', delayMs: 1500 });
  const isAsked = settings.page.waitForRequest(/User\/Confirm\.do/);
  // The app may close the connection as soon as it has read the reply.
  const lateReply = Promise.race(
    (['requestfinished', 'requestfailed'] as const).map((event) =>
      settings.page.waitForEvent(event as 'requestfinished', (request) =>
        /User\/Confirm\.do.*=practisee\b/.test(request.url()),
      ),
    ),
  );
  await current.fill('practisee');
  await isAsked;
  await current.fill('practice');
  await expect(settings.button('RESET PASSWORD')).toBeEnabled();
  await lateReply;
  await expect(settings.button('RESET PASSWORD')).toBeEnabled();
  await expect(settings.page.getByText('Your password is incorrect')).toHaveCount(0);
});

test('a deleted account is gone from the page, too, if the reply was lost', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { user: 'jonas@kestrova.test' });
  const settings = new SettingsPage(page);
  await settings.open();
  await dropReplies(page, '**/DeleteAccount.do*');
  await settings.deleteAccount('delete me');
  await expect(page.getByText('Your account has been deleted!')).toBeVisible();
  await expect(page).toHaveURL(/welcome$/);
  expectedErrors();
});

test("an account of the club app can't be deleted here, and a message says whom to ask", async ({
  openApp,
}) => {
  const page = await openApp('/app/home', { user: 'priya@kestrova.test', width: 1280 });
  const settings = new SettingsPage(page);
  await settings.open();
  await settings.deleteAccount('delete it');
  await expect(settings.page.getByText("Sorry I didn't get that")).toBeVisible();
  // Wait until the first question has closed, because the second one looks the same.
  await expect(settings.alert).toHaveCount(0);
  await settings.deleteAccount('Delete Me');
  await expect(settings.alert.getByText('please contact support@kestrova.test')).toBeVisible();
});
