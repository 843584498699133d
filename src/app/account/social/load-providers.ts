import { InjectionToken, type Injector } from '@angular/core';
import { isNativeApp } from '../../core/device/platform';
import type { SocialProviders } from './social-providers';

/** Loads the sign-ins of the three networks for the place where the app runs. */
export const SOCIAL_PROVIDERS = new InjectionToken<
  (injector: Injector) => Promise<SocialProviders>
>('social providers', {
  factory: () => async (injector) =>
    isNativeApp()
      ? (await import('./native-providers')).nativeProviders(injector)
      : (await import('./web-providers')).webProviders(injector),
});
