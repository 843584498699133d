import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { NgTemplateOutlet } from '@angular/common';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../account/signed-in';
import { ApiService } from '../../core/api.service';
import type { Person } from '../../core/records/person';
import { WaitingDraftsService } from '../../drills/drill-page/waiting-drafts.service';
import { CounterService } from '../../engagement/counter.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import type { InteractionNotification } from '../../notifications/interaction-notification';
import { NotificationItemComponent } from '../../notifications/notification-item.component';
import { CommunityProfileComponent } from '../../ui/cards/community-profile.component';
import { SessionThumbComponent } from '../../ui/cards/session-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { ScrollVanishDirective } from '../../ui/directives/scroll-vanish.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { CapitalizeWordsPipe } from '../../ui/pipes/capitalize-words.pipe';
import { CleanTextPipe } from '../../ui/pipes/clean-text.pipe';
import type { MoreProps, SlideRenderedEvent } from '../../viewer/content-item';
import { reportSlide } from '../../viewer/report-slide';
import { PlanRecordService } from '../plan-record.service';
import { PlanSharingService } from '../plan-sharing.service';
import { PlansService, type Ratings } from '../plans.service';
import type { PlanSummary, SessionRating } from '../published-plan';
import { PlanActionsService } from './plan-actions.service';
import { SessionCommentsComponent } from './session-comments.component';
import { StarLevelsComponent } from './star-levels.component';
import { amongOwn, buttonsFor, isNarrowPage, isOwnPlan, wayOut } from './summary-rules';

/** The page of one plan: what it is about, what others think of it, and the ways to open it. */
@Component({
  selector: 'app-session-summary',
  imports: [
    CapitalizeWordsPipe,
    CleanTextPipe,
    CommunityProfileComponent,
    IconComponent,
    IonContent,
    NgTemplateOutlet,
    NotificationItemComponent,
    PageMessageComponent,
    ScrollVanishDirective,
    SessionCommentsComponent,
    SessionThumbComponent,
    StarLevelsComponent,
    StarRowComponent,
    TranslatePipe,
  ],
  // Keys and screen readers pass over the slides beside the shown one.
  host: { '[inert]': '!render()' },
  templateUrl: './session-summary.component.html',
  styleUrl: './session-summary.component.scss',
})
export class SessionSummaryComponent {
  private readonly api = inject(ApiService);
  private readonly counter = inject(CounterService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly plans = inject(PlansService);
  private readonly records = inject(PlanRecordService);
  protected readonly actions = inject(PlanActionsService);
  protected readonly drafts = inject(WaitingDraftsService);
  protected readonly footer = inject(FooterNavService);
  protected readonly sharing = inject(PlanSharingService);

  readonly session = input<PlanSummary>();
  readonly moreProps = input<MoreProps>();
  /** The notification through which the reader came here. */
  readonly not = input<InteractionNotification>();
  /** The slide in view: it alone loads and reports. */
  readonly render = input(true);
  readonly inVScroller = input(false);
  readonly slideRendered = output<SlideRenderedEvent>();

  protected readonly props = computed((): MoreProps => this.moreProps() ?? {});
  /** The plan as the opener has it, then the whole one. */
  protected readonly plan = linkedSignal(() => withTitle(this.session()));
  private readonly userRecord = injectUser();
  protected readonly user = computed(() => this.userRecord().user, { equal: () => false });
  protected readonly isStaff = computed(() => !!this.user()?.adminAccess);
  protected readonly isOwner = computed(() => {
    const plan = this.plan();
    return !!plan && isOwnPlan(plan, this.user());
  });
  protected readonly isMobile = signal(false);
  protected readonly buttons = computed(() =>
    buttonsFor(this.plan()!, this.props(), this.user(), this.isMobile()),
  );
  protected readonly way = computed(() => wayOut(this.props()));
  /** Its pages lie on their side. */
  protected readonly isLandscape = computed(() => /landscape/i.test(this.plan()?.template ?? ''));
  /** The author of somebody else's plan that is not public. */
  protected readonly showOwnerInfo = signal<Person | undefined>(undefined);

  /** Unset until they have come once; null when they did not come. */
  protected readonly sessionRatings = signal<Ratings>(undefined);
  protected readonly sessionComments = computed(() => this.sessionRatings()?.filter(hasWords));
  private readonly asked = signal(0);

  private readonly content = viewChild(IonContent, { read: ElementRef });
  protected readonly scrollArea = computed<HTMLIonContentElement | undefined>(
    () => this.content()?.nativeElement,
  );

  constructor() {
    reportSlide(this.render, this.slideRendered, () => ({
      heading: this.plan()?.title,
      scrollArea: this.scrollArea(),
      contentType: 'session',
    }));
    const sizes = new ResizeObserver(() =>
      this.isMobile.update((before) => isNarrowPage(this.host.offsetWidth, before)),
    );
    sizes.observe(this.host);
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
    effect(() => {
      const session = this.session();
      if (this.render() && session) untracked(() => this.activate(session));
    });
    effect((onCleanup) => {
      const id = this.session()?.sessionEntityId;
      const isPublic = !!this.plan()?.publishedSessionUrl;
      this.asked();
      if (!this.render() || !id || !isPublic) return;
      const ratings = untracked(() => this.plans.getTheSessionRatings(id)).subscribe((list) =>
        // While they are fetched anew, the old ones stay.
        this.sessionRatings.update((before) => (list === undefined ? before : list)),
      );
      onCleanup(() => ratings.unsubscribe());
    });
  }

  private activate(session: PlanSummary): void {
    this.counter.countingSession();
    if (session.publishedSessionUrl) void this.loadWhole(session);
    else void this.findAuthor(session);
  }

  /** Lists and feeds send few of a plan's fields. */
  private async loadWhole(session: PlanSummary): Promise<void> {
    const whole = await this.records.read(session.sessionEntityId);
    if (whole && session === this.session()) this.plan.update((plan) => ({ ...plan, ...whole }));
  }

  private async findAuthor(session: PlanSummary): Promise<void> {
    const isKnown = session.canView === true || isOwnPlan(session, this.user());
    if (isKnown || amongOwn(this.props()) || !session.authorId) return;
    const query = { uaId: session.authorId, options: '{"userAccount":true}' };
    this.api.getKvText('drills/User.do', query, { ttl: 30_000 }).subscribe({
      next: (reply) => this.showOwnerInfo.set(readAuthor(reply)),
      error: () => undefined,
    });
  }

  protected askAgain(): void {
    this.sessionRatings.set(undefined);
    this.asked.update((count) => count + 1);
  }
}

function withTitle(session: PlanSummary | undefined): PlanSummary | undefined {
  if (!session?.sessionTitle || session.title) return session;
  return { ...session, title: session.sessionTitle };
}

const hasWords = ({ commentText }: SessionRating): boolean => commentText !== '';

function readAuthor(reply: string): Person | undefined {
  try {
    return JSON.parse(reply)?.userAccount;
  } catch {
    return undefined;
  }
}
