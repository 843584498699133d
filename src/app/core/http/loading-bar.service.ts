import type { HttpInterceptorFn } from '@angular/common/http';
import { computed, inject, Service, signal } from '@angular/core';
import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  type Router,
} from '@angular/router';
import { finalize } from 'rxjs';

/** Counts what the app waits for: requests and navigations. The bar shows while there is any. */
@Service()
export class LoadingBarService {
  private readonly running = signal(0);
  readonly loading = computed(() => this.running() > 0);

  start(): void {
    this.running.update((count) => count + 1);
  }

  end(): void {
    this.running.update((count) => Math.max(0, count - 1));
  }

  followNavigation(router: Router): void {
    let navigating = false;
    router.events.subscribe((event) => {
      const ended =
        event instanceof NavigationEnd ||
        event instanceof NavigationCancel ||
        event instanceof NavigationError;
      if (event instanceof NavigationStart && !navigating) this.start();
      else if (ended && navigating) this.end();
      else return;
      navigating = !ended;
    });
  }
}

const QUIET = 'ignoreLoadingBar';

/** Runs the bar for every request that does not ask for quiet. */
export const loadingBarInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.headers.has(QUIET))
    return next(request.clone({ headers: request.headers.delete(QUIET) }));
  const bar = inject(LoadingBarService);
  bar.start();
  return next(request).pipe(finalize(() => bar.end()));
};
