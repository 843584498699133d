import type { Values } from '../../core/http/query';

export type SocialNetwork = 'facebook' | 'google' | 'apple';

/** What a social network returns about a person who has signed in there. */
export interface SocialProfile {
  /** The person's id at the network. It is no secret. */
  identityToken: string;
  /**
   * Proves to the main server that the person has signed in: Apple's identity token, or the access
   * token of the other two.
   */
  token?: string;
  email?: string;
  givenName?: string;
  familyName?: string;
  imageUrl?: string;
  authorizationCode?: string;
  birthday?: string;
  gender?: string;
}

/** A person's account at a social network, and how they want to be signed in here. */
export interface SocialIdentity extends Partial<SocialProfile> {
  type: SocialNetwork;
  rememberMe: boolean;
  /** Route to open after the sign-in. */
  forward?: string;
}

/** The server's group of people who registered by themselves. */
export const GROUP_ID = 1186307;

/** Returns the parameters for signing in with only a known id. */
export function byIdQuery(type: SocialNetwork, networkId: string): Values {
  if (type === 'facebook') return { fbId: networkId };
  return { socialJson: JSON.stringify({ networkName: type, networkId }) };
}

export function registrationQuery(identity: SocialIdentity): Values {
  const { type, identityToken, givenName, familyName, email, imageUrl } = identity;
  return {
    socialJson: socialJson(identity),
    networkId: '',
    networkLogins: JSON.stringify({ networkName: type, networkId: identityToken }),
    firstName: givenName ?? '',
    lastName: familyName ?? '',
    email: email ?? '',
    fbSportName: '',
    imageUrl: imageUrl || undefined,
    agree: true,
    groupId: GROUP_ID,
    age: 0,
  };
}

/**
 * Returns the parameters that link an identity to the account whose user name is its e-mail
 * address.
 */
export function connectQuery(identity: SocialIdentity): Values {
  const { type, email: userName = '', identityToken: fbId = '', rememberMe, token } = identity;
  if (type === 'facebook') return { userName, fbId, cp: false, rememberMe, token };
  return { userName, cp: false, socialJson: socialJson(identity), token };
}

function socialJson(identity: SocialIdentity): string {
  const { type, identityToken, givenName = '', familyName = '', email, imageUrl } = identity;
  return JSON.stringify({
    networkName: type,
    networkId: identityToken,
    firstName: givenName,
    lastName: familyName,
    ...(email && { email }),
    ...(imageUrl && { imageUrl }),
    agree: true,
    groupId: GROUP_ID,
    age: 0,
  });
}

export interface SocialReply {
  signedIn: boolean;
  /** Why the server refused. */
  errorReason?: string;
}

/** Reads the server's answer to a sign-in or a registration. */
export function readSocialReply(text: string | undefined): SocialReply {
  if (!text) return { signedIn: false };
  const errorReason = text.includes('errorReason') ? reasonIn(text) : undefined;
  if (errorReason !== undefined) return { signedIn: false, errorReason };
  const marks = /loggedInHomeSports2010|KESTROVA_REMOTE_LOGIN_SUCCESS|loginSuccess/;
  return { signedIn: marks.test(text) };
}

function reasonIn(text: string): string | undefined {
  try {
    return String(JSON.parse(text).errorReason);
  } catch {
    return undefined;
  }
}

const REASONS: Record<string, string | undefined> = {
  'Not social login with password and email': 'notSocial',
  'Email registered to different social account': 'diffSocial',
  'Account not found please register': 'needsReg',
  'Already registered please login': 'existsLogin',
};

/** Returns the translation key of the message about a refusal. */
export function reasonKey(errorReason: string): string {
  return `socialRegLogin.${REASONS[errorReason] ?? 'pleaseTryAgain'}`;
}
