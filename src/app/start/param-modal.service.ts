import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { NavWithParamsService } from '../core/nav-with-params.service';
import { RelatedNavModalService } from '../frame/related/related-nav-modal.service';

/** Opens a user's profile over the page whenever the address names one. */
@Service()
export class ParamModalService {
  private readonly router = inject(Router);
  private readonly related = inject(RelatedNavModalService);
  private readonly navigation = inject(NavWithParamsService);

  setup(): void {
    this.router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) void this.openProfile(event.urlAfterRedirects);
    });
  }

  private async openProfile(address: string): Promise<void> {
    if (!/[?&]profile/.test(address)) return;
    const inputs = profileInputs(
      Number(this.router.parseUrl(address).queryParams['profile']),
      this.navigation.lastNavParams,
    );
    const { SectionPlaceholderComponent } =
      await import('../frame/section-placeholder/section-placeholder.component');
    await this.related.show(SectionPlaceholderComponent, { ...inputs });
  }
}

interface ProfileInputs {
  user?: { userAccountId: number };
}

/** The record handed over with the navigation, unless the address names somebody else. */
export function profileInputs(
  id: number,
  handedOver: ProfileInputs | undefined,
): ProfileInputs | undefined {
  if (!id || Number(handedOver?.user?.userAccountId) === id) return handedOver;
  return { user: { userAccountId: id } };
}
