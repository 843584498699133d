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
import { KeptWordsService } from '../../account/kept-words.service';
import { injectUser } from '../../account/signed-in';
import { UserProfileService } from '../../account/user-profile.service';
import type { Person } from '../../core/records/person';
import { ToastService } from '../../core/toast.service';
import { TakersService } from '../../item/takers.service';
import { WaysOutService } from '../../item/ways-out.service';
import { CounterService } from '../../engagement/counter.service';
import { FoldersService } from '../../folders/folders.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { NotificationItemComponent } from '../../item/notification/notification-item.component';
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
import { hasWayBack } from '../../viewer/way-back/openers';
import { WayBackService } from '../../viewer/way-back/way-back.service';
import { PlanRecordService } from '../plan-record.service';
import { PlanSharingService } from '../plan-sharing.service';
import { PlansService, type Ratings } from '../plans.service';
import { planAddress, type PlanSummary, type SessionRating } from '../published-plan';
import { SharedCommentsService, type SharedItem } from '../shared-comments.service';
import { PlanActionsService } from './plan-actions.service';
import { SessionCommentsComponent } from './session-comments.component';
import { StaffToolsService } from './staff/staff-tools.service';
import { StarLevelsComponent } from './star-levels.component';
import { amongOwn, buttonsFor, isNarrowPage, isOwnPlan } from './summary-rules';
import { placeOfTexts } from './texts/plan-texts';
import { SessionEditTextComponent } from './texts/session-edit-text.component';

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
    SessionEditTextComponent,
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
  private readonly profiles = inject(UserProfileService);
  private readonly counter = inject(CounterService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly folders = inject(FoldersService);
  private readonly kept = inject(KeptWordsService);
  private readonly plans = inject(PlansService);
  private readonly records = inject(PlanRecordService);
  private readonly staff = inject(StaffToolsService);
  private readonly threads = inject(SharedCommentsService);
  private readonly toasts = inject(ToastService);
  private readonly wayBack = inject(WayBackService);
  private readonly ways = inject(WaysOutService);
  protected readonly actions = inject(PlanActionsService);
  protected readonly takers = inject(TakersService);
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
  protected readonly hasWayBack = computed(() => hasWayBack(this.props()));
  /** Its pages lie on their side. */
  protected readonly isLandscape = computed(() => /landscape/i.test(this.plan()?.template ?? ''));
  /** The author of somebody else's plan that is not public. */
  protected readonly showOwnerInfo = signal<Person | undefined>(undefined);

  /** Its texts are being edited. */
  protected readonly editSummary = signal(false);
  /** Makes a new picture of the first page. */
  protected readonly doThumbnail = signal(false);
  protected readonly sharedComments = signal<SharedItem[]>([]);
  protected readonly hasUnread = signal(false);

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
      if (!this.render() || !id || !this.props().fromFolders) return;
      const talk = untracked(() => this.threads.getSharedComments(id)).subscribe((data) => {
        this.sharedComments.set(data?.sharedComments ?? []);
        this.hasUnread.set(this.sharedComments().some((item) => item.unviewedCommentsCount > 0));
      });
      onCleanup(() => talk.unsubscribe());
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
    // What could not be saved the last time is offered again.
    if (this.kept.read(placeOfTexts(session))) void this.edit(session);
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
    this.showOwnerInfo.set(await this.profiles.authorOf(Number(session.authorId)));
  }

  protected async viewSession(plan: PlanSummary): Promise<void> {
    const { sessionEntityId } = plan;
    const directory = await this.actions.viewSession(plan, this.isOwner());
    const isStillShown = this.plan()?.sessionEntityId === sessionEntityId;
    if (directory && isStillShown) this.take({ sessionEntityId, directory });
  }

  /** The comments stand beside the whole plan. */
  protected viewAndChat(plan: PlanSummary): void {
    this.hasUnread.set(false);
    void this.viewSession(plan);
  }

  protected async options(event: Event, plan: PlanSummary): Promise<void> {
    // What a group offers is handed on by its public link.
    const link = this.props().sportHub && plan.publishId && `/published/${plan.publishId}`;
    const shown = link ? { ...plan, publishedSessionUrl: link } : plan;
    const isGone = await this.actions.options(event, shown, this.isOwner());
    if (isGone) this.leave();
  }

  protected leave(): void {
    this.wayBack.leave(this.props());
  }

  protected toLibrary(plan: PlanSummary): void {
    void this.ways.toLibrary(planAddress(plan));
  }

  protected async adminEdit(event: Event, plan: PlanSummary): Promise<void> {
    const wish = await this.staff.open(event, plan);
    if (wish === 'view') await this.viewSession(plan);
    else if (wish === 'editSummary') await this.edit(plan);
    else if (wish === 'newThumbnail') await this.loadThumbnail();
    else if (wish === 'makeThumbnail') this.doThumbnail.set(true);
  }

  /** Lists send few of a plan's texts. */
  protected async edit({ sessionEntityId }: PlanSummary): Promise<void> {
    const whole = await this.records.read(sessionEntityId);
    if (whole) {
      this.take(whole);
      this.editSummary.set(true);
    } else {
      void this.toasts.presentToast('The texts could not be loaded. Please try again.');
    }
  }

  protected closeEdit(): void {
    this.editSummary.set(false);
  }

  protected take(changes: PlanSummary): void {
    this.plan.update((plan) => ({ ...plan, ...changes }));
  }

  /** The picture of a plan has another address each time. */
  protected async loadThumbnail(): Promise<void> {
    this.doThumbnail.set(false);
    const id = this.plan()?.sessionEntityId;
    const whole = id && (await this.records.read(id));
    if (!whole) return;
    this.take({ sessionEntityId: id, directory: whole.directory });
    this.folders.updateSession(whole);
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
