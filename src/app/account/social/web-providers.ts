import type { Injector } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import { loadOnce } from '../../core/load-once';
import { SETTINGS } from '../../core/settings';
import {
  appleWish,
  FACEBOOK_FIELDS,
  FACEBOOK_PERMISSIONS,
  type FacebookPerson,
  fromFacebook,
  type SocialProvider,
  type SocialProviders,
} from './social-providers';

/** The parts of the networks' own scripts that are used here. */
interface NetworkScripts {
  google: {
    accounts: {
      oauth2: {
        initTokenClient(options: {
          client_id: string;
          scope: string;
          callback(reply: { access_token?: string }): void;
          error_callback(error: { type: string }): void;
        }): { requestAccessToken(): void };
      };
    };
  };
  FB: {
    init(options: { appId: string; version: string }): void;
    login(
      callback: (reply: { authResponse?: { accessToken?: string } | null }) => void,
      options: { scope: string; auth_type: 'reauthenticate' },
    ): void;
    api(
      path: string,
      options: { fields: string },
      callback: (person: FacebookPerson & { error?: { message: string } }) => void,
    ): void;
  };
  AppleID: {
    auth: {
      init(options: {
        clientId: string;
        redirectURI: string;
        scope: string;
        state: string;
        nonce: string;
        usePopup: true;
      }): void;
      signIn(): Promise<{
        authorization: { code: string; id_token?: string; state?: string };
        user?: { email?: string };
      }>;
    };
  };
}

interface GooglePerson {
  sub: string;
  email?: string;
  given_name?: string;
  family_name?: string;
  picture?: string;
}

const FACEBOOK_VERSION = 'v23.0';

/** Returns the social networks' sign-ins for a browser; each opens a window of the network. */
export function webProviders(injector: Injector): SocialProviders {
  const settings = injector.get(SETTINGS);
  const api = injector.get(ApiService);
  const alerts = injector.get(AlertService);
  const page = window as unknown as NetworkScripts;

  /** Loads a network's script before its first use. */
  const script = (address: string, start?: () => void): (() => Promise<void>) =>
    loadOnce(() => api.loadScript(address, address).then(() => start?.()));

  const loadGoogle = script(settings.googleScript);
  const google: SocialProvider = {
    prepare: loadGoogle,
    async signIn() {
      await loadGoogle();
      const token = await new Promise<string | undefined>((resolve, reject) => {
        const client = page.google.accounts.oauth2.initTokenClient({
          client_id: settings.googleClientId,
          scope: 'profile email',
          callback: (reply) => resolve(reply.access_token),
          error_callback: ({ type }) => {
            if (type === 'popup_closed') resolve(undefined);
            else if (type === 'popup_failed_to_open') void askAgain();
            else reject(new Error(`Google's window: ${type}`));
          },
        });
        const askAgain = async () =>
          (await alerts.offerWindow(() => client.requestAccessToken())) || resolve(undefined);
        client.requestAccessToken();
      });
      if (!token) return undefined;
      const headers = { Authorization: `Bearer ${token}` };
      const reply = await fetch(settings.googleProfile, { headers });
      if (!reply.ok) throw new Error(`Google's profile answered ${reply.status}`);
      const person: GooglePerson = await reply.json();
      return {
        identityToken: person.sub,
        token,
        email: person.email,
        givenName: person.given_name,
        familyName: person.family_name,
        imageUrl: person.picture,
      };
    },
  };

  const loadFacebook = script(settings.facebookScript, () =>
    page.FB.init({ appId: settings.facebookAppId, version: FACEBOOK_VERSION }),
  );
  const facebook: SocialProvider = {
    prepare: loadFacebook,
    async signIn() {
      await loadFacebook();
      const token = await new Promise<string | undefined>((resolve) =>
        page.FB.login(({ authResponse }) => resolve(authResponse?.accessToken), {
          scope: FACEBOOK_PERMISSIONS.join(),
          // The browser may still be signed in as the last person who used it.
          auth_type: 'reauthenticate',
        }),
      );
      if (!token) return undefined;
      return new Promise((resolve, reject) =>
        page.FB.api('/me', { fields: FACEBOOK_FIELDS.join() }, (person) =>
          person.error
            ? reject(new Error(person.error.message))
            : resolve(fromFacebook(person, token)),
        ),
      );
    },
  };

  const loadApple = script(settings.appleScript);
  const apple: SocialProvider = {
    prepare: loadApple,
    async signIn() {
      await loadApple();
      const wish = appleWish(settings.appleServiceId);
      page.AppleID.auth.init({ ...wish, scope: 'email name', usePopup: true });
      const { authorization, user } = await page.AppleID.auth.signIn();
      if (authorization.state !== wish.state) throw new Error('An answer to another request');
      const claims = claimsOf(authorization.id_token);
      if (!claims) return undefined;
      if (claims.nonce !== wish.nonce) throw new Error('An identity for another request');
      const { code: authorizationCode, id_token: token } = authorization;
      const email = user?.email ?? claims.email;
      return { identityToken: claims.sub, token, authorizationCode, email };
    },
  };
  return { google, facebook, apple };
}

/** Returns the contents of an identity token. The server checks whether it is genuine. */
function claimsOf(
  token: string | undefined,
): { sub: string; email?: string; nonce?: string } | undefined {
  const body = token?.split('.')[1];
  return body && JSON.parse(atob(body.replaceAll('-', '+').replaceAll('_', '/')));
}
