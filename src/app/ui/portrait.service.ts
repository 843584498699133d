import { inject, InjectionToken, Service, type Signal, signal } from '@angular/core';
import type { Person } from '../core/records/person';
import { SETTINGS } from '../core/settings';
import { portraitAddress, type ShownPerson } from './portrait';

/** The signed-in person, as the latest user record has them. */
export const SIGNED_IN_PERSON = new InjectionToken<Signal<Person | undefined>>('signed-in person', {
  factory: () => signal(undefined),
});

@Service()
export class PortraitService {
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly signedIn = inject(SIGNED_IN_PERSON);

  /**
   * A person's portrait. Lists remember the signed-in user as they were when the list was read: a
   * picture chosen since then shows there too.
   */
  addressOf(person: ShownPerson | undefined, options: { size: number; chip?: boolean }): string {
    const user = this.signedIn();
    const own = user && Number(person?.userAccountId) === user.userAccountId;
    const picture = own && {
      portraitSrc: user.portraitSrc,
      portraitSource: user.portraitSource,
      hasProfileImage: user.hasProfileImage,
      usersDirectory: user.usersDirectory,
    };
    return portraitAddress(picture ? { ...person, ...picture } : person, {
      ...options,
      mainServer: this.mainServer,
    });
  }
}
