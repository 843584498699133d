import { HttpContextToken, type HttpInterceptorFn } from '@angular/common/http';
import { computed, inject, Service, signal } from '@angular/core';
import {
  NavigationCancel,
  NavigationEnd,
  NavigationError,
  NavigationStart,
  type Router,
} from '@angular/router';
import { finalize } from 'rxjs';
import { partsWanted } from '../import-part';

/**
 * Counts running requests and navigations. The loading bar shows while there are any, and while a part
 * of the app loads that the user has asked for.
 */
@Service()
export class LoadingBarService {
  private readonly running = signal(0);
  readonly loading = computed(() => this.running() + partsWanted() > 0);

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
/** True if the sender handles a failure itself, so that the user sees no other message. */
export const IS_QUIET = new HttpContextToken(() => false);

/** Shows the bar during every request that isn't marked as quiet. */
export const loadingBarInterceptor: HttpInterceptorFn = (request, next) => {
  if (request.headers.has(QUIET)) {
    const context = request.context.set(IS_QUIET, true);
    return next(request.clone({ headers: request.headers.delete(QUIET), context }));
  }
  const bar = inject(LoadingBarService);
  bar.start();
  return next(request).pipe(finalize(() => bar.end()));
};
