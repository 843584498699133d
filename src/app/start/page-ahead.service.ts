import { inject, Injector, Service, type Type } from '@angular/core';
import { NavigationEnd, type Route, Router, RoutesRecognized } from '@angular/router';
import { filter, firstValueFrom, take, takeUntil } from 'rxjs';
import { SignInService } from '../account/sign-in.service';
import { UserAccountService } from '../account/user-account.service';
import type { UserDetails } from '../account/user-details';
import type { ReadsAhead } from '../section';

/** Loads the code and data of the first page early, while the user is still being signed in. */
@Service()
export class PageAheadService {
  private readonly account = inject(UserAccountService);
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly signIn = inject(SignInService);

  async start(): Promise<void> {
    const way = firstValueFrom(
      this.router.events.pipe(filter((event) => event instanceof RoutesRecognized)),
    );
    const record = await this.signIn.rememberedUser();
    if (!record?.user && !isInFrame(location.pathname)) return;
    for (let page = (await way).state.root.firstChild; page; page = page.firstChild) {
      void this.fetch(page.routeConfig, record);
    }
  }

  /** Reads stored data first, because running the code that arrives keeps the processor busy. */
  private async fetch(route: Route | null, record: UserDetails | undefined): Promise<void> {
    const type: Type<ReadsAhead> | undefined = route?.data?.['ahead'];
    const reader = type && this.injector.get(type);
    if (record?.user) await reader?.readAhead(record);
    else if (reader) this.askWith(reader);
    await fetchCode(route);
  }

  /**
   * Requests the page's data as soon as the user is known, unless another page has opened by then.
   */
  private askWith(reader: ReadsAhead): void {
    const arrival = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    this.account.loggedInUser
      .pipe(
        filter(({ user }) => !!user),
        take(1),
        takeUntil(arrival),
      )
      .subscribe((record) => reader.askAhead(record));
  }
}

/** Returns whether the address is only for signed-in users. */
export const isInFrame = (path: string): boolean => /^\/(kv\/)?app\//.test(path);

/** Ignores errors, because the router loads the page again and reports them. */
async function fetchCode(route: Route | null | undefined): Promise<void> {
  await Promise.resolve(route?.loadComponent?.()).catch(() => undefined);
}
