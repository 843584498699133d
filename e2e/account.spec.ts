import type { Page } from '@playwright/test';
import { mails } from '../local-server/core/mail.ts';
import { teamLinks } from '../local-server/home/team.ts';
import type { SignedInPerson } from '../local-server/person.ts';
import { planById, plans } from '../local-server/planner/plan-store.ts';
import { publicIdOf } from '../local-server/planner/publishing.ts';
import { savePlan } from '../local-server/planner/save-plan.ts';
import { findAccount } from '../local-server/samples/accounts.ts';
import type { LocalServer } from '../local-server/server.ts';
import { personIn, sessions } from '../local-server/sessions.ts';
import { ClipboardPage } from './pages/clipboard.page.ts';
import { DrillPage } from './pages/drill.page.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { PlannerPage } from './pages/planner.page.ts';
import { SharingPage } from './pages/sharing.page.ts';
import { expect, sendEmptyReplies, type OpenApp, test } from './support/test.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** Returns the user name that the device has stored for the next sign-in. */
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

function accountOf(server: LocalServer, userName: string) {
  const account = findAccount(server.store, userName);
  if (!account) throw new Error(`There is no sample account ${userName}.`);
  return account;
}

test.describe('an account made by a social network without a real e-mail address', () => {
  test('gets an address, and keeps its other details', async ({ control, server, openApp }) => {
    const { user } = accountOf(server, 'coach@kestrova.test');
    Object.assign(user, { userName: 'facebook-1', email: 'facebook-1', facebookUserId: 1 });
    user['telNo'] = '+44 7700 900123';
    const before = structuredClone(user);
    const page = await openApp('/app/home', { user: 'facebook-1' });
    await expect(page.getByText('Update Details')).toBeVisible();
    await button(page, 'Role: Coach').click();
    await page.getByRole('radio', { name: 'Teacher' }).click();
    await button(page, 'Save').click();
    await expect(page.getByText('Your role has been saved!')).toBeVisible();
    expect(user).toEqual({ ...before, referrersRaw: 'involvementType5' });
    expect(user).toMatchObject({ postCode: '02139', telNo: '+44 7700 900123', address1: '' });

    const email = page.getByRole('textbox', { name: 'Email' });
    await email.fill('staff@kestrova.test');
    await button(page, 'SAVE CHANGES').click();
    const alert = page.getByRole('alertdialog');
    await expect(alert.getByText('already in use by another account')).toBeVisible();
    await alert.getByRole('button', { name: 'OK' }).click();
    await expect(email).toHaveValue('');
    await sendEmptyReplies(control, 'UpdateUNP');
    await email.fill('Robin@Kestrova.test');
    await button(page, 'SAVE CHANGES').click();
    await expect(page.getByText('Your account has been updated!')).toBeVisible();
    expect(user).toMatchObject({ email: 'robin@kestrova.test', fullName: 'Robin Ashdown' });
    await expect.poll(() => rememberedName(page)).toBe('robin@kestrova.test');
    await page.reload();
    await new FramePage(page).openSideMenu();
    await expect(new FramePage(page).sideMenu().getByText('Robin Ashdown')).toBeVisible();
    await expect(page.getByText('Update Details')).toHaveCount(0);
  });
});

