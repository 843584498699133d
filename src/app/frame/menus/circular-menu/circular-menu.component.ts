/*
 * Combines a fan of tabs with actions for creating content, recent plans and the assistant.
 * Streams of FabService and the user's presses change a few signals, from which the template and
 * the host classes follow. The fan closes when the side menu opens, the window gets wide or the
 * page is covered, and its state is reported back through fab.isFanOpen. Opening the fan also
 * requests a check whether to introduce the assistant, which runs after a delay and looks at the
 * state again before it shows anything.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { MenuController } from '@ionic/angular/menu-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { debounceTime, filter, type Observable, Subject } from 'rxjs';
import { injectSport, injectUser } from '../../../account/signed-in';
import { UserAccountService } from '../../../account/user-account.service';
import { AnalyticsService, type EventParameters } from '../../../core/analytics.service';
import { ApiService } from '../../../core/api.service';
import { isNativeApp } from '../../../core/device/platform';
import { FirstPageService } from '../../../core/first-page.service';
import { KeyboardService } from '../../../core/keyboard.service';
import { sleep } from '../../../core/timing';
import { BackNavigationService } from '../../../ui/back-navigation.service';
import { FabService } from '../../../ui/fab.service';
import { IconComponent } from '../../../ui/icon/icon.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { closeOnBack } from '../../../ui/open-parts';
import { injectMedia, WIDE } from '../../../ui/screen-width';
import { AssistantLauncher } from '../../assistant/assistant-launcher.service';
import { FooterNavService } from '../../footer-nav.service';
import { type DrillInteraction, FRAME_SECTIONS, SectionServices } from '../../sections';
import { mainTabs } from '../../tabs/tab-list';
import { RecentsComponent } from '../recents/recents.component';

/** Time in ms for which the menu ignores presses after it has appeared by itself. */
const APPEARING_MS = 300;

/** Navigation of narrow windows: a round button that opens a fan of sections. */
@Component({
  selector: 'app-circular-menu',
  imports: [IconComponent, RecentsComponent, RouterLink, TranslatePipe],
  templateUrl: './circular-menu.component.html',
  styleUrl: './circular-menu.component.scss',
  host: {
    '[class.active]': 'open()',
    '[class.sideOpen]': 'menuOpen()',
    '[class.showing-footer]': 'footerShowing()',
    // While the menu is hidden, the focus waits for it instead of moving to the nearest button.
    'data-opened': '',
    // A class, because the code that returns the focus watches for changes of classes.
    '[class.away]': 'isCovered() || isHidden() || isTyping()',
    '(keydown.escape)': 'open.set(false)',
    // Until the menu can be used, a press reaches what is below it, and closes the menu.
    '[inert]': 'isComing()',
    '(document:pointerdown)': 'closeWhileAppearing()',
    '(document:focusin)': 'uncover($event)',
  },
})
export class CircularMenuComponent {
  private readonly fab = inject(FabService);
  private readonly menus = inject(MenuController);
  private readonly popovers = inject(PopoverController);
  private readonly overlays = inject(OverlayService);
  private readonly analytics = inject(AnalyticsService);
  private readonly api = inject(ApiService);
  private readonly sections = inject(SectionServices);
  private readonly destroyed = inject(DestroyRef);
  private readonly assistant = inject(AssistantLauncher);
  private readonly backNavigation = inject(BackNavigationService);

  protected readonly recentsButton = viewChild<ElementRef<HTMLElement>>('recentsButton');
  private readonly assistantButton = viewChild<ElementRef<HTMLElement>>('assistantButton');
  protected readonly isNarrow = injectMedia(`(width < ${WIDE}px)`);
  protected readonly open = signal(!inject(FirstPageService).isUsed);
  /**
   * True just for a fan that starts open; one that the user opens later can be used at once.
   */
  protected readonly isComing = signal(this.open());
  /** Whether the side menu is open. */
  protected readonly menuOpen = signal(false);
  protected readonly currentTab = signal('');
  protected readonly isHidden = signal(false);
  protected readonly isCovered = this.fab.isCovered;
  private readonly keyboard = toSignal(inject(KeyboardService).keyboardState);
  /** Whether the phone's keyboard is open, which lifts the menu onto what the user types. */
  protected readonly isTyping = computed(() => /Open|DidShow/.test(this.keyboard() ?? ''));
  protected readonly footerShowing = signal(false);

