import {
  Component,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { FollowService } from '../../account/follow.service';
import { injectSport, injectUser } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { AnalyticsService } from '../../core/analytics.service';
import { ClockService } from '../../core/clock.service';
import { loadWhenWanted } from '../../core/load-when-wanted';
import { ContentService } from '../../frame/content.service';
import { HomeSegmentService } from '../../notifications/home-segment.service';
import { TabDirective } from '../../ui/directives/tab.directive';
import { sportBanner } from '../../ui/sport-banner.component';
import { ActivitySegmentComponent } from '../activity/activity-segment.component';
import { TeamSegmentComponent } from '../activity/team-segment.component';
import { ActivityService } from '../activity.service';
import { ManageMyTeamService } from '../manage-my-team.service';
import { TeamDialogsService } from '../team/team-dialogs.service';
import { TrendingComponent } from './trending.component';

type Segment = 'newsfeed' | 'activity' | 'myTeam';

/** The tab of the activity gets a dot if it wasn't opened for this long, in ms. */
const FIVE_DAYS = 432_000_000;

/** The home page's tabs: trending items, the activity of coaches, and the user's team. */
@Component({
  selector: 'app-newsfeed',
  imports: [
    ActivitySegmentComponent,
    IonSpinner,
    TabDirective,
    TeamSegmentComponent,
    TranslatePipe,
    TrendingComponent,
  ],
  templateUrl: './newsfeed.component.html',
  styleUrls: ['../../ui/choices.scss', './newsfeed.component.scss'],
  host: { class: 'ion-page' },
})
export class NewsfeedComponent {
  /** Whether the feed has its own column, instead of a place in the home page's navigation. */
  readonly notInNav = input(false);
  readonly isDesktop = input(false);

  private readonly account = inject(UserAccountService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly actions = inject(UserActionService);
  protected readonly activity = inject(ActivityService);
  private readonly analytics = inject(AnalyticsService);
  private readonly heading = inject(ContentService);
  private readonly segments = inject(HomeSegmentService);
  private readonly team = inject(ManageMyTeamService);

  protected readonly sport = injectSport();
  protected readonly user = injectUser();
  protected readonly currentSegment = signal<Segment>('newsfeed');
  /** Segments are created when they are first shown, and are then kept. */
  protected readonly visited = signal<ReadonlySet<Segment>>(new Set(['newsfeed']));
  protected readonly hasActivity = loadWhenWanted(
    () => import('../activity/activity-segment.component'),
    () => this.visited().has('activity'),
  );
  protected readonly hasTeam = loadWhenWanted(
    () => import('../activity/team-segment.component'),
    () => this.visited().has('myTeam'),
  );
  /** Whether the code of the open segment is still loading. */
  protected readonly isWaiting = computed(() => {
    const segment = this.currentSegment();
    return segment === 'activity' ? !this.hasActivity() : segment === 'myTeam' && !this.hasTeam();
  });
  protected readonly requests = inject(TeamDialogsService).requests;
  protected readonly activityDot = signal(false);
  /** When the activity was last opened here, also by a link; epoch ms. */
  private activityOpened = 0;
  protected readonly isActivityLoaded = computed(() => {
    // Read both signals first, because `generalSport` is a plain field.
    const [records, { sportCodeId }] = [this.activity.general.records(), this.sport()];
    return !!records && this.activity.generalSport === sportCodeId;
  });
  private readonly feed = viewChild.required(TrendingComponent);
  private readonly isFromScroll = signal(false);
  /** The sport's picture behind the tabs. */
  protected readonly banner = computed(() => sportBanner(this.sport()));
  protected readonly tabs = [
    { name: 'newsfeed', label: 'Trending' },
    { name: 'activity', label: 'Activity' },
    { name: 'myTeam', label: 'My Team' },
  ] as const;

  constructor() {
    const sport = computed(() => this.sport().sportCodeId);
    effect(() => {
      if (!sport()) untracked(() => void this.sportChoice.setSport(-1));
      else untracked(() => this.followSport());
    });
    const { today } = inject(ClockService);
    const opened = today();
    effect(() => {
      if (today() !== opened) untracked(() => this.renewActivity());
    });
    const person = computed(() => this.user().user?.userAccountId);
    effect(() => {
      const id = person();
      if (id) untracked(() => this.team.getMyTeam(id));
    });
    effect(() => {
      if (!this.isFromScroll() || !this.isActivityLoaded()) return;
      this.isFromScroll.set(false);
      // Don't switch if the user has left the end of the feed, so that they can go on reading.
      const isOpen = untracked(this.currentSegment) === 'newsfeed' && this.feed().showsEnd();
      if (!isOpen) return;
      this.analytics.logEvent('opened_activity_from_scroll');
      untracked(() => this.show('activity'));
    });
    inject(FollowService)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => {
        if (this.activity.team.records()) this.activity.loadTeam(untracked(this.sport));
      });
    this.segments.segment.pipe(filter(Boolean), takeUntilDestroyed()).subscribe((segment) => {
      if (segment === 'myTeam') this.activity.loadTeam(untracked(this.sport));
      this.show(segment);
      this.segments.changeSegment(undefined);
    });
    const { url } = inject(Router);
    if (url.includes('home/activity')) this.show('activity');
    else if (url.includes('home/myTeam')) this.show('myTeam');
    this.watchDot();
  }

  ionViewWillEnter(): void {
    this.heading.setHeading('', 'home');
  }

  /**
   * Reloads the opened segments for a new sport. A link may have opened one before any sport was
   * known.
   */
  private followSport(): void {
    const [sport, visited] = [this.sport(), this.visited()];
    // The user was at the end of the last feed, but is at the top of this one.
    this.isFromScroll.set(false);
    if (visited.has('activity') || this.activity.generalSport) this.activity.loadGeneral(sport);
    if (visited.has('myTeam') && !this.activity.team.records()) this.activity.loadTeam(sport);
  }

  /** Loads the activity again on a new day, if it was loaded before. */
  private renewActivity(): void {
    const sport = this.sport();
    if (this.activity.generalSport) this.activity.loadGeneral(sport);
    if (this.activity.team.records()) this.activity.loadTeam(sport);
  }

  private watchDot(): void {
    if (!this.account.currentUser().user?.memberDays) return;
    this.actions
      .hasAction('hasOpenedActivity')
      .pipe(
        filter((entry) => entry !== undefined),
        takeUntilDestroyed(),
      )
      .subscribe((entry) => {
        const last = Math.max(this.activityOpened, entry ? entry.latestDate : 0);
        if (last < Date.now() - FIVE_DAYS) this.activityDot.set(true);
      });
  }

  protected changeSegment(segment: Segment): void {
    if (segment === 'activity') {
      this.analytics.logEvent('opened_activity');
      this.actions.recordUserAction('hasOpenedActivity');
    } else if (segment === 'myTeam') {
      this.analytics.logEvent('opened_my_team');
      this.actions.recordUserAction('hasOpenedMyTeam');
    }
    this.show(segment);
  }

  private show(segment: Segment): void {
    this.currentSegment.set(segment);
    this.visited.update((visited) => new Set([...visited, segment]));
    const sport = untracked(this.sport);
    if (segment === 'activity') {
      this.activityOpened = Date.now();
      this.activityDot.set(false);
      if (this.activity.generalSport !== sport.sportCodeId) this.activity.loadGeneral(sport);
    }
    if (segment === 'myTeam') {
      // Keep the activity that was loaded, with its older rows. An empty list is loaded again,
      // because somebody may have joined the team since.
      if (!this.activity.team.records()?.length) this.activity.loadTeam(sport);
      // Colleagues may have answered, or the first request may have failed.
      const { userAccountId } = untracked(this.user).user ?? {};
      if (userAccountId) this.team.getMyTeam(userAccountId);
    }
  }

  /**
   * Loads the activity after the last trending item. If the user is still there, it then opens by
   * itself.
   */
  protected loadNext(isOpen: boolean): void {
    this.activity.loadGeneral(this.sport());
    this.isFromScroll.set(isOpen);
  }

  /** Returns the class that moves a segment to the left or right of the open one. */
  protected classOf(segment: Segment): string {
    const order = this.tabs.map(({ name }) => name as Segment);
    const distance = order.indexOf(segment) - order.indexOf(this.currentSegment());
    if (!distance) return '';
    return distance < 0 ? 'offLeft' : 'offRight';
  }
}
