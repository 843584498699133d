import { Location } from '@angular/common';
import {
  type AfterViewInit,
  Component,
  computed,
  DestroyRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  NavigationCancel,
  NavigationError,
  NavigationSkipped,
  NavigationStart,
  Router,
} from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslateService } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { injectUser } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { isPupilMissing } from '../../account/user-record';
import { AppPlatformLocation } from '../../core/app-platform-location';
import { findInFront } from '../../core/focus/in-use';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { hasNoDrills } from '../../core/sports/sport-definition';
import type { Sport } from '../../core/sports/sport-definition';
import { BackNavigationService } from '../../ui/back-navigation.service';
import { FabService } from '../../ui/fab.service';
import { PageTitleService } from '../../ui/page-title.service';
import { injectMedia, isNarrow, WIDE } from '../../ui/screen-width';
import { ContentService } from '../content.service';
import { FooterNavService } from '../footer-nav.service';
import { FRAME_SECTIONS, SectionServices } from '../sections';
import { FrameStart } from './frame-start.service';
import { RightMenuComponent } from './right-menu/right-menu.component';
import { drillsFolder, isFolderOf, moveTo, tabOf, withoutProfile } from './select-tab';
import { TabOutlet } from './tab-outlet';
import { TabRailComponent } from './tab-rail/tab-rail.component';
import { TopBarComponent } from './top-bar/top-bar.component';

/** Whether a page that was asked for doesn't open, or is open already. */
const isGivenUp = (event: unknown): boolean =>
  [NavigationCancel, NavigationError, NavigationSkipped].some((type) => event instanceof type);

/**
 * The page around all sections for signed-in users. Remembers the current tab and each tab's last
 * address.
 */
@Component({
  selector: 'page-tabs',
  imports: [IonRouterOutlet, RightMenuComponent, TabRailComponent, TopBarComponent],
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.scss',
})
export class TabsPage implements AfterViewInit {
  private readonly account = inject(UserAccountService);
  private readonly router = inject(Router);
  private readonly location = inject(Location);
  private readonly platformLocation = inject(AppPlatformLocation);
  private readonly nav = inject(NavController);
  private readonly fab = inject(FabService);
  private readonly content = inject(ContentService);
  private readonly footer = inject(FooterNavService);
  private readonly players = inject(PlayerRegistryService);
  private readonly texts = inject(TranslateService);
  private readonly titles = inject(PageTitleService);
  private readonly services = inject(SectionServices);
  private readonly backNavigation = inject(BackNavigationService);
  private readonly destroyed = inject(DestroyRef);

  private readonly user = injectUser();
  /** In a class, the sections open only after a pupil has signed in. */
  protected readonly isKnown = computed(() => !isPupilMissing(this.user()));
  private readonly ionOutlet = viewChild(IonRouterOutlet);
  private readonly outlet = computed(() => {
    const outlet = this.ionOutlet();
    return outlet && new TabOutlet(outlet);
  });

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly currentTab = signal('home');
  private readonly tabs = inject(FRAME_SECTIONS).tabs;
  /** Last address of each tab, with its query. */
  private readonly lastRoutes = new Map<string, string>();
  private currentRoute = '';
  private currentSport: Sport = {};
  private formerSport: Sport = {};

  constructor() {
    inject(FrameStart).begin();
  }

  ngAfterViewInit(): void {
    this.follow(this.router.events, (event) => {
      if (isGivenUp(event)) this.markShownTab();
      if (!(event instanceof NavigationStart)) return;
      const isElsewhere = tabOf(event.url, this.tabs) !== tabOf(this.currentRoute, this.tabs);
      if (isNarrow() && isElsewhere) this.footer.setNavFooter(false);
      this.showChecks(event.url);
    });
    this.showChecks(this.router.url);
    this.follow(this.platformLocation.latest, () => this.rememberShown());
    this.follow(this.account.sportService.currentSport, (sport) => this.followSport(sport));
    this.follow(this.fab.getTabSetter(), (tab) => tab && void this.selectTab(tab));
  }

  private follow<T>(stream: Observable<T>, take: (value: T) => void): void {
    stream.pipe(takeUntilDestroyed(this.destroyed)).subscribe(take);
  }

