import { newUuid } from '../../core/uuid';
import type { SocialNetwork, SocialProfile } from './social-identity';

/** The sign-in of one social network, through the phone's plugin or the network's own page. */
export interface SocialProvider {
  /** Loads what the sign-in needs, so that a tap opens its window at once. */
  prepare?(): Promise<unknown>;
  /**
   * Resolves to nothing if the network refused; rejects if it failed. If the user cancels, Google's
   * resolves to nothing, and Apple's rejects. On phones, Google's also resolves to nothing if it
   * failed.
   */
  signIn(): Promise<SocialProfile | undefined>;
  /** Forgets who signed in, so that the next person is asked. */
  signOut?(): Promise<unknown>;
}

export type SocialProviders = Record<SocialNetwork, SocialProvider>;

export const FACEBOOK_PERMISSIONS = ['email', 'public_profile', 'user_gender', 'user_link'];
export const FACEBOOK_FIELDS = [
  'email',
  'first_name',
  'last_name',
  'id',
  'picture',
  'birthday',
  'gender',
];

/** A person's data at Facebook; what they didn't share is missing. */
export interface FacebookPerson {
  id: string;
  email?: string;
  first_name?: string;
  last_name?: string;
  picture?: { data?: { url?: string } };
  birthday?: string;
  gender?: string;
}

export function fromFacebook(person: FacebookPerson, token: string): SocialProfile {
  return {
    identityToken: person.id,
    token,
    email: person.email,
    givenName: person.first_name,
    familyName: person.last_name,
    imageUrl: person.picture?.data?.url,
    birthday: person.birthday,
    gender: person.gender,
  };
}

/** Returns the options for signing in with Apple. Each request needs a new state and nonce. */
export function appleWish(clientId: string) {
  return {
    clientId,
    redirectURI: new URL('social-sign-in/apple-sign-in-success.html', document.baseURI).href,
    state: newUuid(),
    nonce: newUuid(),
  };
}
