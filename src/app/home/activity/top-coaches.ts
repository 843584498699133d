/*
 * Loads the top coaches again whenever the sport's code changes and adds the pinned coach to the
 * reply. Each call creates its own signal and effect, which need an injection context.
 */
import { computed, effect, inject, type Signal, signal } from '@angular/core';
import { catchError, map, of } from 'rxjs';
import { injectSport } from '../../account/signed-in';
import { ApiService } from '../../core/api.service';
import type { Person } from '../../core/records/person';
import { SETTINGS } from '../../core/settings';
import { withPinned } from './pinned-coach';

/** Returns the top coaches of the current sport; empty until they are loaded. */
export function injectTopCoaches(): Signal<readonly Person[]> {
  const api = inject(ApiService);
  const { pinnedTopCoaches } = inject(SETTINGS);
  const current = injectSport();
  // Narrowed to the code, so other changes to the sport don't cause a new request.
  const code = computed(() => current().sportCodeId);
  const coaches = signal<readonly Person[]>([]);
  effect((onCleanup) => {
    const sport = code();
    // Removes the previous sport's coaches at once, also if no sport follows.
    coaches.set([]);
    if (!sport) return;
    const request = api
      .getKv<{ topCoaches?: Person[] } | null>(
        'drills/TopCoaches.do',
        { sportCodeId: sport },
        { ttl: 300 },
      )
      .pipe(
        map((reply) => reply?.topCoaches ?? []),
        catchError(() => of([])),
      )
      .subscribe((list) => coaches.set(withPinned(list, pinnedTopCoaches[sport])));
    // Without this, a slow reply for the previous sport could overwrite the new coaches.
    onCleanup(() => request.unsubscribe());
  });
  return coaches.asReadonly();
}
