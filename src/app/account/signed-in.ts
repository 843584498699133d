import { computed, inject, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { UserAccountService } from './user-account.service';
import type { UserDetails } from './user-details';
import type { Person } from '../core/records/person';
import type { Sport } from '../core/sports/sport-definition';

/** The signed-in record for a template; it is edited in place and published again. */
export function injectUser(): Signal<UserDetails> {
  return toSignal(inject(UserAccountService).loggedInUser, {
    requireSync: true,
    equal: () => false,
  });
}

/** The signed-in person alone, for what shows portraits. */
export function signedInPerson(): Signal<Person | undefined> {
  const user = injectUser();
  return computed(() => user().user, { equal: () => false });
}

/** The current sport; the empty record until one is chosen. */
export function injectSport(): Signal<Sport> {
  return toSignal(inject(UserAccountService).sportService.currentSport, { requireSync: true });
}