test.describe('pupils of a shared account', () => {
  const open = async (openApp: OpenApp) => {
    const drill = '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle';
    const page = await openApp(drill, { user: 'class@kestrova.test', width: 1280 });
    await expect(page.getByText('Profile Login')).toBeVisible();
    return page;
  };
  const phrase = (page: Page) => page.getByRole('textbox', { name: 'phrase' });
  const withClipboard = (server: LocalServer) =>
    accountOf(server, 'class@kestrova.test')
      .profiles.filter(({ clipboardId }) => clipboardId > 0)
      .map(({ userName }) => userName);

  test('log in with their phrase, which the next pupil can’t read', async ({
    control,
    expectedErrors,
    openApp,
    requests,
  }) => {
    expectedErrors();
    const page = await open(openApp);
    await page.getByLabel('Select').selectOption('Li Wen');
    const forNames = ({ address }: { address: string }) => address.includes('GetUsersProfiles');
    expect((await requests()).filter(forNames)).toHaveLength(1);
    await button(page, 'GO BACK').click();
    await page.getByLabel('Select').click();
    await phrase(page).fill('red boots');
    await button(page, 'LOG IN').click();
    await expect(page.getByText('Your memorable phrase is incorrect')).toBeVisible();
    await page.getByLabel('Select').selectOption('Ada Brook');
    await expect(phrase(page)).toHaveValue('');
    await page.getByLabel('Select').selectOption('Li Wen');
    await phrase(page).fill('Blue Boots ');
    await control('next', { action: 'drills/UserProfile/Login.do', status: 503 });
    await button(page, 'LOG IN').click();
    await expect(page.getByText('There was an error logging in')).toBeVisible();
    await button(page, 'LOG IN').click();
    await page.getByText('You are now logged in as Li Wen').waitFor();
  });

  for (const width of [390, 1280]) {
    test(`open a plan of their school from a link once they have logged in, at ${width} px`, async ({
      openApp,
    }) => {
      const plan = '/app/home#sessions/Hockey/x/400019';
      const page = await openApp(plan, { user: 'class@kestrova.test', width });
      await page.getByLabel('Select').selectOption('Li Wen');
      await phrase(page).fill('blue boots');
      await button(page, 'LOG IN').click();
      await expect(page.getByRole('heading', { name: 'When it rains' }).first()).toBeVisible();
    });
  }

  test('read only once that they can’t open the folder of a link', async ({ openApp }) => {
    const page = await openApp('/app/folders/9', { user: 'class@kestrova.test', width: 1280 });
    await page.getByLabel('Select').selectOption('Li Wen');
    await phrase(page).fill('blue boots');
    await button(page, 'LOG IN').click();
    const message = page.locator('ion-toast', { hasText: 'can’t open this folder' });
    await message.first().getByRole('button').click();
    await expect(message).toHaveCount(0);
  });

  test("see their team's activity, but no requests, which only their teacher can answer", async ({
    openApp,
    server,
  }) => {
    teamLinks(server.store).push({ creatorId: 504_101, roleId: 504_105, confirmed: false });
    const page = await openApp('/app/home/myTeam', { user: 'class@kestrova.test' });
    await page.getByLabel('Select').selectOption('Li Wen');
    await phrase(page).fill('blue boots');
    await button(page, 'LOG IN').click();
    await expect(page.getByText("What your class's teammates comment on")).toBeVisible();
    await expect(page.getByRole('tab', { name: 'My Team', exact: true })).toBeVisible();
    await expect(page.getByRole('button', { name: 'Manage', exact: true })).toBeVisible();
  });

  test("see no addresses of their class's teammates, but can send them a plan by name", async ({
    openApp,
    server,
  }) => {
    for (const creatorId of [504_102, 504_101])
      teamLinks(server.store).push({ creatorId, roleId: 504_105, confirmed: true });
    const page = await openApp('/app/home/myTeam', { user: 'class@kestrova.test' });
    const logIn = async () => {
      await page.getByLabel('Select').selectOption('Li Wen');
      await phrase(page).fill('blue boots');
      await button(page, 'LOG IN').click();
    };
    await logIn();
    await button(page, 'Manage').click();
    await expect(button(page, 'How My Team works')).toBeVisible();
    await expect(button(page, 'Copy email list')).toHaveCount(0);
    const person = personIn(server.store, sessions(server.store).at(-1)!) as SignedInPerson;
    savePlan(person, { title: 'Only mine' });
    await page.goto(`${server.origin}/app/folders`);
    await logIn();
    const pupil = new SharingPage(page);
    await pupil.open('Only mine');
    await pupil.press('Plan menu');
    await pupil.press('Share Plan');
    await page.getByText('Send via Email').click();
    const field = page.getByPlaceholder('Enter Name or Email');
    await field.pressSequentially('May');
    await expect(page.locator('.suggestions')).toContainText(/Maya Thornbury/i);
    await field.press('Enter');
    await pupil.press('SHARE');
    await expect(page.getByText('Session Shared')).toBeVisible();
    expect(mails(server.store).map(({ fields }) => fields['receiver'])).toEqual([
      'colleague@kestrova.test',
    ]);
  });

  test("don't see the last pupil's plan when they follow a link to it", async ({
    openApp,
    server,
  }) => {
    const page = await open(openApp);
    // The last pupil has closed the app without logging out.
    const session = sessions(server.store).at(-1)!;
    session.pupilId = 7003;
    const person = personIn(server.store, session) as SignedInPerson;
    const { sessionEntityId } = savePlan(person, { title: 'Only mine' })!;
    const reply = page.waitForResponse(/Planner\/Open\.do/);
    await page.goto(`${server.origin}/drills/EditSession.do?seId=${sessionEntityId}`);
    await page.getByLabel('Select').selectOption('Ada Brook');
    await phrase(page).fill('blue boots');
    await button(page, 'LOG IN').click();
    expect(await (await reply).text()).toBe('planner error');
  });

  test("don't see the last pupil's conversations behind a public link, but their own last drills after they have logged in", async ({
    control,
    openApp,
    server,
  }) => {
    const MONDAY = 100_150;
    const coach = await control('session', { user: 'coach@kestrova.test', do: 'open' });
    const { kvJSession } = coach as { kvJSession: string };
    const message = `seId=${MONDAY}&comment=Who+is+ill%3F&memberId[0]=504105`;
    await fetch(`${server.origin}/drills/ShareItems.do;jsessionid=${kvJSession}?${message}`);
    const page = await openApp('/app/home', { user: 'class@kestrova.test', width: 1280 });
    await expect(page.getByLabel('Select')).toBeVisible();
    await page.waitForLoadState('networkidle');
    // Ada has opened a drill and closed the app without logging out.
    sessions(server.store).at(-1)!.pupilId = 7001;
    const { userLogBeanId } = accountOf(server, 'class@kestrova.test').user;
    const view = `/AddLogEvent.do?u=${userLogBeanId}&practiceId=21003`;
    await page.evaluate((address) => fetch(address), view);

    const plan = planById(server.store, MONDAY)!;
    await page.goto(`${server.origin}/published/${publicIdOf(plan)}`);
    await expect(page.getByText(plan['title']).first()).toBeVisible();
    await page.waitForLoadState('networkidle');
    await expect(page.getByRole('button', { name: /^Comments with/ })).toHaveCount(0);

    await page.goto(`${server.origin}/app/home`);
    const drills = page.locator('app-recent-drills-slider');
    await expect(page.getByLabel('Select')).toBeVisible();
    await expect(drills).toHaveCount(0);
    await page.getByLabel('Select').selectOption('Ada Brook');
    await phrase(page).fill('blue boots');
    await button(page, 'LOG IN').click();
    await expect(drills).toContainText('Third Player Run');
  });

  test('create a profile, and are logged in to it', async ({
    openApp,
    server,
    control,
    expectedErrors,
  }) => {
    const page = await open(openApp);
    await button(page, 'CREATE PROFILE').click();
    const fullName = page.getByRole('textbox', { name: 'full name' });
    await expect(fullName).toBeFocused();
    await fullName.fill('li wen');
    await phrase(page).fill('green door');
    await button(page, 'LOG IN').click();
    await expect(page.getByText('This login already exsists, please go back.')).toBeVisible();
    await fullName.fill("ana o'neil-rix");
    await control('next', { action: 'drills/UserProfile/Login.do', status: 500 });
    await button(page, 'LOG IN').click();
    await expect(button(page, 'GO BACK')).toBeVisible();
    await expect(page.getByLabel('Select')).toHaveValue("Ana O'Neil-Rix");
    expect(expectedErrors().join()).not.toContain('green');
    await button(page, 'LOG IN').click();
    await page.getByText("You are now logged in as Ana O'Neil-Rix").waitFor();
    await new DrillPage(page).use('Add to Clipboard');
    await expect.poll(() => withClipboard(server)).toEqual(["Ana O'Neil-Rix"]);
  });

  test('find their own clipboard again after signing out and in', async ({ openApp, server }) => {
    const page = await open(openApp);
    const [entry, frame, clipboard] = [
      new EntryPage(page),
      new FramePage(page),
      new ClipboardPage(page),
    ];
    const enterAs = async (name: string) => {
      await page.getByLabel('Select').selectOption(name);
      await phrase(page).fill('blue boots');
      await button(page, 'LOG IN').click();
      await expect(page.getByText('Profile Login')).toHaveCount(0);
    };
    const comeBackAs = async (name: string) => {
      await frame.openSideMenu();
      await frame.logOut();
      await page.getByRole('link', { name: 'Log in' }).click();
      await entry.logIn('class@kestrova.test', 'practice');
      await enterAs(name);
    };
    await enterAs('Li Wen');
    await new DrillPage(page).use('Add to Clipboard');
    await expect.poll(() => withClipboard(server)).toEqual(['Li Wen']);
    await expect(clipboard.titles).toHaveText(['Give and Go into the Circle']);

    await comeBackAs('Ada Brook');
    await button(page, 'Clipboard').click();
    await expect(page.getByText('How to: create a session')).toBeVisible();
    await expect(clipboard.titles).toHaveText([]);
    await comeBackAs('Li Wen');
    await expect(clipboard.titles).toHaveText(['Give and Go into the Circle']);

    // The session still belongs to the last pupil, but another one may be using the device now.
    await page.reload();
    await expect(page.getByLabel('Select')).toBeVisible();
    await page.waitForLoadState('networkidle');
    await expect(clipboard.titles).toHaveText([]);
    await enterAs('Li Wen');
    await expect(clipboard.titles).toHaveText(['Give and Go into the Circle']);
  });
});

