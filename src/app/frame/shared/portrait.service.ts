import { inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserAccountService } from '../../account/user-account.service';
import { SETTINGS } from '../../core/settings';
import { portraitAddress, type ShownPerson } from './portrait';

@Service()
export class PortraitService {
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly signedIn = toSignal(inject(UserAccountService).loggedInUser, {
    requireSync: true,
    equal: () => false, // edited in place and published again
  });

  /**
   * A person's portrait. Lists remember the signed-in user as they were when the list was read: a
   * picture chosen since then shows there too.
   */
  addressOf(person: ShownPerson | undefined, options: { size: number; chip?: boolean }): string {
    const { user } = this.signedIn();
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
