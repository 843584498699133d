/*
 * Runs the dialog that walks a new user through the slides and then sends them on to a part of the
 * app. The carousel's index is the source of truth: the current position, the heading, the end
 * state and the permission to close are all derived from it. Moving on with the button locks that
 * button again for a moment. Every way out closes the dialog before it navigates, and the leave
 * hook saves the position reached.
 */
import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { Router } from '@angular/router';
import { injectSport, injectUser } from '../../account/signed-in';
import { AnalyticsService } from '../../core/analytics.service';
import { isNativeApp } from '../../core/device/platform';
import { notifyOpened } from '../../core/focus/opened';
import { hasPlansLibrary } from '../../core/sports/sport-definition';
import { CreateService } from '../../create/create.service';
import { searchAddress } from '../../frame/search-address';
import { announce } from '../../ui/announce';
import { CarouselComponent } from '../../ui/carousel/carousel.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { injectMedia } from '../../ui/screen-width';
import { LevelUpService } from '../level-up.service';
import { OnboardingProgressService } from '../onboarding-progress.service';
import type { OnboardingSlide } from './slide-list';

/** Minimum time for each slide before the user can continue, in ms. */
const READING = 1000;

/**
 * The keys are the names of the two fixed slides. The texts serve both as the visible heading and
 * as the announcement for screen readers.
 */
const HEADINGS = { social: 'What people say...', start: 'Where to start...' };

/**
 * Each value except "plan" and "create" is also the last part of an address under /app/, so
 * renaming one changes where its button leads.
 */
type Target = 'drills' | 'plans' | 'home' | 'community' | 'plan' | 'create';

/**
 * Introduces new users to the app, with slides for their sport. The last slide leads to the main
 * sections.
 */
@Component({
  selector: 'app-onboarding-slides',
  imports: [CarouselComponent, IconComponent],
  templateUrl: './onboarding-slides.component.html',
  styleUrl: './onboarding-slides.component.scss',
  host: {
    '[class.dark]': 'socialSlide()',
    '(document:keydown.escape)': 'canClose() && close()',
  },
})
export class OnboardingSlidesComponent {
  readonly fromNewsfeed = input(false);

  private readonly analytics = inject(AnalyticsService);
  private readonly create = inject(CreateService);
  private readonly levelUp = inject(LevelUpService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly leave = injectClose();
  private readonly router = inject(Router);
  private readonly slides = inject(OnboardingProgressService);
  private readonly sport = injectSport();
  private readonly user = injectUser();

  protected readonly carousel = viewChild(CarouselComponent);
  /**
   * Reading this also stores the list in the progress service, which needs its length to tell
   * whether a saved position is the end. A change of sport rebuilds both.
   */
  protected readonly content = computed(() => this.slides.setDisplaySportName(this.sport()));
  /** The sport's slides, followed by two that are the same for all sports. */
  protected readonly all = computed((): (OnboardingSlide | 'social' | 'start')[] => [
    ...this.content(),
    'social',
    'start',
  ]);
  /**
   * Saved positions start at 1, the carousel's index at 0. A saved 3 opens index 2. A saved 8 with
   * only 7 slides is capped and opens index 6, the last one. After "end" the position is NaN,
   * which falls back to 1 and so to index 0.
   */
  protected readonly initialIndex = computed(() =>
    this.fromNewsfeed()
      ? Math.min(this.slides.getOnboardingProgressSlide() || 1, this.all().length) - 1
      : 0,
  );
  /** Renders the slides after the dialog has opened, when its size is final. */
  protected readonly isReady = signal(false);
  /**
   * Position starting at 1. Until the carousel is rendered it is the initial one, so leaving early
   * saves the slide at which the user would have started.
   */
  protected readonly activeSlide = computed(
    () => (this.carousel()?.index() ?? this.initialIndex()) + 1,
  );
  protected readonly isEnd = computed(() => this.activeSlide() === this.all().length);
  protected readonly socialSlide = computed(() => this.activeSlide() === this.all().length - 1);
  protected readonly allowNext = signal(false);
  protected readonly isApp = isNativeApp();
  protected readonly isWide = injectMedia('(width > 768px)');
  /**
   * Read once when the dialog is created, so it describes the page underneath and not a later
   * destination.
   */
  private readonly inDrills = this.router.url.includes('/drills/');
  /** Whether the user came for another page than home, such as a colleague's folder or a team. */
  private readonly cameForPage = !/^\/(app\/home)?(\?|$)/.test(this.router.url);
  private readonly isDay1 = computed(() => this.user().user?.memberDays === 0);
  /**
   * From the second day on, the slides can be closed at any time. On day 0 that takes both the
   * last slide and a page other than home: at /app/home the user has to pick a destination or
   * search instead.
   */
  protected readonly canClose = computed(
    () => !this.isDay1() || (this.isEnd() && this.cameForPage),
  );
  /**
   * The sport's own slides are objects and share one heading. Only the fixed ones are strings with
   * an entry in the table.
   */
  protected readonly heading = computed(() => {
    const slide = this.all()[this.activeSlide() - 1];
    return typeof slide === 'string' ? HEADINGS[slide] : 'What Next?';
  });
  protected readonly destinations = computed(() => this.listDestinations());
  private reading: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    this.read();
    inject(DestroyRef).onDestroy(() => clearTimeout(this.reading));
  }

