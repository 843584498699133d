/*
 * Follows people from outside the app to its home page: by registering, logging in, replacing a
 * forgotten password or using a social network. Most tests start through `open`, which loads a
 * page without a signed-in user and wraps it in an `EntryPage`; those that need somebody signed in
 * call `openApp` themselves. The local server's store and outbox let a test look behind the
 * screen, for example to read a mailed link or to make it older. Lost or odd replies are arranged
 * before the press that sends the request, and lifted again before a retry that should get
 * through.
 */
import { passwordLinks } from '../local-server/account/registration.ts';
import { findAccount } from '../local-server/samples/accounts.ts';
import type { LocalServer } from '../local-server/server.ts';
import { EntryPage } from './pages/entry.page.ts';
import { FramePage } from './pages/frame.page.ts';
import {
  expect,
  dropReplies,
  sendEmptyReplies,
  type OpenApp,
  reported,
  test,
} from './support/test.ts';

const coach = 'coach@kestrova.test';
/**
 * One day in milliseconds: 24 × 60 × 60 × 1000.
 */
const DAY = 86_400_000;

/**
 * `user: null` opens the app signed out. The width defaults to that of a phone, and tests for a
 * wide window pass their own.
 */
async function open(openApp: OpenApp, path: string, width = 390): Promise<EntryPage> {
  return new EntryPage(await openApp(path, { user: null, width }));
}

/**
 * Takes the link from the last mail in the outbox. Call it only once the page has confirmed the
 * request: with an empty outbox, `at(-1)` gives undefined and this throws. `new URL` also rejects
 * a link that isn't absolute.
 */
async function mailedLink(server: LocalServer): Promise<string> {
  const mails = await (await fetch(`${server.origin}/local/outbox`)).json();
  return new URL(mails.at(-1).fields.link).toString();
}

// `as const` keeps "button" and "link" as literal types, which `getByRole` requires; as plain
// strings they wouldn't compile.
for (const [path, role, name] of [
  ['/welcome/login', 'button', 'Log In'],
  ['/logged-out', 'link', 'Create an account'],
] as const) {
  test(`${path} shows the ${role} "${name}"`, async ({ openApp }) => {
    const { page } = await open(openApp, path);
    await expect(page.getByRole(role, { name, exact: true })).toBeVisible();
  });
}

