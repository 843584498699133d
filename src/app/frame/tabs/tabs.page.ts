import { Component, computed, inject, signal, viewChild, type AfterViewInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router, RouterLink } from '@angular/router';
import { IonRouterOutlet } from '@ionic/angular/ion-router-outlet';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { PlayerRegistryService } from '../../core/player-registry.service';
import { ContentService } from '../content.service';
import { FabService } from '../fab.service';
import { FooterNavService } from '../footer-nav.service';
import { IconComponent } from '../icon/icon.component';
import { hasNoDrills, injectMedia, isNarrow, WIDE } from '../limits';
import { SectionServices, type Sport } from '../sections';
import { injectSport, injectUser } from '../signed-in';
import { remeasureLists } from '../virtual-lists';
import { moveTo, tabOf } from './select-tab';
import { RightMenuComponent } from './right-menu/right-menu.component';
import { favourites, folders, mainTabs } from './tab-list';
import { TabOutlet } from './tab-outlet';
import { TopBarComponent } from './top-bar/top-bar.component';

/** The page around all signed-in sections. */
@Component({
  selector: 'page-tabs',
  imports: [
    IconComponent,
    IonRouterOutlet,
    RightMenuComponent,
    RouterLink,
    TopBarComponent,
    TranslatePipe,
  ],
  templateUrl: './tabs.page.html',
  styleUrl: './tabs.page.scss',
})
export class TabsPage implements AfterViewInit {
  private readonly account = inject(UserAccountService);
  private readonly router = inject(Router);
  private readonly nav = inject(NavController);
  private readonly fab = inject(FabService);
  private readonly content = inject(ContentService);
  private readonly footer = inject(FooterNavService);
  private readonly players = inject(PlayerRegistryService);
  private readonly texts = inject(TranslateService);
  private readonly services = inject(SectionServices);

  private readonly ionOutlet = viewChild.required(IonRouterOutlet);
  private readonly outlet = computed(() => new TabOutlet(this.ionOutlet()));

  protected readonly currentTab = signal('home');
  /** The last address visited inside each tab, its query included. */
  private readonly lastRoutes = new Map<string, string>();
  private currentRoute = '';
  private appliedSport: Sport = {};

  protected readonly currentSport = injectSport();
  protected readonly loggedInUser = injectUser();
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly tabs = computed(() => {
    const { user } = this.loggedInUser();
    const isCoach = !!user && !user.isStudentUser;
    const sport = this.currentSport();
    return [
      ...mainTabs(isCoach, !hasNoDrills(sport), !!sport.hasAnswers),
      folders,
      ...(isCoach ? [favourites] : []),
    ];
  });

  constructor() {
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      .subscribe(({ url }) => {
        this.currentRoute = url;
        this.showChecks(url);
      });
    this.account.sportService.currentSport
      .pipe(takeUntilDestroyed())
      .subscribe((sport) => this.followSport(sport));
  }

  ngAfterViewInit(): void {
    this.showChecks(this.router.url);
  }

  /** Remembers where each tab stands. */
  private showChecks(address: string): void {
    const tab = tabOf(address);
    if (tab) {
      this.lastRoutes.set(tab, address);
      this.currentTab.set(tab);
    }
    this.tabChanged(this.currentTab());
  }

  protected stackChanged(event: unknown): void {
    const tab = TabOutlet.switchedTo(event);
    if (tab) this.tabChanged(tab);
  }

  private tabChanged(tab: string): void {
    if (isNarrow()) this.footer.setNavFooter(false);
    this.currentTab.set(tab);
    if (tab === 'home') this.content.setHeadingFromLast('home');
    else this.content.setHeading(this.texts.instant(`tabs.${tab}`));
    const { sportNameHypenated } = this.currentSport();
    const drills = this.lastRoutes.get('drills');
    if (tab === 'drills' && sportNameHypenated && drills?.includes(sportNameHypenated)) {
      this.outlet().setLastAddress('drills', drills);
    }
    this.fab.setCurrentTab(tab);
    setTimeout(() => remeasureLists('page-tabs'), 200);
  }

  protected async go(tab: string): Promise<void> {
    if (tab === 'drills' && this.currentTab() === 'drills') {
      const drills = await this.services.get('drills');
      drills?.setCurrentCatIndex(-1);
      drills?.setChildOpen('', 'tabs clicked tab twice');
    }
    await this.selectTab(tab);
  }

  async selectTab(tab: string): Promise<void> {
    this.players.pauseCurent();
    const move = moveTo(tab, {
      currentTab: this.currentTab(),
      lastRoutes: this.lastRoutes,
      sport: this.currentSport().sportNameHypenated,
      outlet: this.outlet(),
    });
    if (!move) return;
    await this.nav.navigateRoot(move.address, {
      ...move.extras,
      ...(move.backwards && { animated: true, animationDirection: 'back' }),
    });
  }

  private followSport(sport: Sport): void {
    this.lastRoutes.clear();
    if (!sport.sportCodeId || sport.sportCodeId === this.appliedSport.sportCodeId) return;
    this.appliedSport = sport;
  }
}
