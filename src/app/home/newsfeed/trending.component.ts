import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
  signal,
  untracked,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { RefresherCustomEvent, ScrollCustomEvent } from '@ionic/angular';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { PopoverController } from '@ionic/angular/popover-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { BehaviorSubject, of } from 'rxjs';
import { injectSport, injectUser } from '../../account/signed-in';
import { AnalyticsService } from '../../core/analytics.service';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { ToastService } from '../../core/toast.service';
import { RecentDrillsSliderComponent } from '../../drills/recent-drills-slider';
import { LevelUpService } from '../../engagement/level-up.service';
import type { SessionFolder } from '../../folders/session-folder';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { glide } from '../../ui/glide';
import { IconComponent } from '../../ui/icon/icon.component';
import { PageMessageComponent } from '../../ui/page-message.component';
import { LuxonPipe } from '../../ui/pipes/luxon.pipe';
import { AnswerItemComponent } from '../cards/answer-item.component';
import { BespokeContentComponent } from '../cards/bespoke-content.component';
import { CommunityItemComponent } from '../cards/community-item.component';
import { DrillItemComponent } from '../cards/drill-item.component';
import { NewsfeedFeaturesComponent } from '../cards/newsfeed-features.component';
import { TopSessionItemComponent } from '../cards/top-session-item.component';
import type { FeedItem } from '../feed-item';
import { HomeViewerService } from '../home-viewer.service';
import { SportsHubBannerComponent } from '../hub/sports-hub-banner.component';
import { LevelUpComponent } from '../level-up/level-up.component';
import { doneCount } from '../level-up/level-up-order';
import { NewsfeedService } from '../newsfeed.service';
import { SessionItemComponent } from '../sessions/session-item.component';
import { type WeekSession, WeekSessionsService } from '../week-sessions.service';
import { FeedLoader } from './feed-loader';
import { feedSlots, type FeedSlot, viewerList, WEEK_AFTER } from './feed-slots';
import { NewsfeedOptionsComponent } from './newsfeed-options.component';
import { NewsfeedSkeletonComponent } from './newsfeed-skeleton.component';

/** The top of a card stands this far below the top of the feed; px. */
const ABOVE_CARD = 16;
const SCROLL_MS = 1000;
/** Time to look at the last card before the activity comes; ms. */
const AT_THE_END = 3000;

/** What trends in the sport, with the cards that guide on to the rest of the app. */
@Component({
  selector: 'app-trending',
  imports: [
    AnswerItemComponent,
    BespokeContentComponent,
    CloseMenuOnScrollDirective,
    CommunityItemComponent,
    DrillItemComponent,
    IconComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    LevelUpComponent,
    LuxonPipe,
    NewsfeedFeaturesComponent,
    NewsfeedSkeletonComponent,
    PageMessageComponent,
    RecentDrillsSliderComponent,
    SessionItemComponent,
    SportsHubBannerComponent,
    TopSessionItemComponent,
    TranslatePipe,
  ],
  providers: [FeedLoader],
  templateUrl: './trending.component.html',
  styleUrl: './trending.component.scss',
})
export class TrendingComponent {
  readonly isDesktop = input(false);
  readonly reachedEnd = output<void>();

