import type { Page } from 'playwright-core';
import { describe, expect, it } from 'vitest';
import { findAccount } from '../local-server/samples/accounts.ts';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { control, expectedErrors, localServer, openApp } from './support/browser.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** By which name the device signs the user in at the next start. */
function rememberedName(page: Page): Promise<string | undefined> {
  return page.evaluate(
    () =>
      new Promise((resolve) => {
        const opening = indexedDB.open('kestrova');
        opening.onsuccess = () => {
          const items = opening.result.transaction('items').objectStore('items');
          const login = items.get('login');
          login.onsuccess = () => resolve(login.result?.userName);
        };
      }),
  );
}

function accountOf(userName: string) {
  const account = findAccount(localServer().store, userName);
  if (!account) throw new Error(`There is no sample account ${userName}.`);
  return account;
}

describe('an account that a network made without a real address', () => {
  it('gets one, and loses nothing of its other details', async () => {
    const { user } = accountOf('coach@kestrova.test');
    Object.assign(user, { userName: 'facebook-1', email: 'facebook-1', facebookUserId: 1 });
    user['telNo'] = '+44 7700 900123';
    const before = structuredClone(user);
    const page = await openApp('/app/home', { user: 'facebook-1' });
    await page.getByText('Update Details').waitFor();
    await button(page, 'Role: Coach').click();
    await page.getByRole('radio', { name: 'Teacher' }).click();
    await button(page, 'Save').click();
    await page.getByText('Your role has been saved!').waitFor();
    expect(user).toEqual({ ...before, referrersRaw: 'involvementType5' });
    expect(user).toMatchObject({ postCode: '02139', telNo: '+44 7700 900123', address1: '' });

    const email = page.getByRole('textbox', { name: 'Email' });
    await email.fill('staff@kestrova.test');
    await button(page, 'SAVE CHANGES').click();
    const alert = page.getByRole('alertdialog');
    await alert.getByText('already in use by another account').waitFor();
    await alert.getByRole('button', { name: 'OK' }).click();
    expect(await email.inputValue()).toBe('');
    await email.fill('Robin@Kestrova.test');
    await button(page, 'SAVE CHANGES').click();
    await page.getByText('Your account has been updated!').waitFor();
    expect(user).toMatchObject({ email: 'robin@kestrova.test', fullName: 'Robin Ashdown' });
    await expect.poll(() => rememberedName(page)).toBe('robin@kestrova.test');
    await page.reload();
    await new FramePage(page).openSideMenu();
    await new FramePage(page).sideMenu().getByText('Robin Ashdown').waitFor();
    expect(await page.getByText('Update Details').count()).toBe(0);
  });
});

describe('pupils of a shared account', () => {
  const open = async () => {
    const drill = '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle';
    const page = await openApp(drill, { user: 'class@kestrova.test', width: 1280 });
    await page.getByText('Profile Login').waitFor();
    return page;
  };
  const phrase = (page: Page) => page.getByRole('textbox', { name: 'phrase' });
  const withClipboard = () =>
    accountOf('class@kestrova.test')
      .profiles.filter(({ clipboardId }) => clipboardId > 0)
      .map(({ userName }) => userName);

  it('log in by their phrase', async () => {
    const page = await open();
    await page.getByLabel('Select').selectOption('Li Wen');
    await button(page, 'GO BACK').click();
    await page.getByLabel('Select').click();
    await phrase(page).fill('red boots');
    await button(page, 'LOG IN').click();
    await page.getByText('Your memorable phrase is incorrect').waitFor();
    await phrase(page).fill('Blue Boots');
    await button(page, 'LOG IN').click();
    await page.getByText('You are now logged in as Li Wen').waitFor();
  });

  it('make a profile, and are then at work in it', async () => {
    const page = await open();
    await button(page, 'CREATE PROFILE').click();
    await page.getByRole('textbox', { name: 'full name' }).fill('li wen');
    await phrase(page).fill('green door');
    await button(page, 'LOG IN').click();
    await page.getByText('This login already exsists, please go back.').waitFor();
    await page.getByRole('textbox', { name: 'full name' }).fill("ana o'neil-rix");
    await control('next', { action: 'drills/UserProfile/Login.do', status: 500 });
    await button(page, 'LOG IN').click();
    await button(page, 'GO BACK').waitFor();
    await expect.poll(() => page.getByLabel('Select').inputValue()).toBe("Ana O'Neil-Rix");
    expect(expectedErrors().join()).not.toContain('green');
    await button(page, 'LOG IN').click();
    await page.getByText("You are now logged in as Ana O'Neil-Rix").waitFor();
    await button(page, 'Add to Clipboard').click();
    await expect.poll(withClipboard).toEqual(["Ana O'Neil-Rix"]);
  });

  it('leave, and find their own clipboard again when they come back', async () => {
    const page = await open();
    const [entry, frame, clipboard] = [
      new EntryPage(page),
      new FramePage(page),
      new ClipboardPage(page),
    ];
    const enterAs = async (name: string) => {
      await page.getByLabel('Select').selectOption(name);
      await phrase(page).fill('blue boots');
      await button(page, 'LOG IN').click();
      await page.getByText('Profile Login').waitFor({ state: 'detached' });
    };
    const comeBackAs = async (name: string) => {
      await frame.openSideMenu();
      await button(page, 'Log Out').click();
      await page.getByRole('link', { name: 'Log in' }).click();
      await entry.logIn('class@kestrova.test', 'practice');
      await enterAs(name);
    };
    await enterAs('Li Wen');
    await button(page, 'Add to Clipboard').click();
    await expect.poll(withClipboard).toEqual(['Li Wen']);

    await comeBackAs('Ada Brook');
    await page.getByText('How to: create a session').waitFor();
    expect(await clipboard.titles()).toEqual([]);
    await comeBackAs('Li Wen');
    await expect.poll(() => clipboard.titles()).toEqual(['Give and Go into the Circle']);
  });
});

it('a phone that changes hands shows its next user nothing of the one before', async () => {
  const page = await openApp('/logged-out/login', { user: null, phone: true });
  const [entry, frame] = [new EntryPage(page), new FramePage(page)];
  await entry.logIn('coach@kestrova.test', 'practice');
  await button(page, 'CONTINUE').click();
  await page.getByRole('button', { name: 'Change sport' }).click();
  await button(page, 'Football').click();
  await page.locator('.ico-Football').first().waitFor();
  await frame.openSideMenu();
  await page.getByRole('button', { name: 'Notifications' }).click();
  await page.getByText('Maya Thornbury has rated').first().waitFor();
  await button(page, 'Back').last().click();
  await button(page, 'Log Out').click();

  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('jonas@kestrova.test', 'practice');
  await page.locator('.ico-Hockey').first().waitFor();
  await frame.openSideMenu();
  await page.getByRole('button', { name: 'Notifications' }).click();
  await page.getByText('You have no notifications').waitFor();
});
