/*
 * Checks how long a login lasts, and whom the app takes for its user when a session is lost, a
 * password changes or several tabs are open. Tests of a lost session sign in, end the session on
 * the server through control, make the app send requests by a click or by moving the clock on, and
 * then look at the page or at the server's log. The log is read through askedSince, which needs
 * the log's length from before the step under test. Routes that delay or change replies have to be
 * set up before the requests that they are meant for.
 */
import { chromium, type Page, type Route } from '@playwright/test';
import { findAccount } from '../local-server/samples/accounts.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FoldersPage } from './pages/folders.page.ts';
import { FramePage } from './pages/frame.page.ts';
import { untilQuiet } from './support/quiet.ts';
import { expect, type OpenApp, reported, type Requests, test } from './support/test.ts';

const user = 'coach@kestrova.test';
/**
 * Drops the origin, query and hash, so that checks compare the path alone.
 */
const path = (address: string) => new URL(address).pathname;

/** Signs in through the form, so that the page knows the password. */
async function signIn(openApp: OpenApp): Promise<Page> {
  // The clock option is needed by callers that later move the time on with page.clock.
  const page = await openApp('/logged-out/login', { user: null, width: 1280, clock: true });
  await new EntryPage(page).logIn(user, 'practice');
  // The callers drop the session next, so the sign-in has to be complete when the page is
  // returned.
  await expect(new FramePage(page).searchBox()).toBeVisible();
  return page;
}

/** Returns the paths requested since the session was lost, and whether the server knew the user. */
async function askedSince(requests: Requests, start: number): Promise<string[]> {
  // The log only grows during a test, so its earlier length marks where the new entries begin.
  const since = (await requests()).slice(start);
  // Cuts off queries and path parameters: a refused request for /drills/JustViewed.do?n=1 becomes
  // "/drills/JustViewed.do false".
  return since.map(({ address, signedIn }) => `${address.split(/[;?]/)[0]} ${signedIn}`);
}

/** Removes the password from the reply, because not every server sends it. */
async function withoutPassword(route: Route): Promise<void> {
  const reply = await route.fetch();
  // The field itself stays, with an empty value: "password":"practice" becomes "password":"".
  // Status and headers are those of the real reply.
  const body = (await reply.text()).replace(/"password":"[^"]*"/, '"password":""');
  await route.fulfill({ response: reply, body });
}

test('a remembered login stays after the browser was closed, any other one ends', async ({
  launchOptions,
  server,
}, testInfo) => {
  // One folder for all starts of the browser, so that each start finds what the one before it has
  // left on the disk.
  const profile = testInfo.outputPath('profile');
  // The parameter path is a plain string here and hides the function of that name above. Closing
  // the browser at the end of each call is part of the test, because it ends whatever was kept
  // only in memory.
  const browse = async (path: string, work: (page: Page) => Promise<void>) => {
    const browser = await chromium.launchPersistentContext(profile, launchOptions);
    // As in Safari and Firefox, which don't give the app a saved password.
    await browser.addInitScript(() => Reflect.deleteProperty(window, 'PasswordCredential'));
    const page = await browser.newPage();
    await page.goto(server.origin + path);
    await work(page);
    await browser.close();
  };
  const welcome = (page: Page) => page.getByRole('link', { name: 'Log in' });
  // The login that isn't remembered has to come first. In the other order, its round would begin
  // with a profile that is still signed in from the remembered one.
  for (const isRemembered of [false, true]) {
    await browse('/oldWelcome', async (page) => {
      await page.getByRole('textbox', { name: 'Email' }).fill(user);
      await page.getByRole('textbox', { name: 'Password' }).fill('practice');
      await page.getByLabel('Remember Me').setChecked(isRemembered);
      await page.getByRole('button', { name: 'Login' }).click();
      await expect(new FramePage(page).searchBox()).toBeVisible();
      // Either kind of login survives a reload. Only the closing of the browser tells them apart.
      await page.reload();
      await expect(new FramePage(page).searchBox()).toBeVisible();
    });
    await browse('/app/home', async (page) => {
      const shown = isRemembered ? new FramePage(page).searchBox() : welcome(page);
      await expect(shown).toBeVisible();
    });
  }
});