  private readonly currentSport = injectSport();
  private readonly user = injectUser();
  protected readonly isPupil = computed(() => !!this.user().user?.isStudentUser);
  private readonly hasAnswers = computed(() => {
    const { sportCodeId, hasAnswers } = this.currentSport();
    // A sport without a code counts as having answers, so the tab list isn't cut down before a
    // sport is known.
    return !sportCodeId || !!hasAnswers;
  });
  private readonly all = inject(FRAME_SECTIONS).tabs;
  protected readonly tabs = computed(() => {
    // Someone who isn't signed in is neither a pupil nor a coach here, although isPupil is false
    // for them.
    const isCoach = !!this.user().user && !this.isPupil();
    return mainTabs(this.all, isCoach, this.currentSport(), this.hasAnswers());
  });
  /** Number of sections for which the fan is laid out: those of a coach in this sport. */
  protected readonly buttonCount = computed(
    () => mainTabs(this.all, true, this.currentSport(), this.hasAnswers()).length,
  );
  protected readonly hasAssistant = this.assistant.isOffered;

  /**
   * Collects requests for the introduction; the debounce in the constructor turns several close
   * ones into a single check.
   */
  private readonly introChecks = new Subject<void>();
  private hasRecordedAnalytics = false;
  private hasUsed = false;
  private sentClickEvent = false;

  constructor() {
    void sleep(APPEARING_MS).then(() => this.isComing.set(false));
    this.follow(this.fab.getCurrentTab(), (tab) => this.currentTab.set(tab ?? ''));
    this.follow(this.fab.getMenuOpen(), (isOpen) => {
      this.menuOpen.set(!!isOpen);
      // The side menu and the fan exclude each other: this closes the fan, and toggleMenu() closes
      // the side menu.
      if (isOpen) this.open.set(false);
    });
    this.follow(this.fab.getFABStatusUpdates(), (message) => {
      if (message === 'closeIfOpen') this.open.set(false);
      else if (message) this.isHidden.set(message === 'hidden');
    });
    this.follow(inject(FooterNavService).getNavFooter(), (showing) =>
      this.footerShowing.set(!!showing),
    );
    // Waits for 3 s without a further request. Together with the pause in checkShowIntro(), the
    // introduction comes at least 5 s after the last one.
    this.follow(this.introChecks.pipe(debounceTime(3000)), () => void this.checkShowIntro());
    this.follow(inject(UserAccountService).sportService.currentSport, ({ hasAIBot }) => {
      // Covers a fan that is open from the start, for which toggleMenu() has not run.
      if (hasAIBot && this.open()) this.introChecks.next();
    });
    // It would cover the page that is chosen in a dialog, or stay open after a tablet is turned.
    effect(() => {
      if (!this.isNarrow() || this.isCovered()) this.open.set(false);
    });
    // Differs from open(): a fan that is hidden or has its place taken doesn't count, so the Back
    // button isn't spent on closing something the user can't see.
    const isFanOpen = computed(
      () => this.open() && this.isNarrow() && !this.isHidden() && !this.fab.isPlaceTaken(),
    );
    effect(() => this.fab.isFanOpen.set(isFanOpen()));
    closeOnBack(isFanOpen, () => this.open.set(false), { coversPage: true });
    this.destroyed.onDestroy(() => {
      // The effect above ends with the component, so the shared signal would otherwise keep its
      // last value.
      this.fab.isFanOpen.set(false);
      void this.closePopovers();
    });
  }

