/** A person as lists, comments and feeds name them. */
export interface Person {
  userAccountId: number;
  fullName?: string;
  /** The role code, such as "involvementType1". */
  involvementType?: string;
  /** Whether the pupils of a class share this account. */
  isClass?: boolean;
  countryName?: string;
  /** The folder of the person's pictures. */
  usersDirectory?: string;
  portraitSrc?: string;
  portraitSource?: string;
  hasProfileImage?: boolean;
  hasExactProfileImage?: string;
  profileStatus?: {
    kestrova?: { about?: string; availableForWork?: boolean; contactable?: boolean };
  };
}