test.describe('a session that the server has lost', () => {
  test('is renewed by a single login without any message, and the request is sent again', async ({
    openApp,
    control,
    requests,
  }) => {
    const page = await openApp('/app/home', { user, clock: true });
    await expect(page.getByRole('heading').first()).toBeVisible();
    await expect.poll(() => reported(page)).toContain('session_has_started');
    // Wait for running requests, because the app would cancel them when the test moves the clock on.
    await page.waitForLoadState('networkidle');
    // Taken when the network is idle, so that requests from the start of the app don't count as
    // sent after the loss.
    const start = (await requests()).length;
    await control('session', { user, do: 'drop' });
    // Jumps ten minutes and one second ahead. Timers that have become due fire, and the keep-alive
    // request awaited below is sent.
    await page.clock.fastForward('10:01');
    // The two slashes belong to the address as it is logged, and the comparison below is exact.
    const keepAlive = '//ltad/GoTo/KeepAlive.do';
    await expect.poll(() => askedSince(requests, start)).toContain(`${keepAlive} true`);
    const asked = await askedSince(requests, start);
    // Picks the app's requests that the server refused, such as "//ltad/GoTo/KeepAlive.do false".
    // A path whose name begins with Logout after the first folder is left out, since a sign-out
    // need not be repeated.
    const refused = asked.filter((line) => /^\/+(drills|ltad)\/(?!Logout).* false$/.test(line));
    // If nothing had been refused, the check for repeated requests would pass with an empty list.
    // The joined log is printed if this fails.
    expect(refused, asked.join()).not.toEqual([]);
    const again = refused.map((line) => line.replace('false', 'true'));
    // Each refused line must turn up again with true at its end. This is polled because the
    // repeats may still be on their way.
    await expect.poll(() => askedSince(requests, start)).toEqual(expect.arrayContaining(again));
    // A needless second login could still follow, so the logins are counted only when no more
    // requests come.
    await untilQuiet(requests);
    const all = await askedSince(requests, start);
    expect(all.filter((line) => line.includes('Login.do'))).toHaveLength(1);
    expect(path(page.url())).toBe('/app/home');
    await expect(page.locator('ion-toast, ion-alert')).toHaveCount(0);
  });

  test('is renewed without leaving the page, also after a sign-in through the form', async ({
    openApp,
    control,
    requests,
  }) => {
    const page = await signIn(openApp);
    await new FramePage(page).choose('Drills');
    await page.getByRole('link', { name: 'Dribbling', exact: true }).click();
    await expect(page).toHaveURL(/dribbling$/);
    await expect.poll(() => reported(page)).toContain('session_has_started');
    // Both requests are looked for behind this mark, so that the same addresses asked for by the
    // sign-in can't satisfy the check.
    const start = (await requests()).length;
    await control('session', { user, do: 'drop' });
    await page.clock.fastForward('10:01');
    // Both requests were refused at first.
    const again = ['//ltad/GoTo/KeepAlive.do', '/drills/Interactions/UnviewedNotifications.do'];
    await expect
      .poll(() => askedSince(requests, start))
      .toEqual(expect.arrayContaining(again.map((address) => `${address} true`)));
    await expect(page).toHaveURL(/dribbling$/);
  });

  test('is renewed if the server sends its login page in place of a record', async ({
    openApp,
    control,
  }) => {
    const page = await signIn(openApp);
    // Turns a refusal into an HTML page. As fulfill answers with status 200 unless told otherwise,
    // the app can't notice the loss by the status and has to look at the content.
    await page.route(/\.do/, async (route) => {
      const response = await route.fetch();
      const isLost = response.status() === 666;
      const login = { contentType: 'text/html', body: '<html>pleaseLogin.jsp</html>' };
      await route.fulfill(isLost ? login : { response });
    });
    await control('session', { user, do: 'drop' });
    await new FramePage(page).choose('Folders');
    // The card comes from the record that was refused at first, so it appears only if the app
    // asked again after the renewal.
    await expect(new FoldersPage(page).card('Monday: U12')).toBeVisible();
  });

  test('is renewed for all tabs at once, even on a slow network', async ({
    openApp,
    control,
    requests,
  }) => {
    const page = await signIn(openApp);
    // Only the tab in which the user signed in knows the password.
    const other = await page.context().newPage();
    // Set before the tab loads the app, because a password that it had received once could be used
    // later.
    await other.route(/properties\.jsp/, withoutPassword);
    await other.goto(page.url());
    await expect(new FramePage(other).searchBox()).toBeVisible();
    let answer = () => {};
    // The function passed to a new promise runs at once, so answer already resolves the promise
    // when the next line is reached. The empty function before it only gives the variable a value
    // to start with.
    const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
    // The login of the first tab hangs here until the test calls answer, which stands for the slow
    // network.
    await page.route(/Login\.do/, async (route) => {
      await mayAnswer;
      await route.continue();
    });
    // Listening has to begin before the clicks, or the request could be missed. The promise is
    // awaited in the route of the other tab, not here.
    const asksForLogin = page.waitForRequest(/Login\.do/);
    // If this tab noticed the loss first, it would have to ask for the password.
    await other.route(/\.do/, async (route) => {
      await asksForLogin;
      await route.continue();
    });
    await control('session', { user, do: 'drop' });
    for (const tab of [page, other]) {
      // A dispatched event needs neither a visible button nor a tab in front, so both tabs can be
      // triggered in quick succession.
      await tab.getByRole('button', { name: 'Drills', exact: true }).dispatchEvent('click');
    }
    // Counts the lock requests of this origin that have not been granted. More than none means
    // that a tab is waiting for its turn while the login hangs.
    const waits = () =>
      other.evaluate(async () => (await navigator.locks.query()).pending?.length ?? 0);
    await expect.poll(waits).toBeGreaterThan(0);
    // Lets twenty seconds pass for the app while the login is still unanswered.
    await page.clock.fastForward('00:20');
    // The login that is held back hasn't reached the server yet, so it is logged after this mark.
    // The count of one below is that login, and a second one by the other tab would make it two.
    const start = (await requests()).length;
    // Set up before the login is let through, because the reply may come soon after that.
    const isServed = other.waitForResponse(
      (reply) => reply.url().includes('JustViewed.do') && reply.ok(),
    );
    answer();
    await isServed;
    const asked = await askedSince(requests, start);
    expect(asked.filter((line) => line.includes('Login.do'))).toHaveLength(1);
    await expect(other.getByRole('alertdialog')).toHaveCount(0);
    // Requests may still be in a handler when the test ends, and their errors should not fail it.
    await other.unrouteAll({ behavior: 'ignoreErrors' });
  });

  test('leads to the login page if the password has changed meanwhile', async ({
    openApp,
    control,
    server,
    expectedErrors,
  }) => {
    const page = await openApp('/app/home', { user, clock: true });
    await expect(page.getByRole('heading').first()).toBeVisible();
    await expect.poll(() => reported(page)).toContain('session_has_started');
    await control('session', { user, do: 'drop' });
    // Changes the password in the server's own store while the page still knows the old one, so
    // the renewal that the app tries by itself is refused.
    const account = findAccount(server.store, user);
    if (account) account.password = 'changed';
    await page.clock.fastForward('10:01');
    await expect(page.getByText('Your details expired')).toBeVisible();
    await expect.poll(() => path(page.url())).toBe('/logged-out/login');
    await expect(page.getByRole('button', { name: 'Log in' })).toBeVisible();
    // Requests sent with the lost session failed.
    expectedErrors();
  });

  test("asks for the password if the page doesn't know it, and loses no request", async ({
    openApp,
    control,
    requests,
  }) => {
    // The first reply can't be changed, because openApp returns a page that has already been
    // opened. The app is therefore loaded once more after the route is in place.
    const page = await openApp('/welcome', { user, width: 1280 });
    await page.route(/properties\.jsp/, withoutPassword);
    await page.goto(new URL('/app/home', page.url()).href);
    const drills = page.getByRole('button', { name: 'Drills', exact: true });
    await expect(drills).toBeVisible();
    const start = (await requests()).length;
    await control('session', { user, do: 'drop' });
    // The password dialog may cover the button already, because the page's own requests open it,
    // too.
    await drills.dispatchEvent('click');
    const alert = page.getByRole('alertdialog');
    await expect(alert.getByText(`Please enter password for ${user}`)).toBeVisible();
    // One letter differs from the right password, so this attempt has to fail.
    await alert.getByRole('textbox').fill('practise');
    await alert.getByRole('button', { name: 'Login' }).click();
    // The first question is still fading away.
    const again = alert.filter({ hasText: 'Login failed, are your details correct?' });
    await again.getByRole('textbox').fill('practice');
    await again.getByRole('button', { name: 'Login' }).click();
    // The request made by the click was kept during both questions and served after the second.
    // The path below shows that the navigation was kept, too.
    await expect.poll(() => askedSince(requests, start)).toContain('/drills/JustViewed.do true');
    expect(path(page.url())).toBe('/app/drills/Hockey');
  });

  test('leads to the login after a reload, and the form keeps the address after a wrong password', async ({
    openApp,
    control,
    expectedErrors,
  }) => {
    const entry = new EntryPage(await openApp('/logged-out/login', { user: null }));
    await entry.logIn(user, 'practice');
    await expect.poll(() => entry.path()).toBe('/app/home');
    // While the app is open, each of its requests would bring the session back.
    const address = entry.page.url();
    await entry.page.goto('about:blank');
    await control('session', { user, do: 'drop' });
    await entry.page.goto(address);
    await entry.page.getByRole('link', { name: 'Log in' }).click();
    await entry.logIn(user, 'no idea');
    expect(await entry.alert()).toContain('Login failed, are your details correct?');
    await entry.page.getByRole('alertdialog').getByRole('button', { name: 'OK' }).click();
    // The next logIn would fill in the address anyway, so it has to be checked before that.
    await expect(entry.field('EMAIL')).toHaveValue(user);
    await entry.logIn(user, 'practice');
    await expect.poll(() => entry.path()).toBe('/app/home');
    expectedErrors();
  });
});

