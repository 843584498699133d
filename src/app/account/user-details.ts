import type { Person } from '../core/records/person';

/**
 * The signed-in user. All sections share this one object. It is edited in place and published
 * again.
 */
export interface UserDetails {
  user?: UserAccount;
  usi?: { userSportInterests?: UserSportInterest[] };
  /** The pupil who uses a shared school account. */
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
  /** Kept in memory only, for signing in again silently. */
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
  /** Paths of the group's logo and its sponsor's, on the main server. */
  groupIcon?: string;
  sponsorIcon?: string;
  /** Path of the picture behind the group's name, on the main server. */
  bannerImage?: string;
  /** The first folder has what the group shares with its members. */
  folders?: { sessionFolderId: number; folderName: string; description?: string }[];
  /** Id of the group in requests to the server. */
  noltVoucherId?: number;
  /** May contain markup. */
  title?: string;
  /** Number of members. */
  usedCount?: number;
}

/** What everybody can see of a user, with their followers. */
export interface PublicProfile {
  userAccount?: UserAccount;
  followers?: Person[];
  following?: Person[];
  questions?: unknown[];
  answers?: unknown[];
  chalkBoards?: unknown[];
}

/** Actions that the user has done; missing ones not yet. */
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

/** A plan in the sessions of the week. The plans section reads more of its fields. */
export interface SessionOfWeek {
  sessionEntityId: number;
  [field: string]: unknown;
}
