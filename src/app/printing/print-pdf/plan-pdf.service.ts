import { inject, Service } from '@angular/core';
import { catchError, filter, firstValueFrom, map, of, timeout } from 'rxjs';
import { SignInService } from '../../account/sign-in.service';
import { UserAccountService } from '../../account/user-account.service';
import type { UserDetails } from '../../account/user-details';
import { ApiService } from '../../core/api.service';
import { joinUrl } from '../../core/http/addresses';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { readSavedPlan } from '../../plan/plan-wire';
import { knownPublishId, publishedAddress, publishIdIn } from '../../plan/published-link';
import type { SessionEntityBean } from '../../plan/session-plan';

/** Longest wait for the plan's public link, in ms. After that, the plan is printed without it. */
const LINK_TIMEOUT_MS = 10_000;

/**
 * Loads plans and prints them as PDF documents. The PDF library and fonts load when the first plan
 * is printed.
 */
@Service()
export class PlanPdfService {
  private readonly api = inject(ApiService);
  private readonly settings = inject(SETTINGS);
  private readonly thumbnails = inject(ThumbnailService);
  private readonly account = inject(UserAccountService);
  private readonly signIn = inject(SignInService);

  /** Loads the whole plan; rejects if the user may not see it or it doesn't exist. */
  async loadPlan(id: number): Promise<SessionEntityBean> {
    const address = `${this.settings.mainServer}/drills/Planner/Open.do`;
    // Read the reply as text, because only then a lost session is noticed and renewed.
    const plan = readSavedPlan(await firstValueFrom(this.api.getKvText(address, { seId: id })));
    if (!plan) throw new Error('The server sent no plan.');
    return plan;
  }

  /** Returns a plan as a PDF document. Calls `waiting` when only its pictures are still loading. */
  async print(plan: SessionEntityBean, waiting: () => void): Promise<Uint8Array<ArrayBuffer>> {
    const writer = import('./writer');
    const link = this.linkTo(plan);
    const groupIcon = this.groupIcon();
    const { buildPdf, drawLetters, getRequiredFiles, loadPicture } = await writer;
    const files = await getRequiredFiles();
    return buildPdf(plan, {
      files,
      link: await link,
      groupIcon: await groupIcon,
      hosts: this.settings,
      // Not the page's language, which the browser changes when it translates the page.
      language: 'en',
      drillPicture: (drill) => this.thumbnails.buildImageUrl(drill),
      drawLetters,
      loadPicture,
      waiting,
    });
  }

  /** Returns a PDF that contains only a message. */
  async printError(message: string): Promise<Uint8Array<ArrayBuffer>> {
    const { errorPdf, getRequiredFiles } = await import('./writer');
    return errorPdf(message, await getRequiredFiles());
  }

  /** Returns the plan's public link, for which the plan is published if necessary. */
  private async linkTo(plan: SessionEntityBean): Promise<string | undefined> {
    const id = knownPublishId(plan) ?? (await this.publish(plan.sessionEntityId));
    return id && publishedAddress(this.settings.mainServer, id);
  }

  private publish(id: number): Promise<string | undefined> {
    const address = `${this.settings.mainServer}/drills/PublishSession.do`;
    const reply = this.api.getKvText(address, { seId: id }, { page: true });
    return firstValueFrom(
      reply.pipe(
        timeout(LINK_TIMEOUT_MS),
        map(publishIdIn),
        catchError(() => of(undefined)),
      ),
    );
  }

  /** Returns the address of the icon of the coach's group, club or school. */
  private async groupIcon(): Promise<string | undefined> {
    const groups = (await this.user())?.voucherGroups ?? [];
    const path = groups.find((group) => group.groupIcon || group.sponsorIcon)?.groupIcon;
    return path && joinUrl(this.settings.mainServer, path);
  }

  /** Returns the signed-in user, who isn't known yet if the app was started to print a plan. */
  private async user(): Promise<UserDetails | undefined> {
    await firstValueFrom(this.account.loggingIn.pipe(filter((state) => state === 'no')));
    const known = this.account.currentUser();
    return known.user ? known : (await this.signIn.readUser(false)).record;
  }
}
