/*
 * Builds the three sign-ins on the phone's plugins and turns each plugin's answer into the same
 * SocialProfile, so that callers needn't know which network replied. Google's plugin has to be
 * initialized first, Facebook needs a second call for the person's data, and Apple answers with a
 * single response. A missing person or token becomes undefined; other failures reject, except in
 * Google's own signIn call.
 */
import type { Injector } from '@angular/core';
import { applePlugin, facebookPlugin, googlePlugin } from '../../core/device/social-plugins';
import { loadOnce } from '../../core/load-once';
import { SETTINGS } from '../../core/settings';
import {
  appleWish,
  FACEBOOK_FIELDS,
  FACEBOOK_PERMISSIONS,
  type FacebookPerson,
  fromFacebook,
  type SocialProviders,
} from './social-providers';

/** Returns the social networks' sign-ins for the phone app. */
export function nativeProviders(injector: Injector): SocialProviders {
  const { appleServiceId } = injector.get(SETTINGS);
  const prepareGoogle = loadOnce(() => googlePlugin.initialize());
  return {
    google: {
      prepare: prepareGoogle,
      async signIn() {
        // Awaited here too, since a tap can come before the page's call of prepare has finished.
        await prepareGoogle();
        // The plugin also fails if the user cancels.
        const signedIn = await googlePlugin.signIn().catch(() => undefined);
        if (!signedIn) return undefined;
        const { id, serverAuthCode, authentication, ...person } = signedIn;
        const { email, givenName, familyName, imageUrl } = person;
        // Picks four fields by name, so that whatever else the plugin returns stays out of the
        // profile.
        const names = { email, givenName, familyName, imageUrl };
        const token = authentication?.accessToken;
        return { identityToken: id, token, ...names, authorizationCode: serverAuthCode };
      },
      signOut: () => googlePlugin.signOut(),
    },
    facebook: {
      async signIn() {
        const wish = { permissions: FACEBOOK_PERMISSIONS, tracking: 'enabled' } as const;
        const { accessToken } = await facebookPlugin.login(wish);
        if (!accessToken) return undefined;
        const wanted = { fields: FACEBOOK_FIELDS };
        const person = await facebookPlugin.getProfile<FacebookPerson>(wanted);
        return fromFacebook(person, accessToken.token);
      },
    },
    apple: {
      async signIn() {
        // Built on each tap, because appleWish makes a new state and nonce per call.
        const wish = { ...appleWish(appleServiceId), scopes: 'email name' };
        const { response } = await applePlugin.authorize(wish);
        const { user, identityToken: token, authorizationCode, email } = response;
        if (!token) return undefined;
        return { identityToken: user, token, authorizationCode, email: email ?? undefined };
      },
    },
  };
}
