/*
 * Runs social sign-ins against a scripted server and checks which requests go out, what the user
 * is told and whether they end up signed in. Each test sets `profile`, what the network returns,
 * and `answers`, what the server replies per action, as far as it needs them; the replaced
 * services write to `asked`, `said` and `recorded`. The services not listed in beforeEach are the
 * real ones, so the tests cover the path from the tap or the lost session down to the encoded
 * query.
 */
import { TestBed } from '@angular/core/testing';
import { TranslateService } from '@ngx-translate/core';
import { BehaviorSubject, NEVER, of, throwError } from 'rxjs';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { HttpQueueService } from '../../core/http/http-queue.service';
import { queryOf, type Values } from '../../core/http/query';
import { LoadingOverlayService } from '../../core/loading-overlay.service';
import { defaultSettings, SETTINGS } from '../../core/settings';
import { SignInService } from '../sign-in.service';
import { SignOutService } from '../sign-out.service';
import { UserAccountService } from '../user-account.service';
import { UserActionService } from '../user-action.service';
import { SOCIAL_PROVIDERS } from './load-providers';
import type { SocialNetwork, SocialProfile } from './social-identity';
import { SocialNetworks } from './social-networks.service';
import { SocialSignInService } from './social-sign-in.service';

/**
 * readSocialReply takes this mark as a sign-in, and getKvText below opens the session on it.
 */
const SIGNED_IN = 'loggedInHomeSports2010';
const refusal = (errorReason: string) => JSON.stringify({ errorReason });
/**
 * The & checks the encoding: unescaped, it would end the parameter, and the server would read the
 * address as just "a".
 */
const person = { identityToken: '12', email: 'a&b@kestrova.test', givenName: 'Ana' };

/**
 * CheckUser's replies read the wrong way round: 'Invalid User Name' means that the address already
 * belongs to a user, so the identity gets linked; any other reply means that it is free.
 */
type Answers = Partial<
  Record<'SetupRegistration' | 'Register' | 'CheckUser' | 'ConnectUser', string>
>;

/**
 * beforeEach doesn't reset `profile` and `answers`, so a test that depends on them must set them
 * itself.
 */
let profile: SocialProfile | undefined | Error;
let answers: Answers;
let asked: { action: string; query: URLSearchParams }[];
let said: string[];
let hasSession: boolean;
const trigger = new BehaviorSubject<object>({ trigger: false });
const recorded: string[] = [];
const account = {
  loggingIn: of('no'),
  signingOut: NEVER,
  // The user name equals the one in `login` further down; the test about another user's page
  // depends on the two being compared.
  currentUser: () => ({ user: { userAccountId: 7, userName: 'a@b.test' } }),
  setLoggingIn: vi.fn(),
};
const drop = vi.fn(async () => undefined);
const googleOut = vi.fn(async () => undefined);

function getKvText(path: string, params: Values) {
  // Takes the name before ".do": 'drills/FBConnect/Register.do' gives 'Register', and
  // 'CheckUser.do' gives 'CheckUser'.
  const action = /(\w+)\.do/.exec(path)?.[1] as keyof Answers;
  asked.push({ action, query: new URLSearchParams(queryOf(params)) });
  const reply = answers[action];
  // getUserProperties returns this flag, so a sign-in succeeds only after some answer has carried
  // the mark.
  if (reply?.includes(SIGNED_IN)) hasSession = true;
  // An action without an answer fails like a broken request, which SocialAccounts turns into
  // undefined.
  return reply === undefined ? throwError(() => 500) : of(reply);
}

beforeEach(() => {
  // Forgets the earlier calls but keeps the implementations. The mocks live as long as the module,
  // so calls would otherwise add up across tests.
  vi.clearAllMocks();
  [asked, said, hasSession] = [[], [], false];
  recorded.length = 0;
  // A BehaviorSubject hands its latest value to each new subscriber, so a trigger left from an
  // earlier test would start a sign-in as soon as the next service subscribes.
  trigger.next({ trigger: false });
  // Reads `profile` when called, not when set up, so a test can still change it after beforeEach.
  // An Error makes the sign-in reject, as a blocked script would.
  const signIn = async () => {
    if (profile instanceof Error) throw profile;
    return profile;
  };
  const providers = {
    google: { signIn, signOut: googleOut },
    facebook: { signIn },
    apple: { signIn },
  };
  // Google alone gets an id here, which is what the last test relies on.
  const settings = { ...defaultSettings('http://localhost'), googleClientId: 'x' };
  TestBed.configureTestingModule({
    providers: [
      { provide: SETTINGS, useValue: settings },
      { provide: SOCIAL_PROVIDERS, useValue: async () => providers },
      { provide: ApiService, useValue: { getKvText } },
      { provide: UserAccountService, useValue: account },
      { provide: SignInService, useValue: { getUserProperties: async () => hasSession } },
      { provide: SignOutService, useValue: { drop, forgetEarlier: () => undefined } },
      {
        provide: UserActionService,
        useValue: { recordUserAction: (name: string) => recorded.push(name) },
      },
      {
        provide: HttpQueueService,
        useValue: { getFiredAutoLogin: () => trigger, abandonRelogin: vi.fn() },
      },
      { provide: LoadingOverlayService, useValue: { during: (work: () => unknown) => work() } },
      {
        provide: AlertService,
        useValue: {
          // Joins header and message into one string. Without a header the entry starts with a
          // colon, as in ': error with FBConnect'.
          say: async (message: string, header = '') => void said.push(`${header}: ${message}`),
        },
      },
      { provide: TranslateService, useValue: { instant: (key: string) => key } },
    ],
  });
});

