import { inject, Service } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { RouterService } from '../account/router.service';
import { SportChoiceService } from '../account/sport-choice.service';
import { ApiService } from '../core/api.service';
import { watchDeepLinks } from '../core/device/deep-links';
import { QueryParametersService } from '../core/query-parameters.service';
import { SETTINGS } from '../core/settings';
import { SportDefinitionsService } from '../core/sports/sport-definitions.service';
import { BackNavigationService } from '../ui/back-navigation.service';
import { pageOfMailedPlan, routeOfSitePage, sharedDrawing } from './site-pages';

/** Opens links to the web site in the phone app. */
@Service()
export class UniversalLinksService {
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly parameters = inject(QueryParametersService);
  private readonly router = inject(RouterService);
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly backNavigation = inject(BackNavigationService);

  initDynamicLinks(): void {
    watchDeepLinks((url) => void this.routeKvUrl(url));
  }

  /** Opens the app's page for the link, and selects the sport in its path. */
  async routeKvUrl(url: string | undefined): Promise<void> {
    if (!url) return;
    if (url.includes('?')) this.parameters.setOpenParams(url);
    const isLatest = this.backNavigation.beginJump();
    const drawing = sharedDrawing(url);
    const address =
      drawing === undefined
        ? (pageOfMailedPlan(url) ?? url.split('?')[0])
        : await this.pageOfDrawing(drawing);
    const path = pathOf(address, this.settings.siteDomain);
    const sport = await this.sports.snifSport(path);
    if (!isLatest()) return;
    const isOwnPage = /answers\/(open|Support)|^(\/kv)?\/app\//.test(path);
    if (!sport && drawing === undefined && !isOwnPage) return;
    if (sport) void this.sportChoice.setSport(sport.sportCodeId);
    const route = routeOfSitePage(path);
    if (route) await this.router.ensureOpenRouting(route);
  }

  /**
   * Returns the address of a shared drawing in the app. Its sport comes from the server, because
   * the link doesn't contain it. For a drawing that is no longer public, the page of the community
   * says so.
   */
  private async pageOfDrawing(id: string): Promise<string> {
    const request = this.api.getKv<{ sportCodeId?: number } | null>(
      `${this.settings.productionServer}/drills/OCB.do`,
      { id, fw: 'js' },
    );
    const drawing = await firstValueFrom(request).catch(() => null);
    await firstValueFrom(this.sports.didLoad.pipe(filter(Boolean)));
    const folder = drawing?.sportCodeId && this.sports.getFolderById(drawing.sportCodeId);
    return `/app/community/${folder || 'x'}/${encodeURIComponent(id)}`;
  }
}

function pathOf(address: string, domain: string): string {
  const start = domain ? address.indexOf(domain) : -1;
  return start < 0 ? address : address.slice(start + domain.length);
}
