import { Component, computed, effect, inject, untracked } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { followSportOf } from '../../account/route-sport';
import { injectSport } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { UserAccountService } from '../../account/user-account.service';
import { UserActionService } from '../../account/user-action.service';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { SportDefinitionsService } from '../../core/sports/sport-definitions.service';
import { sportInAddress } from '../../core/sports/sport-in-address';
import { HeaderToolbarComponent } from '../../frame/header/header-toolbar.component';
import { SectionServices } from '../../frame/sections';
import { keepWhileClosing, SLIDE_MS } from '../../ui/keep-while-closing';
import { injectRouteParams } from '../../ui/route-params';
import { injectMedia, isNarrow, WIDE } from '../../ui/screen-width';
import { htmlToText } from '../../ui/texts';
import { SportCategoriesComponent } from '../categories/sport-categories.component';
import { OpenCategoryComponent } from '../category-page/open-category.component';
import { DrillsService } from '../drills.service';
import { RecentlyViewedComponent } from '../recent/recently-viewed.component';
import type { DrillsParams } from './drills-params';
import { PhoneFrame } from './phone-frame.service';

/** Keeps the sport of the open category while it slides out after a change of sport. */
interface OpenParams extends DrillsParams {
  sport: Partial<SportDefinition>;
}

/** The drills tab: the sport's categories, and beside or over them the open category. */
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
  providers: [PhoneFrame],
  templateUrl: './drills-main.component.html',
  styleUrls: ['../../viewer/split-view/sliding-column.scss', './drills-main.component.scss'],
  // Replaces the header by one with a "back" button.
  host: { '[class.categoryOpen]': 'isOpen()' },
})
export class DrillsMainComponent {
  private readonly drills = inject(DrillsService);
  private readonly account = inject(UserAccountService);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly sports = inject(SportDefinitionsService);
  private readonly phone = inject(PhoneFrame);
  private readonly router = inject(Router);

  private readonly params = injectRouteParams<DrillsParams>(() => DrillsMainComponent);
  private readonly haveSports = toSignal(this.sports.didLoad, { initialValue: false });
  protected readonly sport = injectSport();
  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);

  /**
   * The category in the address, with its drill if one is open. Undefined unless its sport is the
   * current one.
   */
  private readonly named = computed((): OpenParams | undefined => {
    const params = this.params();
    const sport = this.sport();
    if (!params.catHypenated || !sport.sportCodeId || !this.haveSports()) return undefined;
    const own = sportInAddress(this.sports, params.sportName ?? '');
    return !own || own.sportCodeId === sport.sportCodeId ? { ...params, sport } : undefined;
  });
  protected readonly shown = keepWhileClosing(this.named, () => (isNarrow() ? SLIDE_MS : 0));
  private readonly childOpen = toSignal(this.drills.getChildOpen(), { requireSync: true });
  protected readonly isOpen = computed(() => !!this.childOpen() && !!this.named());
  private readonly categories = toSignal(this.drills.getCurrentSportCategory());

  constructor() {
    this.account.sportService.currentSport.pipe(takeUntilDestroyed()).subscribe((sport) => {
      this.drills.currentSport = sport;
      // Outside the tabs, no other component chooses a sport.
      if (!sport.sportCodeId && !this.params().sportName) void this.sportChoice.setSport(-1);
      this.loadCategories();
    });
    // If no sport has that name, the first of the user's sports is chosen.
    followSportOf(this.params, ({ sportName }) => sportName, 0);
    effect(() => {
      this.named();
      untracked(() => this.showNamed());
    });
    this.phone.follow(
      computed(() => {
        const { catHypenated, fileName } = this.named() ?? {};
        const cat = this.categories()?.find(({ catFolder }) => catFolder === catHypenated);
        return fileName && cat ? htmlToText(cat.catTitle) : undefined;
      }),
    );
    void this.recordVisit();
  }

  ionViewWillEnter(): void {
    this.phone.willEnter();
  }

  ionViewDidEnter(): void {
    this.phone.didEnter(!!this.named(), () => this.goUp());
  }

  ionViewWillLeave(): void {
    this.phone.leave();
  }

  /**
   * Goes from a drill to its category, or from a category to the list of all. Returns false if none
   * is open.
   */
  protected goUp(): boolean {
    const { sportName, catHypenated, fileName } = this.params();
    if (!catHypenated) return false;
    // A drill that is still opening counts, too.
    const isInDrill = fileName ?? this.router.currentNavigation();
    const parent = isInDrill ? [sportName, catHypenated] : [sportName];
    void this.router.navigate(['/app/drills', ...parent]);
    return true;
  }

  protected loadCategories(): void {
    const { sportCodeId, drillsDirectory } = this.drills.currentSport;
    if (sportCodeId && drillsDirectory !== undefined) {
      this.drills.loadSportCategories({ sportCodeId, drillsDirectory });
    }
    this.showNamed();
  }

  /** Notifies the service of the category and drill in the address. */
  private showNamed(): void {
    const named = this.named();
    this.drills.setChildOpen(named ? 'open' : '', 'address');
    this.drills.setSubChildOpen(named?.fileName ? 'open' : '', 'address');
    if (!named) this.drills.setCurrentCatIndex(-1);
  }

  private async recordVisit(): Promise<void> {
    const services = inject(SectionServices);
    const isFirst = await inject(UserActionService).recordOnce('visitedDrills');
    if (isFirst) (await services.get('levelUp'))?.getlevelUp();
  }
}