  /**
   * Remembers the address shown by the browser, because the content viewer changes it without
   * using the router.
   */
  private rememberShown(): void {
    const address = this.location.path();
    const tab = tabOf(address, this.tabs);
    // An address of the sport that the user has left would bring that sport back.
    const isOfFormerSport = address.split('/').some((part) => isFolderOf(this.formerSport, part));
    if (tab && !isOfFormerSport) this.lastRoutes.set(tab, withoutProfile(address));
  }

  /** Marks the visible tab again after a cancelled navigation, which has marked another one. */
  private markShownTab(): void {
    this.currentRoute = this.router.url;
    const tab = tabOf(this.currentRoute, this.tabs);
    if (tab && tab !== this.currentTab()) this.tabChanged(tab);
  }

  /** Remembers an address as the last one of its tab. */
  private showChecks(address: string): void {
    this.currentRoute = address;
    const tab = tabOf(address, this.tabs);
    if (tab) this.lastRoutes.set(tab, withoutProfile(address));
    this.tabChanged(tab ?? this.currentTab());
  }

  protected stackChanged(event: unknown): void {
    const tab = TabOutlet.switchedTo(event);
    if (tab) this.tabChanged(tab);
  }

  private tabChanged(tab: string): void {
    this.currentTab.set(tab);
    this.titles.section = this.headingOf(tab);
    this.titles.look();
    if (tab === 'home') this.content.setHeadingFromLast('home');
    else this.content.setHeading(this.headingOf(tab));
    const drills = this.lastRoutes.get('drills');
    if (tab === 'drills' && drills && isFolderOf(this.currentSport, drillsFolder(drills))) {
      this.outlet()?.setLastAddress('drills', drills);
    }
    this.fab.setCurrentTab(tab);
  }

  /** Returns a tab's heading; nothing if a wrong address names a tab that doesn't exist. */
  private headingOf(tab: string): string {
    const key = `tabs.${tab}`;
    const heading: string = this.texts.instant(key);
    return heading === key ? '' : heading;
  }

  protected async go(tab: string): Promise<void> {
    if (tab === 'drills' && this.currentTab() === 'drills') {
      const drills = await this.services.get('drills');
      drills?.setCurrentCatIndex(-1);
      drills?.setChildOpen('', 'tabs clicked tab twice');
    }
    await this.selectTab(tab);
  }

  private async selectTab(tab: string): Promise<void> {
    // Otherwise the tab would be chosen again when the tabs next appear.
    this.fab.tabSetter.next(undefined);
    // Cancels an older link whose page is still being looked up.
    this.backNavigation.beginJump();
    this.players.pauseCurent();
    const outlet = this.outlet();
    if (!outlet) return;
    if (tab === 'home' && this.currentTab() === 'home') await this.goBackAtHome();
    const move = moveTo(tab, {
      currentTab: this.currentTab(),
      lastRoutes: this.lastRoutes,
      sport: this.currentSport.sportNameHypenated,
      outlet,
    });
    if (!move) return;
    await this.nav.navigateRoot(move.address, {
      ...move.extras,
      ...(move.backwards && { animated: true, animationDirection: 'back' }),
    });
  }

  /**
   * Closes the last page that was opened from the home page; these pages have a stack of their own.
   */
  private async goBackAtHome(): Promise<void> {
    const [stack] = findInFront('.newsfeedNav') as HTMLIonNavElement[];
    if (await stack?.canGoBack()) await stack.pop();
  }

  private followSport(sport: Sport): void {
    const { sportCodeId, sportNameHypenated } = sport;
    if (!sportCodeId || sportCodeId === this.currentSport.sportCodeId) return;
    const isFirst = !this.currentSport.sportCodeId;
    this.formerSport = this.currentSport;
    this.currentSport = sport;
    // The first sport is set after the user has opened a page, whose address must be kept.
    if (!isFirst) this.lastRoutes.clear();
    // The page in view may have brought this sport.
    this.rememberShown();
    const folder = drillsFolder(this.currentRoute);
    const isElsewhere = isFirst ? !folder : !isFolderOf(sport, folder);
    if (this.currentTab() === 'drills' && isElsewhere && !hasNoDrills(sport)) {
      // Back must not lead to the address without a sport, which would show the same page.
      const isBare = this.location.path() === '/app/drills';
      const extras = isBare ? { replaceUrl: true, state: history.state } : {};
      void this.nav.navigateRoot(`/app/drills/${sportNameHypenated}`, extras);
    }
  }
}