for (const way of ['Google', 'a password'] as const) {
  test(`a user who signs in on the older site is not replaced by the one whom the device remembers by ${way}`, async ({
    openApp,
    control,
    server,
    expectedErrors,
  }) => {
    const start = way === 'Google' ? '/register-options' : '/logged-out/login';
    const entry = new EntryPage(await openApp(start, { user: null, width: 1280 }));
    const { page } = entry;
    if (way === 'Google') await entry.signInBy(way, 'Robin Ashdown');
    else await entry.logIn(user, 'practice');
    const frame = new FramePage(page);
    await expect(frame.searchBox()).toBeVisible();
    const address = page.url();
    // The app must not be running while its session is exchanged, or it could react to that before
    // the reload.
    await page.goto('about:blank');
    const next = 'colleague@kestrova.test';
    // Opens a session for the second user on the server alone. Its id then goes into the browser's
    // cookie, as if that user had signed in on the older site.
    const { kvJSession } = (await control('session', { user: next, do: 'open' })) as {
      kvJSession: string;
    };
    await page
      .context()
      .addCookies([{ name: 'JSESSIONID', value: kvJSession, url: server.origin }]);
    // Keeps the second user's password from the app. After the session is dropped, the app then
    // has to ask, and the question must name this user and not the remembered one.
    await page.route(/properties\.jsp/, withoutPassword);
    await page.goto(address);
    await frame.openSideMenu();
    await expect(frame.sideMenu().getByText('Maya')).toBeVisible();
    await page.keyboard.press('Escape');
    await control('session', { user: next, do: 'drop' });
    // The question may cover the button already, because the page's own requests open it, too.
    const drills = { name: 'Drills', exact: true, includeHidden: true };
    await page.getByRole('button', drills).dispatchEvent('click');
    await expect(page.getByText(`Please enter password for ${next}`)).toBeVisible();
    expectedErrors();
  });
}

