import { randomInt, randomUUID } from 'node:crypto';
import { collection, FIRST_ID, type Store } from '../store.ts';
import { academy, club, type Group, juniors, league, school, startingClub } from './groups.ts';

/** An account with everything that belongs to it. */
export interface Account {
  /** The app receives all these fields; see `userRecord`. */
  user: AccountUser;
  password: string;
  sports: SportInterest[];
  /** Named events: how often the user did something, and when last. */
  actions: Record<string, { action: { count: number }; latestDate: number }>;
  attributes: UserAttribute[];
  following: number[];
  watchedThreads: number[];
  notificationSummary: Record<string, boolean>;
  pushTokens: { deviceUuid: string; token: string }[];
  groups: Group[];
  /** Identities at social networks with which the user can sign in. */
  socialLogins: { networkName: string; networkId: string }[];
  /** Pupils who share the account. */
  profiles: PupilProfile[];
  /** Also used by the sibling product, so it can't be deleted here. */
  corvaneUser?: boolean;
  /** Times of the latest sign-ins, in epoch ms. */
  logins?: number[];
  /** Whether nobody may follow the user. */
  refusesFollowers?: boolean;
}

export interface AccountUser {
  userAccountId: number;
  userName: string;
  email: string;
  uniqueIdentifier: string;
  firstName: string;
  lastName: string;
  fullName: string;
  /** Id of the user in teams. `psfId` is the id of the personal folder. */
  roleId: number;
  psfId: number;
  /** The user's profile text, and fields that belong to other products. */
  profileStatus: { kestrova?: { availableForWork?: boolean }; [product: string]: unknown };
  [field: string]: unknown;
}

export interface SportInterest {
  interestId: number;
  sportCodeId: number;
  sportName: string;
}

export interface UserAttribute {
  attributeId: number;
  userAccountId: number;
  name: string;
  value: string;
  created: number;
  edited: number;
}

export interface PupilProfile {
  userProfileId: number;
  userName: string;
  phrase: string;
  clipboardId: number;
  studentProfile: boolean;
}

const DAY = 86_400_000;

export const SAMPLE_PASSWORD = 'practice';

/** Whether everybody knows the password of an account, because it is a sample's. */
export const isOpenToAll = ({ password, user }: Account): boolean =>
  password === SAMPLE_PASSWORD && user.userAccountId < FIRST_ID;

export const accounts = collection('accounts', sampleAccounts);

export function findAccount(store: Store, userName: string): Account | undefined {
  const wanted = userName.trim().toLowerCase();
  return accounts(store).find((account) => account.user.userName.toLowerCase() === wanted);
}

export function accountById(store: Store, id: number): Account | undefined {
  return accounts(store).find((account) => account.user.userAccountId === id);
}

export const membersOf = (store: Store, groupId: number): Account[] =>
  accounts(store).filter(({ groups }) => groups.some(({ voucherId }) => voucherId === groupId));

/**
 * Whether pupils share the account. An account that administers the class's group belongs to the
 * teacher.
 */
export const isClassAccount = ({ groups, user }: Account): boolean =>
  user['isStudentUser'] === true && !groups.some(({ voucherAdmin }) => voucherAdmin);

/** Returns the fields of a user that everybody may see. Lists contain users in this form. */
export function personRecord(account: Account): Record<string, unknown> {
  const { user } = account;
  const { userAccountId, fullName, firstName, lastName, countryName } = user;
  const {
    portraitSrc,
    hasProfileImage,
    usersDirectory,
    profileStatus,
    referrersRaw: involvementType,
  } = user;
  const names = { fullName, firstName, lastName };
  const picture = { portraitSrc, hasProfileImage, usersDirectory };
  const availableForWork = profileStatus.kestrova?.availableForWork === true;
  const status = { profileStatus: { kestrova: { availableForWork } } };
  const kind = { involvementType, isClass: isClassAccount(account) || undefined };
  return { userAccountId, ...names, ...picture, ...kind, countryName, ...status };
}

export function personById(store: Store, id: number): Record<string, unknown> | undefined {
  const account = accountById(store, id);
  return account && personRecord(account);
}

export interface NewAccount {
  id: number;
  userName: string;
  password?: string;
  name: [first: string, last: string];
  memberDays?: number;
  sports?: [id: number, name: string][];
  user?: Record<string, unknown>;
  more?: Partial<Omit<Account, 'user' | 'password' | 'sports'>>;
}