test.describe('registration', () => {
  test('leads from the welcome page through the terms to the home page', async ({
    openApp,
    server,
  }) => {
    const entry = await open(openApp, '/');
    await entry.page.getByRole('link', { name: 'Create an account' }).click();
    await entry.page.getByRole('link', { name: 'Sign Up With Email' }).click();
    // Percent sign, quotes, ampersand, plus and spaces are all changed by wrong encoding. The
    // comparison with the stored account below shows that they arrive unaltered.
    const password = '100% "match" & fit+';
    await entry.fillRegistration({ name: 'Ana del Río', email: 'Ana+u12@Kestrova.test', password });
    await entry.acceptTerms();
    await expect.poll(() => entry.path()).toBe('/app/home');
    const account = findAccount(server.store, 'ana+u12@kestrova.test');
    // The single name field is split at its first space: "Ana del Río" gives "Ana" and "del Río".
    expect(account).toMatchObject({
      password,
      user: { firstName: 'Ana', lastName: 'del Río', countryId: '1112', countryName: 'Kenya' },
    });
  });

  test('offers a new password if the address is already in use, and keeps the typed details', async ({
    openApp,
  }) => {
    const entry = await open(openApp, '/register');
    await entry.fillRegistration({ name: 'Robin Ashdown', email: coach, password: 'secret1' });
    await entry.page.getByRole('checkbox').check();
    await entry.button('Register').click();
    expect(await entry.alert()).toContain('Email already in use.');
    // The wait for the new window starts together with the press, so that a window opening at once
    // isn't missed.
    const [site] = await Promise.all([
      entry.page.waitForEvent('popup'),
      entry.button('Reset').click(),
    ]);
    await expect(site.getByText('We have mailed you a link')).toBeVisible();
    // The reset runs in its own window, so the form in the first one has to keep what was typed.
    await expect(entry.field('EMAIL ADDRESS')).toHaveValue(coach);
    await expect(entry.field('PASSWORD')).toHaveValue('secret1');
  });

  test('signs the user in if an earlier try, whose reply was lost, has created the account', async ({
    expectedErrors,
    openApp,
  }) => {
    const form = await open(openApp, '/register');
    const { page } = form;
    await form.fillRegistration({
      name: 'Ana Río',
      email: 'ana@kestrova.test',
      password: 'secret1',
    });
    await page.getByRole('checkbox').check();
    // The registration reaches the server, but its reply gets lost. `CheckUser` is cut off as
    // well, so the app has no way to find out whether the account exists and must say so.
    await dropReplies(page, /RegisterNewUser/);
    await page.route(/CheckUser/, (route) => route.abort());
    await form.button('Register').click();
    await expect(
      page.getByText('We could not confirm that your account was created'),
    ).toBeVisible();
    // Only the check works again. Replies to the registration are still dropped, so the second
    // press can't rely on one and has to get in by way of the account that already exists.
    await page.unroute(/CheckUser/);
    await form.button('Register').click();
    await expect.poll(() => form.path()).toBe('/app/home');
    expectedErrors();
  });

  test('says next to each field what is wrong', async ({ openApp }) => {
    const entry = await open(openApp, '/register');
    // "short" has exactly five characters, one too few for a rule that asks for more than five.
    await entry.field('PASSWORD').fill('short');
    await entry.field('EMAIL ADDRESS').fill('ana@');
    await expect(entry.page.getByText('Password must be longer than 5 characters')).toBeVisible();
    await expect(entry.page.getByText('Please enter a valid email address')).toBeVisible();
    await expect(entry.button('Register')).toBeDisabled();
    // A press on the grey button says what is missing, and leads to the first such field.
    await entry.button('Register').click({ force: true });
    // These are the parts that nobody has touched yet, so their messages come from the press and
    // not from typing.
    for (const message of [
      'Name is required',
      'Please select an option',
      'Please select a country',
      'Please agree to the terms',
    ]) {
      await expect(entry.page.getByText(message)).toBeVisible();
    }
    await expect(entry.field('FULL NAME')).toBeFocused();
  });
});

test('a class whose first profile was made but not confirmed can go back and log in to it', async ({
  openApp,
  server,
  expectedErrors,
}) => {
  // Empties the profiles in the server's store before the page opens, so that the class has to
  // make its first one.
  findAccount(server.store, 'class@kestrova.test')!.profiles = [];
  const page = await openApp('/app/home', { user: 'class@kestrova.test' });
  const entry = new EntryPage(page);
  await entry.field('Enter your full name:').fill('Li Wen');
  await entry.field('Enter your memorable phrase:').fill('blue boots');
  // The profile is created, but the reply is lost, and the list that could confirm it can't be
  // fetched either.
  await dropReplies(page, /UserProfile\/Create/);
  await page.route(/GetUsersProfiles/, (route) => route.abort());
  await entry.button('LOG IN').click();
  await expect(page.getByText('We could not confirm that your account was created')).toBeVisible();
  await page.unroute(/UserProfile\/Create/);
  await page.unroute(/GetUsersProfiles/);
  // With both routes lifted, the same name is sent again. It now meets the profile left by the
  // first try, so the user is told to go back instead of getting a second one.
  await entry.button('LOG IN').click();
  await expect(page.getByText('please go back')).toBeVisible();
  await entry.button('GO BACK').click();
  // The name can be chosen only because the first try did create the profile.
  await page.getByLabel('Select').selectOption('Li Wen');
  await entry.field('Enter your memorable phrase:').fill('blue boots');
  await entry.button('LOG IN').click();
  // `waitFor` serves as the check here: it throws if the message doesn't appear.
  await page.getByText('You are now logged in as Li Wen').waitFor();
  expectedErrors();
});

