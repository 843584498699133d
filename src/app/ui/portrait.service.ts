import { inject, InjectionToken, Service, type Signal, signal } from '@angular/core';
import type { Person } from '../core/records/person';
import { SETTINGS } from '../core/settings';
import { portraitAddress, type ShownPerson } from './portrait';

/** The signed-in user, from the latest user record. */
export const SIGNED_IN_PERSON = new InjectionToken<Signal<Person | undefined>>('signed-in person', {
  factory: () => signal(undefined),
});

@Service()
export class PortraitService {
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly signedIn = inject(SIGNED_IN_PERSON);

  /**
   * Returns the address of a person's portrait. For the signed-in user it is always the latest one,
   * because lists may still hold an older one.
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