/** Makes an account. All fields that aren't given get default values. */
export function makeAccount(of: NewAccount): Account {
  const [firstName, lastName] = of.name;
  const memberDays = of.memberDays ?? 0;
  const made = new Date(Date.now() - memberDays * DAY);
  const sports = (of.sports ?? []).map(([sportCodeId, sportName], index) => ({
    interestId: of.id * 10 + index,
    sportCodeId,
    sportName,
  }));
  return {
    user: {
      userAccountId: of.id,
      userName: of.userName,
      email: of.userName,
      // Secret: it identifies the account on the live connection.
      uniqueIdentifier: randomUUID(),
      firstName,
      lastName,
      fullName: `${firstName} ${lastName}`.trim(),
      title: '',
      preferredGreeting: firstName,
      organisation: '',
      address1: '',
      address2: '',
      address3: '',
      city: '',
      state: '',
      postCode: '',
      countryId: '',
      countryName: '',
      telNo: '',
      guardianEmail: '',
      notes: '',
      referrersRaw: 'involvementType1',
      involvementType: 'Coach',
      roleId: of.id + 500_000,
      facebookUserId: 0,
      adminAccess: false,
      superAdmin: false,
      isStudentUser: false,
      psfId: of.id + 100_000,
      clipboardId: '0',
      // Secret: anybody who knows it can add entries to the user's recently viewed drills.
      userLogBeanId: randomInt(2 ** 47),
      usersDirectory: `/users/${of.id}`,
      lastSportId: sports[0]?.sportCodeId ?? 0,
      madeDate: made.toISOString(),
      madeDateTimestamp: made.getTime(),
      userLangCode: 'en',
      timezoneOffset: 0,
      portraitSrc: '',
      hasProfileImage: false,
      profileStatus: { kestrova: { availableForWork: false } },
      unsubscribed: false,
      ...of.user,
    },
    password: of.password ?? SAMPLE_PASSWORD,
    sports,
    actions: {},
    attributes: [],
    following: [],
    watchedThreads: [],
    notificationSummary: {},
    pushTokens: [],
    groups: [],
    socialLogins: [],
    profiles: [],
    ...of.more,
  };
}

/** Returns events that keep all hints for new users from appearing. */
function settled(at: number): Account['actions'] {
  const names = [
    'nowRegistered firstSportSelection seenNewKestrova visitedDrills openedInteractionButton',
    'usedClipboard usedClipboardOptionsButton slideContent usedSearch viewedCommunity hasOpenedFavourites usedAnswers',
    'seenUserFeedback seenReviewSession neverShowAppAdvert seenClipboardDemo seenInteractionToolTip',
    'shownAskQuestionToolTip shownClipToolTip shownFavouritesToolTip shownSearchToolTip',
    'hasOpenedActivity hasOpenedMyTeam viewedDrillsTut21 viewedAnswersTut21 viewedNewsfeedDrillTut21',
  ];
  return Object.fromEntries(
    names
      .join(' ')
      .split(' ')
      .map((name) => [name, { action: { count: 2 }, latestDate: at }]),
  );
}

/** Stores how far the user has got in the introduction. */
const introduced = (userAccountId: number, value: string): UserAttribute => ({
  attributeId: userAccountId * 100,
  userAccountId,
  name: 'KvOnboardingSlideProgress',
  value,
  created: Date.now() - 7 * DAY,
  edited: Date.now() - 7 * DAY,
});

/** Keeps the introductions of these sports' assistants from appearing. */
export const metAssistants = (userAccountId: number): UserAttribute[] =>
  ['Hockey', 'Netball', 'Football', 'Rugby', 'Cricket', 'Basketball'].map((sport, index) => ({
    attributeId: index + 2,
    userAccountId,
    name: `bot${sport}IntroWatched`,
    value: 'true',
    created: Date.now(),
    edited: Date.now(),
  }));

function portrait(id: number): Record<string, unknown> {
  return { portraitSrc: `/users/${id}/profile/portrait-120.jpg`, hasProfileImage: true };
}

/**
 * Progress in the introduction: absent for a new user, or the slide at which the user stopped. All
 * others have finished it.
 */
const progress: Record<number, string | undefined> = { 4103: undefined, 4108: '3', 4120: '3' };

