import { inject, Injector, Service, type Type } from '@angular/core';
import { type Route, Router, RoutesRecognized } from '@angular/router';
import { filter, firstValueFrom } from 'rxjs';
import { SignInService } from '../account/sign-in.service';
import type { UserDetails } from '../account/user-details';
import type { ReadsAhead } from '../section';

/** While a remembered user is signed in again, the page that they open is fetched already. */
@Service()
export class PageAheadService {
  private readonly injector = inject(Injector);
  private readonly router = inject(Router);
  private readonly signIn = inject(SignInService);

  async start(): Promise<void> {
    const way = firstValueFrom(
      this.router.events.pipe(filter((event) => event instanceof RoutesRecognized)),
    );
    const record = await this.signIn.rememberedUser();
    if (!record?.user) return;
    for (let page = (await way).state.root.firstChild; page; page = page.firstChild) {
      void this.fetch(page.routeConfig, record);
    }
  }

  /** What the device holds comes first: the code that arrives keeps the processor busy. */
  private async fetch(route: Route | null, record: UserDetails): Promise<void> {
    const reader: Type<ReadsAhead> | undefined = route?.data?.['ahead'];
    if (reader) await this.injector.get(reader).readAhead(record);
    // Whoever opens the page says what failed.
    await Promise.resolve(route?.loadComponent?.()).catch(() => undefined);
  }
}
