import {
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { RefresherCustomEvent, ScrollCustomEvent } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { of } from 'rxjs';
import { injectSport, injectUser } from '../../account/signed-in';
import { AnalyticsService } from '../../core/analytics.service';
import { ApiService } from '../../core/api.service';
import { ClockService } from '../../core/clock.service';
import { focusedField } from '../../core/focus/in-use';
import { movesByKeys } from '../../core/focus/ring';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import { afterNextPaint } from '../../core/timing';
import { ToastService } from '../../core/toast.service';
import { relativeTime } from '../../core/written-dates';
import { RecentDrillsSliderComponent } from '../../drills/recent-drills-slider';
import { LevelUpService } from '../../engagement/level-up.service';
import { OnboardingSlidesService } from '../../engagement/onboarding-slides.service';
import type { SessionFolder } from '../../folders/session-folder';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { PageMessageComponent } from '../../ui/page-message.component';
import { injectTouch } from '../../ui/screen-width';
import { AnswerItemComponent } from '../cards/answer-item.component';
import { BespokeContentComponent } from '../cards/bespoke-content.component';
import { CommunityItemComponent } from '../cards/community-item.component';
import { DrillItemComponent } from '../cards/drill-item.component';
import { NewsfeedFeaturesComponent } from '../cards/newsfeed-features.component';
import { OnboardingNewsfeedComponent } from '../cards/onboarding-newsfeed.component';
import { TopSessionItemComponent } from '../cards/top-session-item.component';
import type { FeedItem } from '../feed-item';
import { HomeViewerService } from '../home-viewer.service';
import { SportsHubBannerComponent } from '../hub/sports-hub-banner.component';
import { doneCount } from '../level-up/level-up-order';
import { LevelUpComponent } from '../level-up/level-up.component';
import { NewsfeedService } from '../newsfeed.service';
import { InAppAdvertComponent } from '../partner/in-app-advert.component';
import { InAppAdvertService } from '../partner/in-app-advert.service';
import { whenShownAgain } from '../scroll-to-row';
import { SessionItemComponent } from '../sessions/session-item.component';
import { type WeekSession, WeekSessionsService } from '../week-sessions.service';
import { FeedLoader } from './feed-loader';
import { FeedPortions } from './feed-portions';
import { FeedScroll } from './feed-scroll';
import { feedSlots, type FeedSlot, viewerList, WEEK_AFTER } from './feed-slots';
import { NewsfeedOptionsComponent } from './newsfeed-options.component';
import { NewsfeedSkeletonComponent } from './newsfeed-skeleton.component';

/** How long the last card is shown before the activity opens, in ms. */
const AT_THE_END = 3000;
/** How long a phone's keyboard needs to open, in ms. */
const AFTER_FOCUS = 1000;

/** The trending items of a sport, with cards that lead to other parts of the app. */
@Component({
  selector: 'app-trending',
  imports: [
    AnswerItemComponent,
    BespokeContentComponent,
    CloseMenuOnScrollDirective,
    CommunityItemComponent,
    DrillItemComponent,
    IconComponent,
    InAppAdvertComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    IonSpinner,
    LevelUpComponent,
    NewsfeedFeaturesComponent,
    NewsfeedSkeletonComponent,
    OnboardingNewsfeedComponent,
    PageMessageComponent,
    RecentDrillsSliderComponent,
    SessionItemComponent,
    SportsHubBannerComponent,
    TopSessionItemComponent,
    TranslatePipe,
  ],
  providers: [FeedLoader, FeedPortions, FeedScroll],
  templateUrl: './trending.component.html',
  styleUrl: './trending.component.scss',
})
export class TrendingComponent {
  readonly isDesktop = input(false);
  /** Whether the activity, which comes after the last card, is loaded. */
  readonly isActivityLoaded = input(false);
  /** Emits whether the user is still at the end, so that the activity may open by itself. */
  readonly reachedEnd = output<boolean>();

  /** Index of the sessions of the week in the viewer's list. */
  protected readonly weekPosition = WEEK_AFTER + 1;
  protected readonly feed = inject(FeedLoader);
  protected readonly portions = inject(FeedPortions);
  protected readonly scroll = inject(FeedScroll);
  protected readonly adverts = inject(InAppAdvertService);
  protected readonly onboarding = inject(OnboardingSlidesService);
  protected readonly isTouch = injectTouch();
  protected readonly campaign = inject(SETTINGS).partnerCampaign;
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(ApiService);
  private readonly newsfeed = inject(NewsfeedService);
  private readonly overlays = inject(OverlayService);
  private readonly toasts = inject(ToastService);
  private readonly viewer = inject(HomeViewerService);
  private readonly week = inject(WeekSessionsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly now = inject(ClockService).now;
  protected readonly age = computed(() =>
    relativeTime(this.feed.lastLoadTime() ?? NaN, this.now()),
  );

  protected readonly sport = injectSport();
  protected readonly user = injectUser();
  protected readonly sessions = signal<WeekSession[] | undefined>(undefined);
  private readonly levelUp = toSignal(inject(LevelUpService).getlevelUp());
  protected readonly slots = computed(() =>
    feedSlots(this.portions.begun(this.feed.items() ?? []), {
      sportCodeId: this.sport().sportCodeId,
      isDesktop: this.isDesktop(),
      isPupil: !!this.user().user?.isStudentUser,
      partnerAt: this.partnerAt(),
      tasksDone: this.levelUp() && doneCount(this.levelUp()!),
      hasWeek: !!this.sport().hasSOW && !!this.sessions()?.length,
      weekIsKnown: !!this.sessions(),
    }),
  );
  /** Index of the item below the partner's card, chosen again for each sport. */
  private readonly partnerAt = computed(() => {
    const { sportCodeId, until, url } = this.campaign;
    const isOn = !!url && this.sport().sportCodeId === sportCodeId && Date.now() < until;
    return isOn ? 2 + Math.floor(Math.random() * 3) : undefined;
  });
  protected readonly showOnboardingProgress = signal(false);
  protected readonly isStaff = computed(() => !!this.user().user?.adminAccess);

  constructor() {
    const sport = computed(() => this.sport().sportCodeId);
    effect((onCleanup) => {
      if (!sport()) return;
      this.sessions.set(undefined);
      const whole = untracked(this.sport);
      const sessions = whole.subscriptionSportName ? this.week.of(whole) : of(undefined);
      const subscription = sessions.subscribe((list) => list && this.sessions.set(list));
      const progress = this.onboarding
        .checkLoadNewsfeed(whole.sportCodeId)
        .subscribe((card) => this.showOnboardingProgress.set(card === 'show'));
      onCleanup(() => {
        subscription.unsubscribe();
        progress.unsubscribe();
      });
    });
    effect(() => {
      if (this.feed.loads()) untracked(() => void this.scroll.toTop());
    });
    inject(DestroyRef).onDestroy(whenShownAgain(this.host, () => this.feed.onReturn()));
    // On wide screens, the feed stays in view beside the open item.
    this.viewer.closed.pipe(takeUntilDestroyed()).subscribe(() => this.feed.renew());
    // Angular's own listener would check every card at each event.
    this.host.addEventListener('ionScroll', (event) => {
      this.portions.drawNear();
      if (!(event as ScrollCustomEvent).detail.scrollTop) this.feed.renew();
      void this.logScrolling(event as ScrollCustomEvent);
    });
  }

  protected async doRefresh(event?: RefresherCustomEvent): Promise<void> {
    await this.feed.refresh();
    await event?.target.complete();
  }

  protected async open({ item, position }: FeedSlot): Promise<void> {
    void afterNextPaint().then(() => {
      this.scroll.opened(position);
      this.report(item);
    });
    const isOpen = await this.viewer.open(
      {
        content: viewerList(this.feed.items() ?? [], this.sessions()),
        initialIndex: position,
        moreProps: { fromNewsfeed: true },
        swiperListener: this.scroll.shownPosition,
      },
      'Trending',
    );
    if (isOpen) this.log(item.contentType);
  }

  protected async openSOW(index: number): Promise<void> {
    this.scroll.opened(this.weekPosition);
    const content = (this.sessions() ?? []).map((one) => ({
      contentType: 'SESSION',
      content: one,
    }));
    const moreProps = { fromNewsfeed: true, isSOW: true };
    if (await this.viewer.open({ content, initialIndex: index, moreProps }, '')) this.log('SOW');
  }

  private log(contentType: string): void {
    this.analytics.logEvent('opened_trending_content', { content_type: contentType });
  }

  protected openFolder(folder: SessionFolder): void {
    void this.viewer.openFolder(folder);
    this.analytics.logEvent(`opened_${folder.bespokeClass}`);
  }

  protected openResources(): void {
    void this.viewer.openResources();
  }

  private report({ contentId, contentType }: FeedItem): void {
    const { userAccountId } = this.user().user ?? {};
    const { sportCodeId } = this.sport();
    if (!userAccountId || !sportCodeId) return;
    this.newsfeed.recordInteraction({ userAccountId, sportCodeId, contentId, contentType });
  }

  private async logScrolling(event: ScrollCustomEvent): Promise<void> {
    const last = this.feed.items()?.at(-1);
    const { depth, end } = last ? await this.scroll.passed(event) : {};
    if (depth && last) this.report(last);
    if (!end) return;
    const { sportCodeId } = this.sport();
    let hasLeft = false;
    const stopWatching = whenShownAgain(this.host, () => (hasLeft = true));
    setTimeout(() => {
      stopWatching();
      // The feed of another sport starts at its top.
      hasLeft ||= !this.showsEnd() || this.sport().sportCodeId !== sportCodeId;
      // Stay if the user types in the search field at the end, or reads on with the keyboard.
      const element = movesByKeys() ? document.activeElement : focusedField();
      this.reachedEnd.emit(!hasLeft && !this.host.contains(element ?? null));
    }, AT_THE_END);
  }

  /** Whether the user sees the end of the feed. */
  showsEnd(): boolean {
    return this.host.checkVisibility() && this.scroll.showsEnd();
  }

  /** Otherwise, the phone's keyboard would cover the search field. */
  protected scrollToBottom(): void {
    setTimeout(() => void this.scroll.toBottom(), AFTER_FOCUS);
  }

  protected async admin(event: Event, { contentId, contentType }: FeedItem): Promise<void> {
    event.stopPropagation();
    if (!(await this.overlays.choose(event, NewsfeedOptionsComponent))) return;
    const query = { sportCodeId: this.sport().sportCodeId, contentType, contentId };
    try {
      await sendAndConfirm(this.api.getKvText('drills/Trending/RemoveContent.do', query));
      void this.feed.refresh(true);
    } catch (error) {
      const refused = 'This item could not be removed';
      void this.toasts.presentToast(failureMessage(error, refused, 'this item was removed'));
    }
  }
}