export function sampleAccounts(): Account[] {
  return people().map((account) => {
    const id = account.user.userAccountId;
    const value = id in progress ? progress[id] : 'end';
    const met = value === 'end' ? metAssistants(id) : [];
    return { ...account, attributes: value ? [introduced(id, value), ...met] : [] };
  });
}

const about =
  '<p>Twelve years between the posts, nine beside them. I coach goalkeepers and whole teams from under-10s to the first eleven, and I still learn most from the youngest.</p>' +
  '<p>What you get from me:</p><ul><li>Sessions that fit on one page</li><li>More ball contacts than words</li><li>A plan for rain</li></ul>';

function people(): Account[] {
  const lastWeek = Date.now() - 7 * DAY;
  const hockeyAndMore: [number, string][] = [
    [1001, 'Hockey'],
    [1002, 'Netball'],
    [1011, 'Football'],
  ];
  return [
    makeAccount({
      id: 4101,
      userName: 'coach@kestrova.test',
      name: ['Robin', 'Ashdown'],
      memberDays: 400,
      sports: hockeyAndMore,
      user: {
        ...portrait(4101),
        organisation: 'Larkfield Hockey Club',
        city: 'Larkfield',
        postCode: '02139',
        telNo: '07700900123',
        countryId: '1237',
        countryName: 'England',
      },
      more: {
        // Threads about hockey, football and the help centre. The last one doesn't exist any more.
        watchedThreads: [52_002, 52_003, 52_005, 52_006, 52_201, 52_301, 51_900],
        actions: settled(lastWeek),
        following: [4102, 4111],
        groups: [club()],
        socialLogins: [{ networkName: 'google', networkId: '104410010001' }],
      },
    }),
    makeAccount({
      id: 4102,
      userName: 'colleague@kestrova.test',
      name: ['Maya', 'Thornbury'],
      memberDays: 900,
      sports: hockeyAndMore.slice(0, 2),
      user: {
        ...portrait(4102),
        organisation: 'Larkfield Hockey Club',
        countryId: '1237',
        countryName: 'England',
        // A sample plan with three drills.
        clipboardId: '100160',
        profileStatus: { kestrova: { about, availableForWork: true, contactable: true } },
      },
      more: {
        actions: settled(lastWeek),
        following: [4101],
        watchedThreads: [52_005, 52_001],
        groups: [club(true)],
      },
    }),
    makeAccount({ id: 4103, userName: 'newcomer@kestrova.test', name: ['Sam', 'Pell'] }),
    makeAccount({
      id: 4104,
      userName: 'staff@kestrova.test',
      name: ['Iris', 'Calloway'],
      memberDays: 2000,
      sports: hockeyAndMore,
      user: { ...portrait(4104), adminAccess: true, superAdmin: true, organisation: 'Kestrova' },
      more: {
        actions: settled(lastWeek),
        groups: [club(), academy(true), { ...league(), voucherAdmin: true }],
        socialLogins: [{ networkName: 'google', networkId: '104410019999' }],
      },
    }),
    makeAccount({
      id: 4105,
      userName: 'class@kestrova.test',
      name: ['Class', '7B'],
      memberDays: 120,
      sports: [[1001, 'Hockey']],
      user: { isStudentUser: true, organisation: 'Fernhill School' },
      more: {
        actions: settled(lastWeek),
        groups: [school()],
        profiles: [
          pupil(7001, 'Ada Brook'),
          pupil(7002, 'Joshua Featherstonehaugh'),
          pupil(7003, 'Li Wen'),
        ],
      },
    }),
    // Used the app before its redesign and hasn't returned since.
    makeAccount({
      id: 4110,
      userName: 'academy@kestrova.test',
      name: ['Harbour', 'Academy'],
      memberDays: 800,
      sports: [[1001, 'Hockey']],
      user: { isStudentUser: true, organisation: 'Harbour Academy' },
      more: { groups: [{ ...school(), voucherAdmin: true }] },
    }),
    // Staff without the highest rights; may copy the library's texts.
    makeAccount({
      id: 4107,
      userName: 'editor@kestrova.test',
      name: ['Dana', 'Whitlow'],
      memberDays: 700,
      sports: hockeyAndMore,
      user: { ...portrait(4107), adminAccess: true, organisation: 'Kestrova' },
      more: { actions: settled(lastWeek) },
    }),
    // Owns the videos of the video site.
    makeAccount({
      id: 4100,
      userName: 'house@kestrova.test',
      name: ['Kestrova', ''],
      memberDays: 4000,
      more: { actions: settled(lastWeek) },
    }),
    // Signed up through a social network, without an e-mail address.
    makeAccount({
      id: 4106,
      userName: 'facebook-559012',
      name: ['Noor', 'Haddad'],
      memberDays: 5,
      sports: [[1011, 'Football']],
      user: { facebookUserId: 559012, email: 'facebook-559012' },
      more: { socialLogins: [{ networkName: 'facebook', networkId: '559012' }] },
    }),
    // Members for a few days.
    makeAccount({
      id: 4108,
      userName: 'third-day@kestrova.test',
      name: ['Owen', 'Marsh'],
      memberDays: 3,
      sports: hockeyAndMore.slice(0, 1),
      more: { groups: [startingClub()] },
    }),
    makeAccount({
      id: 4109,
      userName: 'fourth-day@kestrova.test',
      name: ['Carla', 'Benning'],
      memberDays: 4,
      sports: hockeyAndMore.slice(0, 1),
      more: { groups: [club(), juniors()] },
    }),
    ...prompted(),
    ...sampleColleagues(),
  ];
}

