import { Component, computed, DestroyRef, effect, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { NavController } from '@ionic/angular/nav-controller';
import { Platform } from '@ionic/angular/platform';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { filter, first, type Subscription } from 'rxjs';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { ContentService } from '../../frame/content.service';
import { FabService } from '../../frame/fab.service';
import { FooterNavService } from '../../frame/footer-nav.service';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { injectMedia, isNarrow, WIDE } from '../../frame/limits';
import { SectionServices } from '../../frame/sections';
import { shownText } from '../../frame/shared/texts';
import { injectSport } from '../../frame/signed-in';
import { SportCategoriesComponent } from '../categories/sport-categories.component';
import { OpenCategoryComponent } from '../category-page/open-category.component';
import { DrillsService } from '../drills.service';
import { RecentlyViewedComponent } from '../recent/recently-viewed.component';
import { lingering, SLIDE_MS } from './lingering';
import { type DrillsPlace, injectPlace, sportInAddress } from './place';

/** What is open keeps its sport while it slides away for another one. */
interface OpenPlace extends DrillsPlace {
  sport: Partial<SportDefinition>;
}

/** The drills tab: the sport's categories, and beside or over them what is open. */
@Component({
  selector: 'app-drills-main',
  imports: [
    HeaderToolbarComponent,
    IonContent,
    OpenCategoryComponent,
    RecentlyViewedComponent,
    SportCategoriesComponent,
    TranslatePipe,
  ],
  templateUrl: './drills-main.component.html',
  styleUrl: './drills-main.component.scss',
  // The header gives its place to the way back.
  host: { '[class.categoryOpen]': 'isOpen()' },
})
export class DrillsMainComponent {
  private readonly drills = inject(DrillsService);
  private readonly account = inject(UserAccountService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly actions = inject(UserActionService);
  private readonly services = inject(SectionServices);
  private readonly content = inject(ContentService);
  private readonly fab = inject(FabService);
  private readonly footer = inject(FooterNavService);
  private readonly nav = inject(NavController);
  private readonly router = inject(Router);
  private readonly platform = inject(Platform);

  private readonly place = injectPlace(() => DrillsMainComponent);
  private readonly haveSports = toSignal(this.sports.didLoad, { initialValue: false });
  protected readonly sport = injectSport();
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);

  /** The category that the address names, and maybe its drill, while its sport is the current one. */
  private readonly named = computed((): OpenPlace | undefined => {
    const place = this.place();
    const sport = this.sport();
    if (!place.catHypenated || !sport.sportCodeId || !this.haveSports()) return undefined;
    const own = sportInAddress(this.sports, place.sportName ?? '');
    return !own || own.sportCodeId === sport.sportCodeId ? { ...place, sport } : undefined;
  });
  protected readonly shown = lingering(this.named, () => (isNarrow() ? SLIDE_MS : 0));
  private readonly childOpen = toSignal(this.drills.getChildOpen(), { requireSync: true });
  protected readonly isOpen = computed(() => !!this.childOpen() && !!this.named());
  private readonly categories = toSignal(this.drills.getCurrentSportCategory());
  /** Of the phone's header, which offers the way back beside any other than the section's own. */
  private readonly heading = computed(() => {
    const { catHypenated, fileName } = this.named() ?? {};
    const cat = fileName && this.categories()?.find(({ catFolder }) => catFolder === catHypenated);
    return cat ? shownText(cat.catTitle) : this.ownHeading;
  });
  private readonly ownHeading: string = inject(TranslateService).instant('drill.title');
  /** False while another tab is in front. */
  private readonly isHere = signal(true);
  private sportFromAddress: string | undefined;
  private backButton: Subscription | undefined;

  constructor() {
    this.recordVisit();
    this.account.sportService.currentSport.pipe(takeUntilDestroyed()).subscribe((sport) => {
      this.drills.currentSport = sport;
      this.loadCategories();
    });
    effect(() => {
      if (this.haveSports()) this.takeSport(this.place().sportName);
    });
    effect(() => {
      this.named();
      untracked(() => this.showNamed());
    });
    effect(() => {
      if (this.isHere()) this.content.setHeading(this.heading());
    });
    this.keepFrame();
    inject(DestroyRef).onDestroy(() => this.backButton?.unsubscribe());
  }

  /** The frame greets each tab with its name and no footer, also when a drill is open there. */
  private keepFrame(): void {
    this.content.currentMobileHeading
      .pipe(
        filter((heading) => heading === this.ownHeading),
        takeUntilDestroyed(),
      )
      .subscribe(() =>
        queueMicrotask(() => {
          if (!this.isHere() || this.heading() === this.ownHeading) return;
          this.content.setHeading(this.heading());
          this.footer.setNavFooter(true);
        }),
      );
  }

  ionViewWillEnter(): void {
    this.isHere.set(true);
  }

  ionViewDidEnter(): void {
    if (this.named()) this.fab.fabMessages.next('closeIfOpen');
    this.followBackButton();
  }

  /** The phone's own back button leads out of a drill, then out of its category. */
  private followBackButton(): void {
    this.backButton?.unsubscribe();
    this.backButton = this.platform.backButton.subscribeWithPriority(10, (next) => {
      const { sportName, catHypenated, fileName } = this.place();
      if (!catHypenated) next();
      else {
        const parent = ['/app/drills', sportName, ...(fileName ? [catHypenated] : [])];
        void this.router.navigate(parent);
      }
    });
  }

  ionViewWillLeave(): void {
    this.isHere.set(false);
    this.backButton?.unsubscribe();
  }

  protected loadCategories(): void {
    const { sportCodeId, drillsDirectory } = this.drills.currentSport;
    if (sportCodeId && drillsDirectory !== undefined) {
      this.drills.loadSportCategories({ sportCodeId, drillsDirectory });
    }
    this.showNamed();
  }

  /** Tells everybody what the address has opened. */
  protected showNamed(): void {
    const named = this.named();
    this.drills.setChildOpen(named ? 'open' : '', 'address');
    this.drills.setSubChildOpen(named?.fileName ? 'open' : '', 'address');
    if (!named) this.drills.setCurrentCatIndex(-1);
    // No page was turned: the toolkit would keep this move's direction for the next one that is.
    this.nav.consumeTransition();
  }

  /** Follows an address into another sport, once for each sport that an address names. */
  private takeSport(name: string | undefined): void {
    if (name === this.sportFromAddress) return;
    this.sportFromAddress = name;
    const current = untracked(this.sport);
    if (!name || name === current.subscriptionSportName) return;
    const named = sportInAddress(this.sports, name);
    // An unknown sport has no code: the account then takes the first of the list.
    if (!named || named.sportCodeId !== current.sportCodeId) {
      void this.account.setSport(named?.sportCodeId ?? 0);
    }
  }

  private recordVisit(): void {
    this.actions
      .hasAction('visitedDrills')
      .pipe(
        filter((action) => action !== undefined),
        first(),
        takeUntilDestroyed(),
      )
      .subscribe(async (action) => {
        if (action) return;
        this.actions.recordUserAction('visitedDrills');
        (await this.services.get('levelUp'))?.getlevelUp();
      });
  }
}