/**
 * The replaced TranslateService returns keys unchanged, so a message shows up as its key: a
 * refusal with 'Already registered please login' ends in 'existsLogin'.
 */
const SORRY = 'socialRegLogin.sorry: socialRegLogin.';

describe('a sign-in', () => {
  it.each<{
    case: string;
    network: SocialNetwork;
    profile: SocialProfile | undefined | Error;
    /**
     * Actions left out fail. The Apple row gives no answer to SetupRegistration, and the e-mail is
     * still looked up afterwards.
     */
    answers: Answers;
    /**
     * The actions requested, in order and separated by spaces; empty if the server must not be
     * asked.
     */
    asks: string;
    isIn: boolean;
    /**
     * Left out if the user must see no message.
     */
    says?: string;
  }>([
    {
      case: 'a known identity',
      network: 'google',
      profile: person,
      answers: { SetupRegistration: SIGNED_IN },
      asks: 'SetupRegistration',
      isIn: true,
    },
    {
      case: 'a new one whose e-mail is free',
      network: 'google',
      profile: person,
      answers: {
        SetupRegistration: refusal('Account not found please register'),
        CheckUser: 'Valid User Name',
        Register: `KESTROVA_REMOTE_LOGIN_SUCCESS ${SIGNED_IN}`,
      },
      asks: 'SetupRegistration CheckUser Register',
      isIn: true,
    },
    {
      case: 'one whose e-mail is a user',
      network: 'apple',
      profile: person,
      answers: { CheckUser: 'Invalid User Name', ConnectUser: SIGNED_IN },
      asks: 'SetupRegistration CheckUser ConnectUser',
      isIn: true,
    },
    {
      case: 'a refused registration',
      network: 'google',
      profile: person,
      answers: { CheckUser: 'Valid', Register: refusal('Already registered please login') },
      asks: 'SetupRegistration CheckUser Register',
      isIn: false,
      says: `${SORRY}existsLogin`,
    },
    {
      case: 'nobody, as the user has cancelled',
      network: 'google',
      profile: undefined,
      answers: {},
      asks: '',
      isIn: false,
    },
    {
      case: 'nobody, as the script is blocked',
      network: 'google',
      profile: new Error('blocked'),
      answers: {},
      asks: '',
      isIn: false,
      says: 'Login Failed: Please try again',
    },
    {
      case: 'a new Facebook identity',
      network: 'facebook',
      profile: person,
      answers: { SetupRegistration: refusal('?'), CheckUser: 'Valid User Name' },
      asks: 'SetupRegistration CheckUser',
      isIn: false,
      says: `${SORRY}pleaseTryAgain`,
    },
    {
      case: 'a Facebook identity that cannot be linked',
      network: 'facebook',
      profile: person,
      answers: { CheckUser: 'Invalid User Name', ConnectUser: refusal('?') },
      asks: 'SetupRegistration CheckUser ConnectUser',
      isIn: false,
      says: ': error with FBConnect',
    },
    {
      case: 'a Facebook identity without an e-mail',
      network: 'facebook',
      profile: { identityToken: '12' },
      answers: {},
      asks: '',
      isIn: false,
    },
    {
      case: 'nobody',
      network: 'facebook',
      profile: undefined,
      answers: {},
      asks: '',
      isIn: false,
      says: 'Login Failed: Please try again',
    },
  ])('by $network with $case', async (row) => {
    // The parentheses are needed, as a statement that starts with a brace would be read as a
    // block.
    ({ profile, answers } = row);
    const isIn = await TestBed.inject(SocialSignInService).signIn(row.network, true, '/');
    expect(isIn).toBe(row.isIn);
    expect(asked.map(({ action }) => action).join(' ')).toBe(row.asks);
    // Compares the whole list, so an extra message fails too: in the second row, the first refusal
    // must stay silent because registration follows.
    expect(said).toEqual(row.says ? [row.says] : []);
    // If a sign-in ends before any request, setLoggingIn may never be called, and the fallback
    // accepts that. Otherwise the last call must be 'no', or the app would go on showing a login
    // in progress.
    expect(account.setLoggingIn.mock.lastCall ?? ['no']).toEqual(['no']);
  });

  it("sends the network's data about the person and its proof, and records the first use of the account", async () => {
    profile = { ...person, token: 'proof' };
    answers = { SetupRegistration: SIGNED_IN };
    await TestBed.inject(SocialSignInService).googleSignIn(true);
    const { query } = asked[0];
    expect(query.get('email')).toBe(person.email);
    expect(query.get('token')).toBe('proof');
    // Matches a part only, since socialJson also carries agree, groupId and age. The missing
    // family name is sent as an empty string.
    expect(JSON.parse(query.get('socialJson') ?? '')).toMatchObject({
      networkName: 'google',
      networkId: '12',
      firstName: 'Ana',
      lastName: '',
      email: person.email,
    });
    // Allows further entries, because 'registeredOnMobile' is recorded as well if the window is
    // narrower than 500 pixels.
    expect(recorded).toEqual(expect.arrayContaining(['googleReg', 'newUserNS']));
  });

  it('remembers the e-mail address, which Apple sends only once', async () => {
    const service = TestBed.inject(SocialSignInService);
    answers = { SetupRegistration: SIGNED_IN };
    // The loop assigns to the shared `profile`: the first sign-in brings the address, the second
    // only the id, yet both requests must contain the address.
    for (profile of [person, { identityToken: '12' }]) await service.appleSignIn(true);
    expect(asked.map(({ query }) => query.get('email'))).toEqual([person.email, person.email]);
  });
});

