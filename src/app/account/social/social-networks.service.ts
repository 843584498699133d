import { inject, Injector, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { isNativeApp } from '../../core/device/platform';
import { hasSocialPlugin } from '../../core/device/social-plugins';
import { loadOnce } from '../../core/load-once';
import { SETTINGS } from '../../core/settings';
import { SOCIAL_PROVIDERS } from './load-providers';
import type { SocialNetwork } from './social-identity';
import type { SocialProvider } from './social-providers';

/** Knows which social networks work here, and loads their sign-ins. */
@Service()
export class SocialNetworks {
  private readonly alerts = inject(AlertService);
  private readonly injector = inject(Injector);
  private readonly loadProviders = inject(SOCIAL_PROVIDERS);
  private readonly settings = inject(SETTINGS);
  private readonly providers = loadOnce(() => this.loadProviders(this.injector));

  /** Whether a network's sign-in can work here. */
  offers(network: SocialNetwork): boolean {
    if (isNativeApp()) return hasSocialPlugin(network);
    const { googleClientId, facebookAppId, appleServiceId } = this.settings;
    return !!{ google: googleClientId, facebook: facebookAppId, apple: appleServiceId }[network];
  }

  /** Loads the sign-ins that a page offers before the user taps on one. */
  async prepare(networks: SocialNetwork[]): Promise<void> {
    for (const network of networks) {
      await this.provider(network)
        .then((provider) => provider.prepare?.())
        .catch((error) => console.log('No sign-in by', network, error));
    }
  }

  async provider(network: SocialNetwork): Promise<SocialProvider> {
    return (await this.providers())[network];
  }

  /** Signs out at Google, so that the next person on this phone is asked for an account. */
  async signOut(): Promise<void> {
    // In a browser, Google asks for an account each time.
    if (!isNativeApp()) return;
    try {
      const google = await this.provider('google');
      await google.prepare?.();
      await google.signOut?.();
    } catch (error) {
      console.log('Still signed in at a network', error);
    }
  }

  /** Returns whether a network accepts this page's address; shows a message if it doesn't. */
  async isKnownAt(network: 'google' | 'facebook'): Promise<boolean> {
    const { origin } = location;
    const origins = this.settings[`${network}Origins`];
    if (isNativeApp() || !origins.length || origins.some((one) => origin.includes(one))) {
      return true;
    }
    await this.alerts.say(`Only: ${origins.join()}`, 'Sign in will fail');
    return false;
  }
}
