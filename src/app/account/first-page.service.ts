import { inject, Service, signal } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, race, switchMap, take, timer } from 'rxjs';
import { idle, pause } from '../core/pause';
import { UserAccountService } from './user-account.service';

/** Once the way to it has ended, a page draws what it opens with; ms. */
const HEAD_START = 500;
/** Not every sign-in leads to another page; ms. */
const LONGEST_WAY = 3000;
const LONGEST_WORK = 1000;

/** What surrounds the first page of a signed-in user, and what nobody sees at once, comes after it. */
@Service()
export class FirstPageService {
  private readonly account = inject(UserAccountService);
  private readonly router = inject(Router);
  private readonly stands = signal(false);
  readonly isThere = this.stands.asReadonly();

  constructor() {
    void this.giveHeadStart();
  }

  private async giveHeadStart(): Promise<void> {
    const arrival = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    await firstValueFrom(
      this.account.loggedInUser.pipe(
        filter(({ user }) => !!user?.userAccountId),
        take(1),
        switchMap(() => race(arrival, timer(LONGEST_WAY))),
      ),
    );
    await pause(HEAD_START);
    await idle(LONGEST_WORK);
    this.stands.set(true);
  }
}