test('other tabs reload when another user signs in or the user signs out, but not when the same user signs in again', async ({
  openApp,
}) => {
  const first = new EntryPage(await openApp('/logged-out/login', { user: null, width: 1280 }));
  // Tabs of the same context share cookies and storage, as the windows of one browser do. Each
  // form is awaited, so that a tab is ready before anyone signs in.
  const openForm = async () => {
    const tab = new EntryPage(await first.page.context().newPage());
    await tab.page.goto(first.page.url());
    await expect(tab.field('EMAIL')).toBeVisible();
    return tab;
  };
  const [second, third] = [await openForm(), await openForm()];
  const logIn = async (tab: EntryPage, name: string) => {
    await tab.page.bringToFront();
    await tab.logIn(name, 'practice');
    await expect(new FramePage(tab.page).searchBox()).toBeVisible();
  };
  await logIn(first, user);
  let loads = 0;
  // Attached after the first tab's own sign-in, so that only loads caused by the other tabs are
  // counted.
  first.page.on('load', () => loads++);
  await logIn(second, user);
  await logIn(third, 'third-day@kestrova.test');
  const frame = new FramePage(first.page);
  // The sign-in of the same user adds nothing and that of the other user adds one load. A reload
  // for both would make two.
  await expect.poll(() => loads).toBe(1);
  await first.page.bringToFront();
  await frame.openSideMenu();
  await expect(frame.sideMenu().getByText('Owen Marsh')).toBeVisible();
  await frame.logOut();
  await expect.poll(() => [second.path(), third.path()]).toEqual(['/welcome', '/welcome']);
});

