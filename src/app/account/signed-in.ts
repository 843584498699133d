import { computed, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Person } from '../core/records/person';
import type { Sport } from '../core/sports/sport-definition';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';

/**
 * Returns the signed-in user's record for templates. The signal updates after each edit, although
 * the object stays the same.
 */
export function injectUser(): Signal<UserDetails> {
  return toSignal(inject(UserAccountService).loggedInUser, {
    requireSync: true,
    equal: () => false,
  });
}

/** Returns only the signed-in person, for portraits. */
export function signedInPerson(): Signal<Person | undefined> {
  const user = injectUser();
  return computed(() => user().user, { equal: () => false });
}

/** Returns the current sport; an empty record until one is chosen. */
export function injectSport(): Signal<Sport> {
  return toSignal(inject(UserAccountService).sportService.currentSport, { requireSync: true });
}
