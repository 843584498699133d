/*
 * Shares a plan by public link, web link dialog or mail. The first path builds a title, text and
 * address and hands them to ShareService. The other paths open dialogs whose components are
 * imported only when they are needed, and sharePlan picks one of them from the value that its own
 * dialog returns. Mailing a plan first waits a limited time for a new picture and merges the
 * result into the plan, while mailing a folder goes straight to the same dialog.
 */
import { inject, Service } from '@angular/core';
import { truncate } from '../core/general-utils.service';
import { joinUrl } from '../core/http/addresses';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { InteractionType } from '../core/records/enums';
import { SETTINGS } from '../core/settings';
import { shareRunningCall } from '../core/share-running-call';
import { sleep } from '../core/timing';
import { TrendingService } from '../core/trending.service';
import type { SessionFolder } from '../folders/session-folder';
import { DuePicturesService } from '../planner/due-pictures.service';
import { OverlayService } from '../ui/modal/overlay.service';
import { NoticeService } from '../ui/notice.service';
import { ShareService } from '../ui/share/share.service';
import { sanitiseText, htmlToText } from '../ui/texts';
import { withAllFields } from './plan-record.service';
import type { PlanSummary } from './published-plan';
import type { ShareWay } from './sharing/share-session-modal.component';

/** How long sharing waits for the plan's new picture, in ms. */
const TIMEOUT_MS = 5000;

/** Opens the dialogs and menus for sharing a plan. */
@Service()
export class PlanSharingService {
  private readonly mainServer = inject(SETTINGS).mainServer;
  private readonly notices = inject(NoticeService);
  private readonly overlays = inject(OverlayService);
  private readonly pictures = inject(DuePicturesService);
  private readonly sharing = inject(ShareService);
  private readonly trending = inject(TrendingService);
  private readonly waiting = inject(LoadingOverlayService);

  /**
   * Shares the plan's public link: its own page for a library plan, else the link made by
   * publishing.
   */
  share(plan: PlanSummary): void {
    // A plan without a tier counts as -1 and so as not in the library, while tier 0 is in it.
    // Comparing for truth instead would give tier 0 plans the wrong link.
    const isInLibrary = (plan.pricingTier ?? -1) >= 0;
    // The address is replaced in a copy, so the caller's plan keeps its own publishedSessionUrl.
    this.sharePublished(
      isInLibrary ? plan : { ...plan, publishedSessionUrl: `/published/${plan.publishId}` },
    );
  }

  sharePublished(plan: PlanSummary): void {
    const title = plan.publicTitle || plan.title || '';
    // The markup is removed before the text is cut. Otherwise tags would use up part of the 60
    // characters, and a cut could fall inside a tag.
    const story = truncate(htmlToText(sanitiseText(plan.shortStory)), 60, true);
    const url = joinUrl(this.mainServer, `${plan.publishedSessionUrl}`);
    // Title "Shoot" and story "Nobody waits" give "Shoot - Nobody waits". Without a story there is
    // no dangling dash.
    const description = story ? `${title} - ${story}` : title;
    this.sharing.shareWithOptions({ title, description, url }, { url }, () => {
      const { sportCodeId = -1, sessionEntityId } = plan;
      this.trending.record(sportCodeId, sessionEntityId, 'SESSION', InteractionType.shared);
      this.notices.show('fas-share', 'drill.intModal.shared');
    });
  }

  /** Asks how to share the plan, then opens the dialog for that way. */
  readonly sharePlan = shareRunningCall((plan: PlanSummary) => this.askHow(plan));

  private async askHow(plan: PlanSummary): Promise<void> {
    const { ShareSessionModalComponent } = await import('./sharing/share-session-modal.component');
    const { data } = await this.overlays.open<ShareWay>({
      component: ShareSessionModalComponent,
      cssClass: 'share-session-modal',
      htmlAttributes: { 'aria-label': 'Share Options' },
    });
    // Any other value ends here without a second dialog.
    if (data === 'web') await this.publishWeb(plan);
    else if (data === 'mail') await this.mail(plan);
  }

  readonly publishWeb = shareRunningCall((plan: PlanSummary) => this.openLink(plan));

  private async openLink({ sessionEntityId }: PlanSummary): Promise<void> {
    const { PublishWebComponent } = await import('./sharing/publish-web.component');
    await this.overlays.open({
      component: PublishWebComponent,
      componentProps: { sessionEntityId },
      cssClass: 'publishWeb',
      htmlAttributes: { 'aria-label': 'Share Web Link' },
    });
  }

  async mail(plan: PlanSummary): Promise<void> {
    // The editor makes the picture only when it closes. Without sections, the saved plan is drawn.
    const { directory, sessionEntityId } = plan;
    const saved = withAllFields({ directory, sessionEntityId });
    // After 5000 ms the sleep wins and the mail goes on without a new picture. The race does not
    // cancel the drawing, but its late result is no longer used.
    const latest = await this.waiting.duringUnlessLeft(() =>
      Promise.race([this.pictures.make(saved), sleep(TIMEOUT_MS)]),
    );
    // This must come before the spread below, which would copy the letters of "left" into the plan
    // as fields.
    if (latest === 'left') return;
    // The fields of latest come last, so they replace those of the plan.
    await this.openMail({ currentSession: { ...plan, ...latest } }, 'Share Session');
  }

  async mailFolder(folder: SessionFolder): Promise<void> {
    await this.openMail({ forFolder: true, folder }, 'Share Folder');
  }

  /**
   * Plans and folders both pass through this one wrapped function.
   */
  private readonly openMail = shareRunningCall((props: object, name: string) =>
    this.openMailDialog(props, name),
  );

  private async openMailDialog(componentProps: object, name: string): Promise<void> {
    const { MailMyTeamComponent } = await import('./sharing/mail-my-team.component');
    await this.overlays.open({
      component: MailMyTeamComponent,
      componentProps: { ...componentProps },
      cssClass: 'publishWeb',
      htmlAttributes: { 'aria-label': name },
    });
  }
}