test('nobody stays signed in if another tab sends a request during the sign-out', async ({
  openApp,
  requests,
}) => {
  const page = await openApp('/app/home', { user, width: 1280 });
  const other = await page.context().newPage();
  await other.goto(page.url(), { waitUntil: 'networkidle' });
  let answer = () => {};
  const mayAnswer = new Promise<void>((resolve) => (answer = resolve));
  // The server carries out the sign-out at once, but the page doesn't learn of it until answer is
  // called. The other tab sends its request in this gap.
  await page.route(/LogoutAction/, async (route) => {
    await route.fetch();
    await mayAnswer;
    await route.fulfill({ body: 'Goodbye' });
  });
  const start = (await requests()).length;
  await page.bringToFront();
  const frame = new FramePage(page);
  await frame.openSideMenu();
  await frame.logOut();
  await expect.poll(() => askedSince(requests, start)).toContain('/drills/LogoutAction.do true');
  await other.bringToFront();
  await other.getByRole('button', { name: 'Drills', exact: true }).click();
  const waits = () => other.evaluate(async () => (await navigator.locks.query()).pending?.length);
  const signsIn = async () => (await askedSince(requests, start)).join().includes('Login.do');
  // The other tab may either wait for a lock or have sent a login already. Both are accepted here,
  // because what counts is that both tabs end up signed out.
  await expect.poll(async () => !!(await waits()) || signsIn()).toBe(true);
  answer();
  await expect
    .poll(() => [page, other].map((tab) => path(tab.url())))
    .toEqual(['/welcome', '/welcome']);
});

test('a sign-out without a connection is finished for all tabs at the next start, and ends no later session', async ({
  openApp,
  expectedErrors,
}) => {
  const page = await openApp('/app/home', { user, width: 1280 });
  const frame = new FramePage(page);
  await expect(frame.searchBox()).toBeVisible();
  const other = await page.context().newPage();
  await other.goto(page.url());
  await expect(new FramePage(other).searchBox()).toBeVisible();
  await page.bringToFront();
  // Only the server is out of reach, because parts of the app may still have to load.
  await page.context().route(/\.(do|jsp)\b/, (route) => route.abort());
  await frame.openSideMenu();
  await frame.logOut();
  await expect(page.getByText('You are still signed in')).toBeVisible();
  await page.context().unrouteAll();
  const next = new EntryPage(await page.context().newPage());
  // This new tab is the next start of the app, which has to finish the sign-out that failed in the
  // first one.
  await next.page.goto(page.url());
  await next.page.getByRole('link', { name: 'Log in' }).click();
  // Checked before the next sign-in, because that could move the other tab as well.
  await expect.poll(() => path(other.url())).toBe('/welcome');
  await next.logIn('colleague@kestrova.test', 'practice');
  await expect(new FramePage(next.page).searchBox()).toBeVisible();
  await page.bringToFront();
  // The first tab still offers to repeat its sign-out, though another user has signed in by now.
  // It has to show that user instead of ending the new session.
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(frame.searchBox()).toBeVisible();
  await frame.openSideMenu();
  await expect(frame.sideMenu().getByText('Maya')).toBeVisible();
  expectedErrors();
});

test('a password stays out of the console, mails and analytics if its request fails', async ({
  openApp,
  control,
  requests,
  expectedErrors,
  server,
}) => {
  // If the clock were replaced only later, timers that the page has started couldn't be stopped.
  const page = await openApp('/logged-out/login', { user: null, clock: true });
  // Errors are not reported late each evening, when the server restarts.
  await page.clock.setFixedTime(new Date('2026-05-04T12:00:00Z'));
  const printed: string[] = [];
  page.on('console', (message) => printed.push(message.text()));
  // Two failures are prepared although the button is clicked once, so that a repeated request
  // would fail as well.
  await control('next', { action: 'Login.do', status: 500, times: 2 });
  await page.getByRole('textbox', { name: 'Email' }).fill(user);
  await page.locator('input[type=password]').fill('s3cret-word');
  await page.getByRole('button', { name: 'Log in' }).click();
  const outbox = () => fetch(`${server.origin}/local/outbox`).then((reply) => reply.text());
  // Waits for the mail about the failed request. Without it, the search for the password would
  // pass on an empty outbox.
  await expect.poll(outbox).toContain('Status: 500');
  expect(await outbox()).toContain('Login.do');
  for (const text of [
    await outbox(),
    await reported(page),
    printed.join(),
    JSON.stringify(await requests()),
  ]) {
    // Looks for the beginning of the password only, so that a shortened copy is found as well.
    expect(text).not.toContain('s3cret');
  }
  expectedErrors();
});
