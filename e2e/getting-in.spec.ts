import { describe, expect, it } from 'vitest';
import { passwordLinks } from '../local-server/account/registration.ts';
import { findAccount } from '../local-server/samples/accounts.ts';
import { EntryPage } from './pages/entry.page.ts';
import { expectedErrors, localServer, openApp, reported, requests } from './support/browser.ts';

const coach = 'coach@kestrova.test';
const DAY = 86_400_000;

async function open(path: string, width = 390): Promise<EntryPage> {
  return new EntryPage(await openApp(path, { user: null, width }));
}

async function mailedLink(): Promise<string> {
  const mails = await (await fetch(`${localServer().origin}/local/outbox`)).json();
  return new URL(mails.at(-1).fields.link).toString();
}

it.each([
  ['/welcome/login', 'button', 'Log In'],
  ['/logged-out', 'link', 'Create an account'],
] as const)('shows at %s the %s "%s"', async (path, role, name) => {
  const { page } = await open(path);
  await page.getByRole(role, { name, exact: true }).waitFor();
});

describe('registration', () => {
  it('leads from the welcome page over the terms to the home page', async () => {
    const entry = await open('/');
    await entry.page.getByRole('link', { name: 'Create an account' }).click();
    await entry.page.getByRole('link', { name: 'Sign Up With Email' }).click();
    const password = '100% "match" & fit+';
    await entry.fillRegistration({ name: 'Ana del Río', email: 'Ana+u12@Kestrova.test', password });
    await entry.acceptTerms();
    await expect.poll(() => entry.path()).toBe('/app/home');
    const account = findAccount(localServer().store, 'ana+u12@kestrova.test');
    expect(account).toMatchObject({
      password,
      user: { firstName: 'Ana', lastName: 'del Río', countryId: '1112', countryName: 'Kenya' },
    });
  });

  it('offers the owner of a used address a new password, and keeps what was typed', async () => {
    const entry = await open('/register');
    await entry.fillRegistration({ name: 'Robin Ashdown', email: coach, password: 'secret1' });
    await entry.page.getByRole('checkbox').check();
    await entry.button('Register').click();
    expect(await entry.alert()).toContain('Email already in use.');
    const [site] = await Promise.all([
      entry.page.waitForEvent('popup'),
      entry.button('Reset').click(),
    ]);
    await site.getByText('We have mailed you a link').waitFor();
    expect(await entry.field('EMAIL ADDRESS').inputValue()).toBe(coach);
    expect(await entry.field('PASSWORD').inputValue()).toBe('secret1');
  });

  it('says beside each field what it lacks', async () => {
    const entry = await open('/register');
    await entry.field('PASSWORD').fill('short');
    await entry.field('EMAIL ADDRESS').fill('ana@');
    await entry.page.getByText('Password must be longer than 5 characters').waitFor();
    await entry.page.getByText('Please enter a valid email address').waitFor();
    expect(await entry.button('Register').isDisabled()).toBe(true);
  });
});

describe('a forgotten password', () => {
  it('is replaced by the mailed link, which serves once', async () => {
    const entry = await open('/logged-out/login', 1280);
    await entry.logIn(coach, 'no idea');
    expect(await entry.alert()).toContain('Login failed, are your details correct?');
    await entry.button('OK').click();
    await entry.page.getByRole('link', { name: 'Forgot password?' }).click();
    await entry.field('EMAIL ADDRESS').fill('nobody@kestrova.test');
    await entry.button('Reset Password').click();
    expect(await entry.alert()).toContain('Unfortunately no accounts were found');
    await entry.button('Ok').click();
    await entry.field('EMAIL ADDRESS').fill(coach);
    await entry.button('Reset Password').click();
    await entry.page.getByRole('heading', { name: 'Password Reset' }).waitFor();

    const link = await mailedLink();
    await entry.page.goto(link);
    await entry.page.getByText('Robin Ashdown').waitFor();
    await entry.field('new password').fill('new & better');
    await entry.field('confirm new password').fill('new & bitter');
    await entry.page.getByText('fields should match').waitFor();
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').click();
    await entry.button('Go to Kestrova').click();
    await expect.poll(() => entry.path()).toBe('/kv/app/home');

    const later = await open('/logged-out/login');
    await later.logIn(coach, 'practice');
    expect(await later.alert()).toContain('Login failed');
    await later.page.goto(link);
    await later.page.getByText('Unable to verify url').first().waitFor();
    const told = (await reported(later.page)) + expectedErrors().join();
    expect(told).toContain('/logged-out/reset');
    for (const secret of new URL(link).searchParams.values()) expect(told).not.toContain(secret);
  });

  it('is replaced once when the buttons are pressed twice', async () => {
    const entry = await open('/logged-out/forgot');
    await entry.field('EMAIL ADDRESS').fill(coach);
    await entry.button('Reset Password').dblclick();
    await entry.page.getByRole('heading', { name: 'Password Reset' }).waitFor();
    await entry.page.goto(await mailedLink());
    await entry.field('new password').fill('new & better');
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').dblclick();
    await entry.page.getByText('Success! Your password has been reset.').waitFor();
    const sent = (await requests()).filter(({ address }) =>
      /(SetTemporary|\/Reset)Password/.test(address),
    );
    expect(sent.map(({ status }) => status)).toEqual([200, 200]);
  });

  it('stays when the link is older than a day, and the form keeps what is typed', async () => {
    const entry = await open('/logged-out/forgot');
    await entry.field('EMAIL ADDRESS').fill(coach);
    await entry.button('Reset Password').click();
    await entry.page.getByRole('heading', { name: 'Password Reset' }).waitFor();
    for (const link of passwordLinks(localServer().store)) link.made -= DAY;
    await entry.page.goto(await mailedLink());
    await entry.page.getByText('Unable to verify url').first().waitFor();
    await entry.field('new password').fill('new & better');
    await entry.field('confirm new password').fill('new & better');
    await entry.button('Confirm New Password').click();
    expect(await entry.alert()).toContain('There was an error in updating your password.');
    expect(expectedErrors().join()).not.toContain('better');
  });
});

describe('a sign-in by a social network', () => {
  it.each([
    { network: 'Google', person: 'Robin Ashdown', as: 'known' },
    { network: 'Google', person: 'Maya Thornbury', as: 'linked to the account of its address' },
    { network: 'Google', person: 'Nia Calder', as: 'registered' },
    { network: 'Facebook', person: 'Noor Haddad', as: 'known' },
    { network: 'Facebook', person: 'Jonas Weir', as: 'linked to the account of its address' },
  ])('lets $person of $network in, $as', async ({ network, person }) => {
    const entry = await open('/register-options');
    await entry.signInBy(network, person);
    await expect.poll(() => entry.path()).toBe('/app/home');
  });

  it.each([
    {
      network: 'Google',
      person: 'Iris Calloway',
      says: 'Linked to another Social account, please register',
    },
    { network: 'Facebook', person: 'Tess Arden', says: 'Please try again' },
  ])('tells $person of $network why not', async ({ network, person, says }) => {
    const entry = await open('/logged-out/login');
    await entry.signInBy(network, person);
    expect(await entry.alert()).toContain(says);
    expect(entry.path()).toBe('/logged-out/login');
  });
});