test('a link in a mail begins its question once the user has logged in, but not again after a reload', async ({
  openApp,
}) => {
  // The title travels in the query and has to survive the detour through the login form.
  const entry = await open(openApp, '/app/answers?answerTitle=Pressing%20high');
  const { page } = entry;
  await page.getByRole('link', { name: 'Log in' }).click();
  await entry.logIn('jonas@kestrova.test', 'practice');
  await expect(page.getByLabel('Heading')).toHaveValue('Pressing high');
  // The pattern ends at "answers", so the query must be gone. A reload of that address then has no
  // title to begin a question with.
  await expect(page).toHaveURL(/answers$/);
});

test('registering leads to the home page although somebody else was signed in', async ({
  openApp,
}) => {
  // Calls `openApp` directly, because `open` would start without a user and there would be no
  // earlier session to replace.
  const page = await openApp('/register', { user: 'jonas@kestrova.test' });
  const entry = new EntryPage(page);
  await entry.fillRegistration({
    name: 'Ana Rio',
    email: 'ana@kestrova.test',
    password: 'secret1',
  });
  await entry.acceptTerms();
  await expect.poll(() => entry.path()).toBe('/app/home');
  await expect(page.getByText('Thank you for registering')).toBeVisible();
  await expect(page.getByText('Edit my sports')).toBeVisible();
});

test('a new password leads to the home page although somebody else was signed in', async ({
  openApp,
  server,
}) => {
  const page = await openApp('/logged-out/forgot', { user: 'jonas@kestrova.test', width: 1280 });
  const entry = new EntryPage(page);
  await entry.field('EMAIL ADDRESS').fill(coach);
  await entry.button('Reset Password').click();
  // This heading tells that the request is done; only then is the mail in the outbox.
  await expect(page.getByRole('heading', { name: 'Password Reset' })).toBeVisible();
  await page.goto(await mailedLink(server));
  await entry.field('new password').fill('new & better');
  await entry.field('confirm new password').fill('new & better');
  await entry.button('Confirm New Password').click();
  await entry.button('Go to Kestrova').click();
  const frame = new FramePage(page);
  await frame.openSideMenu();
  // The home page alone wouldn't tell whose session it is. The name in the side menu belongs to
  // the account with the new password, not to the user who was signed in before.
  await expect(frame.sideMenu().getByText('Robin Ashdown')).toBeVisible();
  // The pattern leaves the beginning of the path open, because the mailed link can lead to an
  // address with a prefix such as /kv.
  expect(entry.path()).toMatch(/\/app\/home$/);
});

