import {
  Component,
  computed,
  DestroyRef,
  ElementRef,
  inject,
  Injector,
  signal,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { IonNav } from '@ionic/angular/ion-nav';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { Platform } from '@ionic/angular/platform';
import { exhaustMap, filter, firstValueFrom, startWith } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import { firstSignedInUser } from '../../account/user-record';
import { sleep } from '../../core/timing';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { closingPages, leaveStack } from '../../ui/detail-stack';
import { OverlayService } from '../../ui/modal/overlay.service';
import { injectMedia } from '../../ui/screen-width';
import { DesktopHomeComponent } from '../desktop/desktop-home.component';
import { HomeViewerService } from '../home-viewer.service';
import { NewsfeedComponent } from '../newsfeed/newsfeed.component';
import { HomeBlankComponent } from './home-blank.component';
import { type MailedPlan, planInAddress } from './plan-in-address';

/** Minimum width in px at which items open beside the feed. */
const TWO_COLUMNS = 1021;
/**
 * Time in ms for which the page's size must not change before the layout follows. Tablets give the
 * page another size for a moment when the user changes to another app and back.
 */
const STILL = 1000;
/** Recorded at the user's first visit to this home page. */
const SEEN = 'seenNewKestrova';

/** The home page. Items open over the feed, or beside it if there is room. */
@Component({
  selector: 'app-home',
  imports: [
    DesktopHomeComponent,
    HeaderToolbarComponent,
    IonContent,
    IonNav,
    IonSpinner,
    NewsfeedComponent,
  ],
  templateUrl: './home.component.html',
  styleUrl: './home.component.scss',
})
export class HomeComponent {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly account = inject(UserAccountService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly actions = inject(UserActionService);
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OverlayService);
  private readonly platform = inject(Platform);
  private readonly router = inject(Router);
  private readonly viewer = inject(HomeViewerService);
  protected readonly user = injectUser();
  protected readonly hasHeader = injectMedia('(width < 768px)');
  protected readonly width = signal(0);
  protected readonly isDesktop = computed(() => this.width() >= TWO_COLUMNS);
  protected readonly rightOpen = signal(false);
  protected readonly root = NewsfeedComponent;
  protected readonly blankHome = HomeBlankComponent;

  /** Number of pages that were opened from the feed. */
  private readonly opened = signal(0);
  /** Number of open pages, with one that is still loading. */
  private readonly staying = computed(
    () => this.opened() + Number(this.viewer.isOpening()) - closingPages(this.stack()),
  );

  constructor() {
    inject(BackNavigationService).add({
      isOpen: computed(() => this.staying() > 0),
      isInFront: () => this.host.checkVisibility(),
      close: (isWhole) => {
        const isCancelled = this.viewer.cancel();
        if (isWhole) leaveStack(this.stack(), 'popToRoot');
        else if (!isCancelled) leaveStack(this.stack(), 'pop');
        return !this.staying();
      },
    });
    let settling: ReturnType<typeof setTimeout>;
    const sizes = new ResizeObserver(() => {
      clearTimeout(settling);
      if (this.width()) settling = setTimeout(() => this.measure(), STILL);
      else this.measure();
    });
    sizes.observe(this.host);
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(settling);
      sizes.disconnect();
    });
    const navigations = this.router.events.pipe(filter((event) => event instanceof NavigationEnd));
    (this.router.currentNavigation() ? navigations : navigations.pipe(startWith(undefined)))
      .pipe(
        exhaustMap(() => this.takeMailedPlan()),
        takeUntilDestroyed(),
      )
      .subscribe((named) => named && void this.openPlan(named));
    void this.showWhatIsNew();
  }

  /**
   * Ignores the space that the open clipboard takes. Otherwise, opening it could change the layout
   * and close the items that are open here.
   */
  private measure(): void {
    if (!this.host.offsetWidth) return;
    this.width.set(innerWidth - Math.max(0, this.host.getBoundingClientRect().left));
  }

  private stack(): HTMLIonNavElement | null {
    return this.host.querySelector('ion-nav');
  }

  protected navWillChange(event: Event): void {
    if (pagesOn(event) === 1) this.rightOpen.set(true);
  }

  protected navDidChange(event: Event): void {
    this.opened.set(pagesOn(event) - 1);
    if (pagesOn(event) > 1) return;
    this.rightOpen.set(false);
    if (!this.viewer.isOpening()) this.viewer.closed.next();
  }

  /** Removes the plan from the address, so that "Close" or a reload doesn't open it again. */
  private async takeMailedPlan(): Promise<MailedPlan | undefined> {
    const { url } = this.router;
    const named = planInAddress(url);
    if (named) {
      const extras = { replaceUrl: true, state: history.state as Record<string, unknown> };
      await this.router.navigateByUrl(url.split('#')[0], extras);
    }
    return named;
  }

  private async openPlan({ sport, sessionId }: MailedPlan): Promise<void> {
    const { OpenSessionService } = await import('../../planner/open-session.service');
    // Right after a sign-in, the user may not be loaded yet.
    await firstValueFrom(this.account.loggedInUser.pipe(firstSignedInUser()));
    await this.sportChoice.setNamedSport({ sportName: sport });
    await this.injector.get(OpenSessionService).open(sessionId);
  }

  /** Shows the news once, and only to schools, which knew the earlier app. */
  private async showWhatIsNew(): Promise<void> {
    if (!(await this.actions.recordOnce(SEEN))) return;
    const { memberDays = 0, isStudentUser } = this.account.currentUser().user ?? {};
    if (!this.platform.is('desktop') || memberDays <= 0 || !isStudentUser) return;
    await sleep(300);
    await this.overlays.whenFree();
    await this.showWelcomeModal();
  }

  private async showWelcomeModal(): Promise<void> {
    const { WelcomeModalComponent } = await import('./welcome-modal.component');
    await this.overlays.open({ component: WelcomeModalComponent, cssClass: 'welcomeModal' });
  }
}

const pagesOn = ({ target }: Event): number => (target as HTMLElement).childElementCount;