  protected readonly feed = inject(FeedLoader);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(ApiService);
  private readonly newsfeed = inject(NewsfeedService);
  private readonly popovers = inject(PopoverController);
  private readonly toasts = inject(ToastService);
  private readonly viewer = inject(HomeViewerService);
  private readonly week = inject(WeekSessionsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly sport = injectSport();
  protected readonly user = injectUser();
  protected readonly sessions = signal<WeekSession[] | undefined>(undefined);
  private readonly levelUp = toSignal(inject(LevelUpService).getlevelUp());
  protected readonly slots = computed(() =>
    feedSlots(this.feed.items() ?? [], {
      sportCodeId: this.sport().sportCodeId,
      isDesktop: this.isDesktop(),
      isPupil: !!this.user().user?.isStudentUser,
      tasksDone: doneCount(this.levelUp() ?? []),
      hasWeek: !!this.sport().hasSOW && !!this.sessions()?.length,
      weekIsKnown: !!this.sessions(),
    }),
  );
  protected readonly isStaff = computed(() => !!this.user().user?.adminAccess);

  /** Where the viewer stands in the list that it was opened with. */
  private readonly shownPosition = new BehaviorSubject(0);
  private readonly position = toSignal(this.shownPosition, { requireSync: true });
  private lastNavIndex = 0;
  private isDeep = false;
  private isAtEnd = false;

  constructor() {
    const sport = computed(() => this.sport().sportCodeId);
    effect((onCleanup) => {
      if (!sport()) return;
      this.sessions.set(undefined);
      const whole = untracked(this.sport);
      const sessions = whole.subscriptionSportName ? this.week.of(whole) : of(undefined);
      const following = sessions.subscribe((list) => list && this.sessions.set(list));
      onCleanup(() => following.unsubscribe());
    });
    effect(() => this.scrollToCard(this.position()));
  }

  protected async doRefresh(event?: RefresherCustomEvent): Promise<void> {
    await this.feed.refresh();
    await event?.target.complete();
  }

  protected async open({ item, position }: FeedSlot): Promise<void> {
    this.lastNavIndex = position;
    this.shownPosition.next(position);
    this.report(item);
    const isOpen = await this.viewer.open(
      {
        content: viewerList(this.feed.items() ?? [], this.sessions()),
        initialIndex: position,
        moreProps: { fromNewsfeed: true },
        swiperListener: this.shownPosition,
      },
      'Trending',
    );
    if (isOpen) this.log(item.contentType);
  }

  protected async openSOW(index: number): Promise<void> {
    this.lastNavIndex = WEEK_AFTER + 1;
    this.shownPosition.next(this.lastNavIndex);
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

  /** The feed follows the viewer beside it, and on a phone waits where the viewer was left. */
  private scrollToCard(position: number): void {
    if (position === this.lastNavIndex) return;
    const card = this.host.querySelector<HTMLElement>(`[data-position="${position}"]`);
    void this.scrollArea().then((area) => {
      if (!card || !area?.clientHeight) return;
      this.lastNavIndex = position;
      const top = card.getBoundingClientRect().top - area.getBoundingClientRect().top;
      glide(area, 'scrollTop', area.scrollTop + top - ABOVE_CARD, SCROLL_MS);
    });
  }

  private async scrollArea(): Promise<HTMLElement | undefined> {
    return this.host.querySelector('ion-content')?.getScrollElement?.();
  }

  protected async logScrolling({ detail }: ScrollCustomEvent): Promise<void> {
    if (this.isDeep && this.isAtEnd) return;
    const area = await this.scrollArea();
    const last = this.feed.items()?.at(-1);
    if (!area || !last) return;
    const most = area.scrollHeight - area.clientHeight;
    if (!this.isDeep && detail.scrollTop > most * 0.55) {
      this.isDeep = true;
      this.analytics.logEvent('scrolled_trending_content');
      this.report(last);
    }
    if (!this.isAtEnd && detail.scrollTop > most * 0.999) {
      this.isAtEnd = true;
      setTimeout(() => {
        // Whoever types in the search box at the end stays there.
        if (!this.host.contains(document.activeElement)) this.reachedEnd.emit();
      }, AT_THE_END);
    }
  }

  protected async admin(event: Event, { contentId, contentType }: FeedItem): Promise<void> {
    event.stopPropagation();
    const popover = await this.popovers.create({
      component: NewsfeedOptionsComponent,
      event,
      mode: 'ios',
      cssClass: 'sessionOptions',
    });
    await popover.present();
    if ((await popover.onDidDismiss()).data !== 'remove') return;
    const query = `sportCodeId=${this.sport().sportCodeId}&contentType=${contentType}&contentId=${contentId}&dec=none`;
    this.api.getKvText('drills/Trending/RemoveContent.do', query, -1, true).subscribe({
      next: (reply) => {
        if (accepted(reply)) void this.feed.refresh(true);
        else void this.toasts.presentToast('This item could not be removed');
      },
      error: () => void this.toasts.presentToast('This item could not be removed'),
    });
  }
}
