import type { Person } from '../core/records/person';

/** The signed-in user. One object that all sections share, edited in place and published again. */
export interface UserDetails {
  user?: UserAccount;
  usi?: { userSportInterests?: UserSportInterest[] };
  /** The pupil who works in a shared school account. */
  userProfile?: AccountProfile;
  voucherGroups?: VoucherGroup[];
  folderSports?: FolderSport[];
  profile?: PublicProfile;
  watchedThreads?: number[];
  notificationSummary?: NotificationSummary;
  pushTokens?: { deviceUuid: string; token: string }[];
  kvJSession?: string;
  versionNumIOS?: string;
  androidVersionNum?: string;
}

export interface UserAccount extends Person {
  userName: string;
  /** In memory only, for the silent re-login. */
  password?: string;
  uniqueIdentifier?: string;
  email?: string;
  facebookUserId?: number;
  firstName?: string;
  lastName?: string;
  title?: string;
  preferredGreeting?: string;
  organisation?: string;
  address1?: string;
  address2?: string;
  address3?: string;
  city?: string;
  state?: string;
  postCode?: string;
  countryId?: string | number;
  telNo?: string;
  guardianEmail?: string;
  notes?: string;
  /** The role code, such as "involvementType1". */
  referrersRaw?: string;
  roleId?: number;
  adminAccess?: boolean;
  superAdmin?: boolean;
  /** A school account shared by pupils, each with a profile. */
  isStudentUser?: boolean;
  /** The user's personal folder. */
  psfId?: number;
  clipboardId?: string;
  userLogBeanId?: number;
  lastSportId?: number;
  /** ISO date text. */
  madeDate?: string;
  madeDateTimestamp?: number;
  memberDays?: number;
  userLangCode?: string;
  timezoneOffset?: number;
  unsubscribed?: boolean;
}

export interface UserSportInterest {
  interestId: number;
  sportCodeId: number;
  sportName: string;
}

export interface AccountProfile {
  userProfileId: number;
  clipboardId?: number;
  studentProfile?: boolean;
  userName?: string;
}

export interface VoucherGroup {
  voucherId?: number;
  voucherCode?: string;
  organisation?: string;
  voucherAdmin?: boolean;
  sessionFolderId?: number;
  /** Paths of the group's own sign and of its sponsor's, on the main server. */
  groupIcon?: string;
  sponsorIcon?: string;
  /** The picture behind its name, likewise. */
  bannerImage?: string;
  /** The first holds what the group lends to its members. */
  folders?: { sessionFolderId: number; folderName: string; description?: string }[];
  /** By which the server is told of the group. */
  noltVoucherId?: number;
  /** May hold markup. */
  title?: string;
  /** Number of members. */
  usedCount?: number;
}

/** What everybody may see of a user, with the people around them. */
export interface PublicProfile {
  userAccount?: UserAccount;
  followers?: Person[];
  following?: Person[];
  questions?: unknown[];
  answers?: unknown[];
  chalkBoards?: unknown[];
}

/** What the user has already done; absent means not yet. */
export interface NotificationSummary {
  usedSearch?: boolean;
  hasUsedExportToPDF?: boolean;
  androidAppLogin?: boolean;
  iphoneAppLogin?: boolean;
}

export interface FolderSport {
  sportCodeId: number;
  data?: {
    sessionsOfWeek?: SessionOfWeek[];
    recentSessionsOfWeek?: SessionOfWeek[];
    freeSession?: SessionOfWeek;
  };
}

/** A plan as the sessions of the week list it; the plans section reads more of it. */
export interface SessionOfWeek {
  sessionEntityId: number;
  [field: string]: unknown;
}
