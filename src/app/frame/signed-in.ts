import { inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import type { Sport } from './sections';

/** The signed-in record for a template; it is edited in place and published again. */
export function injectUser(): Signal<UserDetails> {
  return toSignal(inject(UserAccountService).loggedInUser, {
    requireSync: true,
    equal: () => false,
  });
}

/** The current sport; the empty record until one is chosen. */
export function injectSport(): Signal<Sport> {
  return toSignal(inject(UserAccountService).sportService.currentSport, { requireSync: true });
}