  private follow<T>(stream: Observable<T>, take: (value: T) => void): void {
    // The DestroyRef is passed because recordDrillInteractions() calls this after an await, where
    // takeUntilDestroyed() could not inject it.
    stream.pipe(takeUntilDestroyed(this.destroyed)).subscribe(take);
  }

  protected async toggleMenu(): Promise<void> {
    this.open.update((open) => !open);
    if (!this.open()) return;
    // The first opening by a press is logged, later ones are not; the flag lasts as long as this
    // component.
    if (!this.hasRecordedAnalytics) this.logOnDevice('opened_circular_menu');
    this.hasRecordedAnalytics = true;
    this.introChecks.next();
    if (await this.menus.isOpen('m1')) await this.menus.close('m1');
  }

  protected closeWhileAppearing(): void {
    // After APPEARING_MS, isComing is false and presses elsewhere no longer close the fan here.
    if (this.isComing()) this.open.set(false);
  }

  /** Closes the menu when a keyboard user moves on to the page behind it. */
  protected uncover({ target }: Event): void {
    if (!this.open() || !(target instanceof Element) || !target.closest('#main-content')) return;
    // Focus that a mouse or touch gives to a button on the page usually doesn't match this, so it
    // leaves the fan open.
    if (target.matches(':focus-visible')) this.open.set(false);
  }

  protected go(tab: string): void {
    this.fab.openTab(tab);
    // The drills tab starts the recording at its first use; choosing it again must not add a
    // second subscription.
    if (tab === 'drills' && !this.hasUsed) void this.recordDrillInteractions();
    if (!this.sentClickEvent) this.logOnDevice('changed_tab', { tab_name: tab });
    this.sentClickEvent = true;
  }

  private async recordDrillInteractions(): Promise<void> {
    // Set before the await, so that a second press while the service is loading doesn't subscribe
    // twice. It stays set if there is no service, so this isn't tried again.
    this.hasUsed = true;
    const newsfeed = await this.sections.get('newsfeed');
    if (!newsfeed) return;
    this.follow(newsfeed.getDrillInteraction().pipe(filter((one) => !!one)), (interaction) =>
      this.recordInteraction(interaction),
    );
  }

  private recordInteraction(interaction: DrillInteraction): void {
    const { userAccountId, sportCodeId, contentId, contentType } = interaction;
    const params = { userAccountId, sportCodeId, contentId, contentType };
    this.api
      .getKvText('/drills/Trending/RecordUserInteraction.do', params)
      .subscribe({ error: () => undefined });
  }

  protected async create(): Promise<void> {
    // Where there are no tabs, the user is first taken to the home page. If that doesn't happen,
    // nothing is created.
    if (!this.fab.hasTabs() && !(await this.backNavigation.leaveFor('/app/home', 'root'))) return;
    await (await this.sections.get('create'))?.createOptions(true);
  }

  protected openBot(): void {
    void this.assistant.openBot();
  }

  private async checkShowIntro(): Promise<void> {
    const sport = this.currentSport();
    // isOpen() without a name asks about any menu, not just "m1".
    if (!this.isNarrow() || !sport.hasAIBot || (await this.menus.isOpen())) return;
    await sleep(2000);
    // The user may have closed the fan during the pause, so it is checked again. The sport is the
    // one from before the pause.
    if (!this.open() || !(await this.assistant.isIntroDue(sport))) return;
    // Asked last, because another overlay may have opened while the earlier answers were awaited.
    if (!(await this.overlays.isBusy()))
      await this.assistant.showBotIntro(this.assistantButton()?.nativeElement);
  }

  /** Only the device's own analytics count the use of this menu. */
  private logOnDevice(name: string, parameters?: EventParameters): void {
    if (isNativeApp()) void this.analytics.logFirebaseEvent(name, parameters);
  }

  private async closePopovers(): Promise<void> {
    // Asks for the top popover again after each dismissal, until none is left. Dismissing them one
    // at a time lets stacked popovers go from the top down.
    for (let top; (top = await this.popovers.getTop());) await top.dismiss();
  }
}