describe('a remembered social user', () => {
  const login = { userName: 'a@b.test', rememberMe: true, socialIdent: '12' };

  it.each([
    ['facebook', 'fbId', '12'],
    ['google', 'socialJson', '{"networkName":"google","networkId":"12"}'],
  ])('of %s is signed in again by the id alone', async (isSocialLogin, name, value) => {
    answers = { SetupRegistration: SIGNED_IN };
    const service = TestBed.inject(SocialSignInService);
    expect(await service.autoSocial({ ...login, isSocialLogin }, true)).toBe(true);
    // Compares all the fields, to prove that neither name, e-mail nor token is sent along with the
    // id.
    const fields = Object.fromEntries(asked[0].query);
    const others = { forwardPage: 'properties', rememberMe: 'true', dec: 'none' };
    expect(fields).toEqual({ [name]: value, ...others });
  });

  it('is signed out if the server refuses them after a lost session', async () => {
    answers = { SetupRegistration: refusal('Account not found please register') };
    // Creating the service is enough, as it listens to the trigger by itself.
    TestBed.inject(SocialSignInService);
    trigger.next({ trigger: true, isSocial: { ...login, isSocialLogin: 'google' } });
    // Polls, because the sign-in that the trigger starts is still running when next() returns.
    await expect.poll(() => drop).toHaveBeenCalledWith('/welcome');
    expect(said).toEqual([]);
  });

  it("does not take over another user's page", async () => {
    const other = { ...login, userName: 'other@b.test', isSocialLogin: 'google' };
    const service = TestBed.inject(SocialSignInService);
    // The login names a different user from currentUser, so it must be turned down before the
    // server is asked.
    expect(await service.autoSocial(other, false)).toBe(false);
    trigger.next({ trigger: true, isSocial: other });
    expect(asked).toEqual([]);
  });

  // Neither case is a refusal: a failed request gives undefined, and a page with no success mark
  // and no errorReason does too. Only a plain false from loginUserById may sign the user out.
  it.each([
    ['does not answer', undefined],
    ['sends a maintenance page', '<html>Kestrova is back soon</html>'],
  ])('stays signed in while the server %s', async (_case, SetupRegistration) => {
    answers = { SetupRegistration };
    const service = TestBed.inject(SocialSignInService);
    expect(await service.autoSocial({ ...login, isSocialLogin: 'google' }, false)).toBe(false);
    // A single request shows that no lookup of the e-mail or registration follows.
    expect(asked).toHaveLength(1);
    expect(drop).not.toHaveBeenCalled();
  });
});

it('offers only the networks for which the app is set up', () => {
  const networks: SocialNetwork[] = ['google', 'facebook', 'apple'];
  const known = TestBed.inject(SocialNetworks);
  expect(networks.filter((network) => known.offers(network))).toEqual(['google']);
});
