import { inject, Injector, Service } from '@angular/core';
import { AlertService } from '../../core/alert.service';
import { isNativeApp } from '../../core/device/platform';
import { hasSocialPlugin } from '../../core/device/social-plugins';
import { SETTINGS } from '../../core/settings';
import { SOCIAL_PROVIDERS } from './load-providers';
import type { SocialNetwork } from './social-identity';
import type { SocialProvider } from './social-providers';

/** Knows which networks can sign people in here, and loads their own sign-ins. */
@Service()
export class SocialNetworks {
  private readonly alerts = inject(AlertService);
  private readonly injector = inject(Injector);
  private readonly loadProviders = inject(SOCIAL_PROVIDERS);
  private readonly settings = inject(SETTINGS);
  private providers: ReturnType<typeof this.loadProviders> | undefined;

  /** Whether a network's sign-in can work here. */
  offers(network: SocialNetwork): boolean {
    if (isNativeApp()) return hasSocialPlugin(network);
    const { googleClientId, facebookAppId, appleServiceId } = this.settings;
    return !!{ google: googleClientId, facebook: facebookAppId, apple: appleServiceId }[network];
  }

  /** Loads the sign-ins that a page offers, before anybody taps on them. */
  async prepare(networks: SocialNetwork[]): Promise<void> {
    for (const network of networks) {
      await this.provider(network)
        .then((provider) => provider.prepare?.())
        .catch((error) => console.log('No sign-in by', network, error));
    }
  }

  async provider(network: SocialNetwork): Promise<SocialProvider> {
    this.providers ??= this.loadProviders(this.injector);
    return (await this.providers)[network];
  }

  /** Ends the networks' own sign-in, so that the next person on this phone is asked. */
  async signOut(): Promise<void> {
    // A phone remembers it over a restart of the app; a browser's page knows of its own alone.
    if (!this.providers && !isNativeApp()) return;
    try {
      const google = await this.provider('google');
      await google.prepare?.();
      await google.signOut?.();
    } catch (error) {
      console.log('Still signed in at a network', error);
    }
  }

  /** Whether a network knows this page's address; the user is told where it does not. */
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