test.describe('a forgotten password', () => {
  test('is replaced through a mailed link that works only once', async ({
    control,
    openApp,
    server,
    expectedErrors,
  }) => {
    const entry = await open(openApp, '/logged-out/login', 1280);
    await entry.logIn(coach, 'no idea');
    expect(await entry.alert()).toContain('Login failed, are your details correct?');
    await entry.button('OK').click();
    await expect(entry.field('PASSWORD')).toBeFocused();
    await entry.page.getByRole('link', { name: 'Forgot password?' }).click();
    await entry.field('EMAIL ADDRESS').fill('nobody@kestrova.test');
    await entry.button('Reset Password').click();
    expect(await entry.alert()).toContain('Unfortunately no accounts were found');
    await entry.button('Ok').click();
    await entry.field('EMAIL ADDRESS').fill(coach);
    // The mail is still sent, but the reply comes back empty. The page has to take that as success
    // and show its heading.
    await sendEmptyReplies(control, 'SetTemporaryPassword');
    await entry.button('Reset Password').click();
    await expect(entry.page.getByRole('heading', { name: 'Password Reset' })).toBeVisible();

    const link = await mailedLink(server);
    await entry.page.goto(link);
    await expect(entry.page.getByText('Robin Ashdown')).toBeVisible();
    await entry.field('new password').fill('new & better');
    // Differs from the first field in a single letter, which is enough to bring up the message
    // about matching fields.
    await entry.field('confirm new password').fill('new & bitter');
    await expect(entry.page.getByText('fields should match')).toBeVisible();
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').click();
    await entry.button('Go to Kestrova').click();
    await expect.poll(() => entry.path()).toBe('/kv/app/home');
    // The session outlives the browser.
    const session = async () =>
      (await entry.page.context().cookies()).find(({ name }) => name === 'JSESSIONID');
    // Playwright reports -1 for a cookie that ends with the browser, so a value above 0 means one
    // with a real expiry time.
    await expect.poll(async () => (await session())?.expires).toBeGreaterThan(0);

    const later = await open(openApp, '/logged-out/login');
    // The old password must no longer work once the new one is set.
    await later.logIn(coach, 'practice');
    expect(await later.alert()).toContain('Login failed');
    // The same link for the second time: it was used up by the change above.
    await later.page.goto(link);
    await expect(later.page.getByText('Unable to verify url').first()).toBeVisible();
    // Collects what the page has reported and the errors seen so far in one text. It must first
    // contain the address of the reset page, because an empty text would pass the search for
    // secrets without proving anything.
    const told = (await reported(later.page)) + expectedErrors().join();
    expect(told).toContain('/logged-out/reset');
    // `values()` gives the decoded values of the link's query, and none of them may appear in the
    // reports.
    for (const secret of new URL(link).searchParams.values()) expect(told).not.toContain(secret);
  });

  test('is replaced once when the buttons are pressed twice', async ({
    openApp,
    server,
    requests,
  }) => {
    const entry = await open(openApp, '/logged-out/forgot');
    await entry.field('EMAIL ADDRESS').fill(coach);
    // Both presses come without a wait between them, so the second arrives while the first request
    // may still be running.
    await entry.button('Reset Password').dblclick();
    await expect(entry.page.getByRole('heading', { name: 'Password Reset' })).toBeVisible();
    await entry.page.goto(await mailedLink(server));
    await entry.field('new password').fill('new & better');
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').dblclick();
    const done = entry.page.getByRole('heading', {
      name: 'Success! Your password has been reset.',
    });
    await expect(done).toBeVisible();
    // Keeps only the two kinds of request that the buttons send. Two double presses must leave
    // exactly one of each, so the list is [200, 200]; a repeated request would make it longer.
    const sent = (await requests()).filter(({ address }) =>
      /(SetTemporary|\/Reset)Password/.test(address),
    );
    expect(sent.map(({ status }) => status)).toEqual([200, 200]);
  });

  test('is replaced at the second try if the reply to the first was lost', async ({
    expectedErrors,
    openApp,
    server,
  }) => {
    const entry = await open(openApp, '/logged-out/forgot');
    await entry.field('EMAIL ADDRESS').fill(coach);
    await entry.button('Reset Password').click();
    await expect(entry.page.getByRole('heading', { name: 'Password Reset' })).toBeVisible();
    await entry.page.goto(await mailedLink(server));
    await expect(entry.page.getByText('Robin Ashdown')).toBeVisible();
    // Fills both fields again on each call, so the retry works whether or not the form kept its
    // text after the failure.
    const confirm = async () => {
      await entry.field('new password').fill('new & better');
      await entry.field('confirm new password').fill('new & better');
      await entry.button('Confirm New Password').click();
    };
    // Set only now, after the link has been verified, so that just the change itself loses its
    // reply.
    await dropReplies(entry.page, /ResetPassword/);
    await confirm();
    expect(await entry.alert()).toContain('We could not confirm that your password was updated');
    await entry.button('OK').click();
    await entry.page.unroute(/ResetPassword/);
    // Sends the same link and the same password as before. The server has already seen both once,
    // and must still answer with success.
    await confirm();
    await expect(entry.page.getByRole('heading', { name: 'Success!' })).toBeVisible();
    expectedErrors();
  });

  test("can't be replaced with a link that is older than a day", async ({
    openApp,
    expectedErrors,
    server,
  }) => {
    const entry = await open(openApp, '/logged-out/forgot');
    await entry.field('EMAIL ADDRESS').fill(coach);
    await entry.button('Reset Password').click();
    await expect(entry.page.getByRole('heading', { name: 'Password Reset' })).toBeVisible();
    // Moves the creation time of every stored link back by a day, which spares the test the wait.
    // The moments that pass until the link is opened make it older than that limit.
    for (const link of passwordLinks(server.store)) link.made -= DAY;
    await entry.page.goto(await mailedLink(server));
    await expect(entry.page.getByText('Unable to verify url').first()).toBeVisible();
    // The form can still be filled in after the warning, so the refusal is also checked at the
    // moment of the change.
    await entry.field('new password').fill('new & better');
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').click();
    expect(await entry.alert()).toContain('There was an error in updating your password.');
    // The typed password is "new & better", so this word would give it away in an error.
    expect(expectedErrors().join()).not.toContain('better');
  });
});

