/*
 * Connects the app to the phone's Google, Facebook and Apple sign-in plugins. Registering one only
 * creates a proxy, so this also loads in a browser; callers should ask `hasSocialPlugin` before
 * they use one.
 */
import { Capacitor, registerPlugin } from '@capacitor/core';
import { isNativeApp } from './platform';

interface GooglePlugin {
  initialize(): Promise<void>;
  signIn(): Promise<{
    id: string;
    email?: string;
    givenName?: string;
    familyName?: string;
    imageUrl?: string;
    serverAuthCode?: string;
    authentication?: { accessToken?: string };
  }>;
  signOut(): Promise<void>;
}

interface FacebookPlugin {
  login(wish: {
    permissions: string[];
    tracking: 'enabled';
  }): Promise<{ accessToken?: { token: string } | null }>;
  /**
   * Nothing checks the reply against `T`, so the type must match the requested fields.
   */
  getProfile<T>(wish: { fields: readonly string[] }): Promise<T>;
}

interface ApplePlugin {
  authorize(wish: {
    clientId: string;
    redirectURI: string;
    scopes: string;
    state: string;
    nonce: string;
  }): Promise<{
    response: {
      user: string;
      /**
       * Apple passes the email on only when the user first authorizes the app.
       */
      email?: string | null;
      identityToken?: string;
      authorizationCode?: string;
    };
  }>;
}

/** The phone's sign-in plugins for each network. */
export const googlePlugin = registerPlugin<GooglePlugin>('GoogleAuth');
export const facebookPlugin = registerPlugin<FacebookPlugin>('FacebookLogin');
export const applePlugin = registerPlugin<ApplePlugin>('SignInWithApple');

/**
 * Each name must equal the one registered above, or an installed plugin would count as missing.
 */
const NAMES = { google: 'GoogleAuth', facebook: 'FacebookLogin', apple: 'SignInWithApple' };

export function hasSocialPlugin(network: keyof typeof NAMES): boolean {
  return isNativeApp() && Capacitor.isPluginAvailable(NAMES[network]);
}