  /**
   * Ionic calls this once the opening transition is over, so the event counts dialogs that really
   * appeared.
   */
  ionViewDidEnter(): void {
    this.isReady.set(true);
    const from = this.fromNewsfeed() ? '_from_newsfeed' : '';
    this.analytics.logEvent(`seen_onboarding_slides${from}`);
  }

  /** Saves the progress, however the slides are closed. */
  ionViewWillLeave(): void {
    // On the last slide this position equals the sport's slides plus the two fixed ones, which the
    // service stores as "end".
    this.slides.updateUserAttribute(this.activeSlide());
  }

  /**
   * A narrow screen without a plans library gets drills, home and community. A wide one adds plan
   * and create, and a sport with a plans library adds plans.
   */
  private listDestinations(): { target: Target; label: string; picture?: string }[] {
    const hasPlans = hasPlansLibrary(this.sport());
    return [
      { target: 'drills', label: 'DRILLS', picture: './assets/gfx/sportsDrillsW.svg' },
      ...(hasPlans
        ? [{ target: 'plans' as const, label: 'PLANS', picture: './assets/gfx/plans-orange.svg' }]
        : []),
      { target: 'home', label: 'BROWSE' },
      { target: 'community', label: 'COMMUNITY', picture: './assets/gfx/publicMedia.svg' },
      ...(this.isWide()
        ? [{ target: 'plan' as const, label: 'PLAN', picture: './assets/gfx/planIcon.svg' }]
        : []),
      ...(this.isWide()
        ? [{ target: 'create' as const, label: 'CREATE', picture: './assets/gfx/createIcon.svg' }]
        : []),
    ];
  }

  /**
   * The position starts at 1, so used as an index it points to the following slide: on slide 1 it
   * reads entry 1, the second. This has to happen before the carousel moves, and it needs a slide
   * to follow.
   */
  protected next(): void {
    const slide = this.all()[this.activeSlide()];
    if (typeof slide === 'string') announce(HEADINGS[slide]);
    else announce([slide.title, slide.text1, slide.text2, slide.text3].filter(Boolean).join('. '));
    this.carousel()?.next();
    // The last slide has no "next" button, so move the focus.
    if (slide === 'start') notifyOpened(this.host);
    this.read();
  }

  /**
   * Locks the button and starts the reading time anew. Without clearing the old timer, the
   * previous slide's timer could unlock the new slide too early.
   */
  private read(): void {
    this.allowNext.set(false);
    clearTimeout(this.reading);
    this.reading = setTimeout(() => this.allowNext.set(true), READING);
  }

  /**
   * The event is logged only on the last slide, since closing earlier isn't a choice of
   * destination.
   */
  protected async close(): Promise<void> {
    if (this.isEnd()) {
      const from = this.inDrills ? 'drills_fromLocked' : 'home';
      this.analytics.logEvent(`onboarding_went_to_${from}`);
    }
    await this.leave();
  }

  /**
   * Waits until the dialog has closed, so that the next page or dialog doesn't open beneath it.
   */
  protected async goTo(target: Target): Promise<void> {
    await this.leave();
    this.analytics.logEvent(`onboarding_went_to_${target}`);
    if (target === 'plan') await this.create.createPlan();
    else if (target === 'create') await this.create.createOptions();
    else await this.router.navigateByUrl(`/app/${target}`);
  }

  /**
   * Keeps the browser from submitting the form itself, which would reload the page. Removing the
   * focus also puts away an on-screen keyboard before the dialog closes.
   */
  protected async search(event: Event, term: string): Promise<void> {
    event.preventDefault();
    this.analytics.logEvent('onboarding_went_to_search');
    (document.activeElement as HTMLElement | null)?.blur();
    await this.leave();
    await this.router.navigate(searchAddress(term));
    // Called only because it fetches the recorded actions again. The returned stream isn't needed,
    // and a user already known to have searched needs no update.
    if (!this.user().notificationSummary?.usedSearch) this.levelUp.getlevelUp();
  }
}