test('a plan is saved for the pupil who wrote it, even if the session no longer knows them', async ({
  openApp,
  control,
  server,
  expectedErrors,
}) => {
  const user = 'class@kestrova.test';
  const drill = '/app/drills/Hockey/passing-and-receiving/give-and-go-into-the-circle';
  const page = await openApp(drill, { user, width: 1280 });
  const { profiles } = accountOf(server, user);
  const pupil = profiles.find(({ userName }) => userName === 'Li Wen')!;
  await page.getByLabel('Select').selectOption('Li Wen');
  await page.getByRole('textbox', { name: 'phrase' }).fill('blue boots');
  await button(page, 'LOG IN').click();
  await expect(page.getByText('Profile Login')).toHaveCount(0);
  const planner = new PlannerPage(page);
  const owners = () =>
    plans(server.store)
      .filter(({ title }) => String(title).startsWith('Ours'))
      .map(({ title, userProfileId }) => `${title} ${userProfileId}`);

  await planner.begin('Ours', 'Simple');
  await control('session', { user, do: 'drop' });
  await planner.write('Venue', 'Pitch 9');
  await planner.save();
  expect(owners()).toEqual([`Ours ${pupil.userProfileId}`]);

  const otherTab = await page.context().newPage();
  // The first request for the names fails.
  await otherTab.route(/GetUsersProfiles/, (route) => route.abort(), { times: 1 });
  await otherTab.goto(page.url());
  await button(otherTab, 'Try again').click();
  await expect(otherTab.getByLabel('Select')).toBeVisible();
  await planner.write('Venue', 'Pitch 8');
  await planner.save();
  expect(owners()).toEqual([`Ours ${pupil.userProfileId}`]);
  await otherTab.close();

  // The teacher has changed the phrase, so the app has to ask the pupil for it.
  pupil.phrase = 'red boots';
  await control('session', { user, do: 'drop' });
  await planner.write('Venue', 'Pitch 10');
  await planner.button('Save').click();
  const question = page.getByRole('alertdialog').filter({ hasText: 'Li Wen' });
  await question.getByRole('textbox').fill('Red boots');
  await question.getByRole('button', { name: 'Login' }).click();
  await expect(question).toHaveCount(0);
  await planner.button('Save').waitFor({ state: 'detached' });
  expect(owners()).toEqual([`Ours ${pupil.userProfileId}`]);
  expectedErrors();
});

test('after another user signs in on the same phone, nothing of the first user is shown', async ({
  openApp,
}) => {
  const page = await openApp('/logged-out/login', { user: null, phone: true });
  const [entry, frame] = [new EntryPage(page), new FramePage(page)];
  await entry.logIn('coach@kestrova.test', 'practice');
  await button(page, 'CONTINUE').click();
  await page.getByRole('button', { name: 'Change sport' }).click();
  await button(page, 'Football').click();
  await expect(page.locator('.ico-Soccer').first()).toBeVisible();
  await frame.openSideMenu();
  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(page.getByText('Maya Thornbury has rated').first()).toBeVisible();
  await button(page, 'Back').last().click();
  await frame.logOut();

  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('jonas@kestrova.test', 'practice');
  await expect(page.locator('.ico-Hockey').first()).toBeVisible();
  await frame.openSideMenu();
  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(page.getByText('You have no notifications')).toBeVisible();
});