/**
 * Returns coaches who haven't seen any hints yet, so the app shows them all its hints and
 * questions.
 */
function prompted(): Account[] {
  const memberDays = 40;
  const sports: [number, string][] = [[1001, 'Hockey']];
  return [
    makeAccount({
      id: 4120,
      userName: 'web-only@kestrova.test',
      name: ['Ines', 'Hallam'],
      memberDays,
      sports,
    }),
    makeAccount({
      id: 4121,
      userName: 'introduced@kestrova.test',
      name: ['Bram', 'Ockley'],
      memberDays,
      sports,
    }),
    makeAccount({
      id: 4122,
      userName: 'on-the-phone@kestrova.test',
      name: ['Tess', 'Farrow'],
      memberDays,
      sports,
      more: { notificationSummary: { iphoneAppLogin: true } },
    }),
    // Receives the letters of the developers' builds.
    makeAccount({ id: 4123, userName: 'testme', name: ['Test', 'Account'], memberDays, sports }),
    // Has a plan in every template, for trying them.
    makeAccount({
      id: 4124,
      userName: 'templates@kestrova.test',
      name: ['Template', 'Trials'],
      memberDays,
      sports,
      more: { actions: settled(Date.now() - 7 * DAY) },
    }),
  ];
}

function pupil(userProfileId: number, userName: string): PupilProfile {
  return { userProfileId, userName, phrase: 'blue boots', clipboardId: 0, studentProfile: true };
}

function sampleColleagues(): Account[] {
  const people: [first: string, last: string, organisation: string, country: string][] = [
    ['Jonas', 'Weir', 'Harbour Juniors', 'Scotland'],
    ['Priya', 'Nand', 'Eastgate Netball', 'England'],
    ['Tomos', 'Rhys', 'Cwm Valley RFC', 'Wales'],
    ['Aoife', 'Brannigan', 'St Finian’s College', 'Ireland'],
    ['Marcus', 'Oyelaran', 'City Lions Basketball', 'United States'],
    ['Hanneke', 'van der Meulen-Oosterhout', 'Duinrand Hockey', 'Netherlands'],
    ['Leo', 'Marchetti', 'Ponte Football Academy', 'Italy'],
    ['Grace', 'Adeyemi', 'Southbank Cricket', 'England'],
  ];
  const others: Record<string, Group[]> = { Marcus: [league()], Leo: [academy()] };
  return people.map(([first, last, organisation, countryName], index) => {
    const id = 4111 + index;
    return makeAccount({
      id,
      userName: `${first.toLowerCase()}@kestrova.test`,
      name: [first, last],
      memberDays: 200 + index * 75,
      sports: [[1001, 'Hockey']],
      // One user has no portrait.
      user: {
        organisation,
        countryName,
        ...(index === 3 ? {} : portrait(id)),
        // Has a field of another product, which this app must keep.
        ...(index === 0 && {
          profileStatus: { kestrova: { availableForWork: true }, corvane: { seen: 3 } },
        }),
      },
      more: {
        actions: settled(Date.now() - 7 * DAY),
        groups: [club(), ...(others[first] ?? [])],
        corvaneUser: index === 1,
        refusesFollowers: index === 3,
        // Some old lists contain a user twice.
        following: [[4101, 4102, 4101], [4101]][index] ?? [],
      },
    });
  });
}
