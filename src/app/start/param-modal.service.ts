import { Location } from '@angular/common';
import { inject, Service } from '@angular/core';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, map, startWith } from 'rxjs';
import { AskModalService } from '../answers/ask-question/ask-modal.service';
import { AppPlatformLocation } from '../core/app-platform-location';
import { NavWithParamsService } from '../core/nav-with-params.service';
import { QueryParametersService } from '../core/query-parameters.service';
import { FRAME_SECTIONS } from '../frame/sections';
import { withoutProfile } from '../frame/tabs/select-tab';
import { RelatedNavModalService } from '../ui/related/related-nav-modal.service';

/**
 * Opens what the address asks for over the page: a user's profile, or the form for a new question.
 */
@Service()
export class ParamModalService {
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly location = inject(Location);
  private readonly router = inject(Router);
  private readonly related = inject(RelatedNavModalService);
  private readonly navigation = inject(NavWithParamsService);
  private readonly parameters = inject(QueryParametersService);
  private readonly asking = inject(AskModalService);
  private readonly pages = inject(FRAME_SECTIONS).pages;

  setup(): void {
    void this.openQuestion();
    const { router } = this;
    // Start with the current address, because the first page may already be open.
    router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        map((event) => event.urlAfterRedirects),
        startWith(router.url),
      )
      .subscribe((address) => void this.openProfile(address, withoutProfile(address)));
    this.navigation.changed.subscribe(
      ({ address, before }) => void this.openProfile(address, before),
    );
  }

  /**
   * Opens the question form for links from e-mails. The texts stay encoded, because the form
   * decodes them.
   */
  private async openQuestion(): Promise<void> {
    const given = this.parameters.openQueryParams?.filter(({ name }) => isForQuestion(`${name}`));
    const textOf = (wanted: string): string | undefined => {
      const found = given?.find(({ name }) => name === wanted);
      return found?.value ? String(found.value) : undefined;
    };
    const texts = { answerTitle: textOf('answerTitle'), answerMessage: textOf('answerMessage') };
    if (!texts.answerTitle && !texts.answerMessage) return;
    this.parameters.openQueryParams = this.parameters.openQueryParams?.filter(
      (one) => !given?.includes(one),
    );
    const opened = this.router.events.pipe(filter((one) => one instanceof NavigationEnd));
    if (!this.router.navigated) await firstValueFrom(opened);
    // Otherwise each reload would begin the question again. After a sign-in, the page of the link is
    // only about to open.
    const tidying = opened
      .pipe(startWith(undefined))
      .subscribe(() => this.platformLocation.show(withoutQuestion(this.location.path(true))));
    await this.asking.open(texts);
    tidying.unsubscribe();
  }

  /** `before` is the address to return to when the profile is closed. */
  private async openProfile(address: string, before: string): Promise<void> {
    if (!hasProfile(address)) return;
    const id = Number(this.router.parseUrl(address).queryParams['profile']);
    const page = await this.pages.ownProfile?.();
    if (!page) return;
    await this.related.show(page, { ...profileInputs(id, this.navigation.lastNavParams) });
    await this.related.whenClosed();
    // Another page may have opened meanwhile. The address before a second profile is the first one's.
    if (hasProfile(this.location.path()) && !hasProfile(before)) this.platformLocation.show(before);
  }
}

const isForQuestion = (name: string): boolean => ['answerTitle', 'answerMessage'].includes(name);

/** Returns the address without the parameters that open the form for a question. */
function withoutQuestion(address: string): string {
  const [, path, query = '', fragment = ''] = /^([^?#]*)\??([^#]*)(.*)$/.exec(address) ?? [];
  const rest = query.split('&').filter((part) => part && !isForQuestion(part.split('=')[0]));
  return `${path}${rest.length ? `?${rest.join('&')}` : ''}${fragment}`;
}

const hasProfile = (address: string): boolean => /[?&]profile/.test(address);

interface ProfileInputs {
  user?: { userAccountId: number; fullName?: string };
}

/**
 * Returns the record passed along with the navigation, unless the address has another user's id.
 */
export function profileInputs(
  id: number,
  handedOver: ProfileInputs | undefined,
): ProfileInputs | undefined {
  if (!id || Number(handedOver?.user?.userAccountId) === id) return handedOver;
  return { user: { userAccountId: id } };
}
