import { Component, computed, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  tap,
} from 'rxjs';
import { injectSport } from '../../account/signed-in';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { SETTINGS } from '../../core/settings';
import { hasDrillsLibrary } from '../../core/sports/sport-definition';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { TryAgainDirective } from '../../ui/directives/try-again.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import type { FeaturedDrill } from '../drill';
import { DrillsService } from '../drills.service';
import { TopDrillsService } from './top-drills.service';

const SHOWN = 8;

/** Shows the drills of the current sport that the user opened last. */
@Component({
  selector: 'app-recent-drills-slider',
  imports: [
    TryAgainDirective,
    CardSliderComponent,
    DrillCardComponent,
    IconComponent,
    RouterLink,
    TranslatePipe,
  ],
  templateUrl: './recent-drills-slider.component.html',
  styleUrl: './recent-drills-slider.component.scss',
  host: { '[class.compact]': 'fromCat() || inNewsfeed()' },
})
export class RecentDrillsSliderComponent {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly drills = inject(DrillsService);
  private readonly best = inject(TopDrillsService);
  private readonly settings = inject(SETTINGS);

  readonly inNewsfeed = input(false);
  readonly inHome = input(false);
  readonly fromCat = input(false);

  private readonly list = signal<FeaturedDrill[] | undefined>(undefined);
  /** Undefined while loading. */
  protected readonly shown = computed(() => this.list()?.slice(0, SHOWN));
  protected readonly hasFailed = signal(false);
  private readonly sport = injectSport();
  protected readonly hasLibrary = computed(() => hasDrillsLibrary(this.sport()));
  private readonly wanted = new BehaviorSubject<void>(undefined);

  constructor() {
    const sport = this.account.sportService.currentSport.pipe(
      map(({ sportCodeId }) => sportCodeId),
      filter((code) => code !== undefined),
      tap(() => this.list.set(undefined)),
    );
    // Reload when a category is closed, because the user may have opened drills there.
    const closed = this.drills.getChildOpen().pipe(
      distinctUntilChanged(),
      filter((state, index) => !state || index === 0),
    );
    combineLatest([sport, closed, this.wanted])
      .pipe(
        switchMap(([code]) => this.load(code)),
        takeUntilDestroyed(),
      )
      .subscribe((drills) => {
        this.hasFailed.set(!drills);
        if (drills) this.list.set(drills);
      });
  }

  /** Emits undefined if the list could not be loaded. */
  private load(sportCodeId: number): Observable<FeaturedDrill[] | undefined> {
    const { user } = this.account.currentUser();
    const params = { 'sports[0]': sportCodeId, langCode: user?.userLangCode, limit: 18 };
    return this.api
      .getKv<FeaturedDrill[]>(`${this.settings.productionServer}/drills/JustViewed.do`, params, {
        isGood: Array.isArray,
      })
      .pipe(
        map((list) =>
          user?.memberDays === 0 ? this.best.checkForBestDrills(list, sportCodeId) : list,
        ),
        catchError(() => of(undefined)),
      );
  }

  /** Loads the list again, and shows the old one meanwhile. */
  reload(): void {
    this.hasFailed.set(false);
    this.wanted.next();
  }
}
