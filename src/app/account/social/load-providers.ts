import { InjectionToken, type Injector } from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import type { SocialProviders } from './social-providers';

/** Loads the sign-ins of the three social networks, for the phone app or for a browser. */
export const SOCIAL_PROVIDERS = new InjectionToken<
  (injector: Injector) => Promise<SocialProviders>
>('social providers', {
  factory: () => async (injector) =>
    isNativeApp()
      ? (await import('./native-providers')).nativeProviders(injector)
      : (await import('./web-providers')).webProviders(injector),
});
