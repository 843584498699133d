import {
  inject,
  linkedSignal,
  type Signal,
  signal,
  type Type,
  type WritableSignal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type ActivatedRouteSnapshot,
  NavigationEnd,
  NavigationSkipped,
  type Params,
  Router,
} from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, map, type Observable } from 'rxjs';

/**
 * Emits the address each time the user comes to one. The router skips the address that it opened
 * last, but what is named there may have been closed since.
 */
export function injectNavigations(): Observable<string> {
  const router = inject(Router);
  return router.events.pipe(
    filter((event) => event instanceof NavigationEnd || event instanceof NavigationSkipped),
    map(() => router.url),
    takeUntilDestroyed(),
  );
}

/**
 * Returns the route parameters below a section's page, for a section that shows all its addresses
 * on one page. They stay the same while another section is open.
 */
export function injectRouteParams<Params extends object>(
  page: () => Type<unknown>,
): Signal<Params> {
  const router = inject(Router);
  const nav = inject(NavController);
  const read = () => paramsBelow(router.routerState.snapshot.root, page()) as Params | undefined;
  const params = signal<Params>(read() ?? ({} as Params));
  injectNavigations().subscribe(() => {
    const now = read();
    if (!now) return;
    params.set(now);
    // The page stays, so Ionic would use this direction for the next change of page.
    nav.consumeTransition();
  });
  return params.asReadonly();
}

/**
 * Returns the item that the address names: a new object each time it is to be opened. Set it to
 * undefined when the item is closed, because the route still names it. The same address then opens
 * it again, but returning from another section doesn't.
 */
export function namedItem<Params>(
  params: Signal<Params>,
  idIn: (params: Params) => string | undefined,
): WritableSignal<{ id: string } | undefined> {
  return linkedSignal<Params, { id: string } | undefined>({
    source: params,
    computation: (now, before) => {
      const id = idIn(now);
      return id === before?.value?.id ? before?.value : id ? { id } : undefined;
    },
  });
}

function paramsBelow(
  route: ActivatedRouteSnapshot,
  page: Type<unknown>,
  isBelow = false,
): Params | undefined {
  const found = isBelow || route.component === page;
  if (route.firstChild) return paramsBelow(route.firstChild, page, found);
  return found ? { ...route.params } : undefined;
}
