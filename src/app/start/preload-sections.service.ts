import { inject, Service } from '@angular/core';
import type { PreloadingStrategy, Route } from '@angular/router';
import { catchError, type Observable, of, switchMap, timer } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';

/** Leaves the network to the first page; ms. */
const HEAD_START = 3000;

/** Fetches the sections beforehand for signed-in users: pitches often have no network. */
@Service()
export class PreloadSectionsService implements PreloadingStrategy {
  private readonly account = inject(UserAccountService);

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    const { connection } = navigator as { connection?: { saveData?: boolean } };
    const isWorthIt = !!this.account.currentUser().user?.userAccountId && !connection?.saveData;
    if (!isWorthIt) return of(undefined);
    return timer(HEAD_START).pipe(
      switchMap(load),
      catchError(() => of(undefined)),
    );
  }
}