test.describe('signing in with a social network', () => {
  // `as` appears only in the title and tells which case the person stands for. The steps are the
  // same for all: whatever the account's state, the path ends at the home page.
  for (const { network, person, as } of [
    { network: 'Google', person: 'Robin Ashdown', as: 'a known user' },
    { network: 'Google', person: 'Maya Thornbury', as: 'a user whose address has an account' },
    { network: 'Google', person: 'Nia Calder', as: 'a new user' },
    { network: 'Facebook', person: 'Noor Haddad', as: 'a known user' },
    { network: 'Facebook', person: 'Jonas Weir', as: 'a user whose address has an account' },
  ]) {
    test(`lets ${person} in with ${network}: ${as}`, async ({ openApp }) => {
      const entry = await open(openApp, '/register-options');
      await entry.signInBy(network, person);
      await expect.poll(() => entry.path()).toBe('/app/home');
    });
  }

  test("offers to open Google's window if the browser has blocked it", async ({ openApp }) => {
    const entry = await open(openApp, '/register-options');
    // Returns null once, as a browser does when it blocks a window. The original function is put
    // back before that, so the press on "Open" gets a real one.
    await entry.page.evaluate(() => {
      const { open } = window;
      window.open = () => {
        window.open = open;
        return null;
      };
    });
    await entry.button('Sign In With Google').click();
    // The press is handed over as a function, so that `chooseIn` makes it itself.
    await entry.chooseIn('Robin Ashdown', () => entry.button('Open').click());
    await expect.poll(() => entry.path()).toBe('/app/home');
  });

  test('also works if the replies come inside whole HTML pages', async ({ openApp }) => {
    for (const [network, person] of [
      ['Google', 'Robin Ashdown'],
      ['Google', 'Nia Calder'],
      ['Facebook', 'Jonas Weir'],
    ]) {
      const entry = await open(openApp, '/register-options');
      // The request really goes to the server. Only the body is replaced, with a page's markup in
      // front of the reply; passing `response` along keeps its status and headers.
      await entry.page.route(/(Registration|Register|User)\.do/, async (route) => {
        const response = await route.fetch();
        const body = `<!DOCTYPE html><title>Kestrova</title>${await response.text()}`;
        await route.fulfill({ response, body });
      });
      await entry.signInBy(network, person);
      await expect.poll(() => entry.path()).toBe('/app/home');
      // The home page still sends requests while the next person signs in.
      await entry.page.unrouteAll({ behavior: 'ignoreErrors' });
    }
  });

  for (const { network, person, says } of [
    {
      network: 'Google',
      person: 'Iris Calloway',
      says: 'Linked to another Social account, please register',
    },
    { network: 'Facebook', person: 'Tess Arden', says: 'Please try again' },
  ]) {
    test(`tells ${person} why ${network} can't sign them in`, async ({ openApp }) => {
      const entry = await open(openApp, '/logged-out/login');
      await entry.signInBy(network, person);
      expect(await entry.alert()).toContain(says);
      // Read once, without polling: the message is already on the screen, and the user must still
      // be on the page where the attempt began.
      expect(entry.path()).toBe('/logged-out/login');
    });
  }
});
