import { inject, Service } from '@angular/core';
import { SportChoiceService } from '../account/sport-choice.service';
import { watchDeepLinks } from '../core/device/deep-links';
import { QueryParametersService } from '../core/query-parameters.service';
import { RouterService } from '../core/router.service';
import { SETTINGS } from '../core/settings';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';

/** Follows web addresses of the main site that open the phone app. */
@Service()
export class UniversalLinksService {
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly parameters = inject(QueryParametersService);
  private readonly router = inject(RouterService);
  private readonly siteDomain = inject(SETTINGS).siteDomain;

  initDynamicLinks(): void {
    watchDeepLinks((url) => void this.routeKvUrl(url));
  }

  /** Opens the app's page of the same path, in the sport that the path names. */
  async routeKvUrl(url: string | undefined): Promise<void> {
    if (!url) return;
    if (url.includes('?')) this.parameters.setOpenParams(url);
    const path = pathOf(url.split('?')[0], this.siteDomain);
    const sport = await this.sports.snifSport(path);
    if (!sport && !path.includes('answers/open')) return;
    if (sport) void this.sportChoice.setSport(sport.sportCodeId);
    // The main site serves the web app below "/kv/".
    const route = path.replace(/^\/kv\//, '/');
    if (route) await this.router.ensureOpenRouting(route);
  }
}

function pathOf(address: string, domain: string): string {
  const start = domain ? address.indexOf(domain) : -1;
  return start < 0 ? address : address.slice(start + domain.length);
}
