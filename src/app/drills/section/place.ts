import { inject, type Signal, signal, type Type } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type ActivatedRouteSnapshot, NavigationEnd, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter } from 'rxjs';
import type { SportDefinition } from '../../core/sports/sport-definition';
import type { SportDefinitionsService } from '../../core/sports/sport-definitions.service';

/** What an address names of the library: a sport's folder, a category's, and a drill's page. */
export interface DrillsPlace {
  sportName?: string;
  catHypenated?: string;
  fileName?: string;
}

/** Follows the addresses below a section's page. It stands still while another section is open. */
export function injectPlace(page: () => Type<unknown>): Signal<DrillsPlace> {
  const router = inject(Router);
  const nav = inject(NavController);
  const read = () => placeBelow(router.routerState.snapshot.root, page());
  const place = signal<DrillsPlace>(read() ?? {});
  router.events
    .pipe(
      filter((event) => event instanceof NavigationEnd),
      takeUntilDestroyed(),
    )
    .subscribe(() => {
      const now = read();
      if (!now) return;
      place.set(now);
      // No page was turned: the toolkit would keep this move's direction for the next one that is.
      nav.consumeTransition();
    });
  return place.asReadonly();
}

function placeBelow(
  route: ActivatedRouteSnapshot,
  page: Type<unknown>,
  isBelow = false,
): DrillsPlace | undefined {
  const found = isBelow || route.component === page;
  if (route.firstChild) return placeBelow(route.firstChild, page, found);
  return found ? { ...route.params } : undefined;
}

/**
 * The sport that an address names: by its folder, as links of this section do, by any of its names,
 * or by the hyphenated one that the tabs use.
 */
export function sportInAddress(
  sports: SportDefinitionsService,
  name: string,
): SportDefinition | undefined {
  return (
    sports.getSportByFolderName(name) ??
    sports.getSportDefByName(name) ??
    sports.getAllSports().find(({ sportNameHypenated }) => sportNameHypenated === name)
  );
}
