/*
 * Builds a slider of cards that lead to the other parts of the app, leaving out parts that the
 * current sport lacks. Cards with a tab open it through the FabService, the folder card uses
 * router links, and the search card has a form that hands its term to the SearchLauncher. Within a
 * frame, a press on the search card goes to the parent site instead. Each card's texts and icon
 * are looked up by the names in the fixed list, so that list drives the whole template.
 */
import { Component, computed, inject, Injector, input, output } from '@angular/core';
import { RouterLink } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../account/signed-in';
import { inIframe, isNativeApp } from '../../core/device/platform';
import { hasNoDrills, hasPlansLibrary, type Sport } from '../../core/sports/sport-definition';
import { sleep } from '../../core/timing';
import { SearchLauncher } from '../../frame/tabs/search-box/search-launcher.service';
import { CardSliderComponent } from '../../ui/carousel/card-slider.component';
import { FabService } from '../../ui/fab.service';
import { IconComponent } from '../../ui/icon/icon.component';

interface Feature {
  /** The tab that the card opens. Two cards have their own links instead. */
  tab?: 'drills' | 'answers' | 'community' | 'plans';
  /**
   * Part of the translation keys, as in "newsfeed.features.drillTitle", so a new name needs its
   * texts as well. The template also compares it with "folder" and "search" to give those cards
   * their own controls.
   */
  name: 'drill' | 'answer' | 'community' | 'session' | 'folder' | 'search';
  /**
   * The start of the icon's file name: "drills" loads drills-icon.svg. It can differ from `name`,
   * as "sessions" does from "session".
   */
  picture: string;
}

/**
 * The cards appear in this order, because filtering keeps it.
 */
const FEATURES: Feature[] = [
  { tab: 'drills', name: 'drill', picture: 'drills' },
  { tab: 'answers', name: 'answer', picture: 'answers' },
  { tab: 'community', name: 'community', picture: 'community' },
  { tab: 'plans', name: 'session', picture: 'sessions' },
  { name: 'folder', picture: 'folders' },
  { name: 'search', picture: 'search' },
];

/** Cards at the end of the feed, one for each part of the app. */
@Component({
  selector: 'app-newsfeed-features',
  imports: [CardSliderComponent, IconComponent, RouterLink, TranslatePipe],
  template: `
    <app-card-slider [items]="features()" label="More of Kestrova">
      <ng-template let-feature>
        <div
          class="feature"
          role="presentation"
          (click)="feature.name === 'search' && openSearch()"
        >
          <img [src]="'./assets/gfx/newsfeed-features/' + feature.picture + '-icon.svg'" alt="" />
          <h3>
            @if (feature.name === 'search') {
              Search {{ currentSport().sportName }}
            } @else {
              {{ 'newsfeed.features.' + feature.name + 'Title' | translate }}
            }
          </h3>
          @if (feature.name === 'search') {
            <form role="search" (submit)="goSearch($event, term.value)">
              <input
                #term
                type="search"
                aria-label="Find drills and plans"
                enterkeyhint="search"
                (focus)="searchFocused()"
              />
              <button
                type="submit"
                class="bare-button"
                aria-label="Find"
                (click)="$event.stopPropagation()"
              >
                <app-icon name="far-search" />
              </button>
            </form>
          }
          <p>
            @if (feature.name === 'folder' && isPupil()) {
              Find your folders
            } @else {
              {{
                'newsfeed.features.' + feature.name + 'Text'
                  | translate: { drillBoast: currentSport().drillsBoast }
              }}
            }
          </p>
          @if (feature.tab) {
            <button type="button" class="go" (click)="fab.openTab(feature.tab)">
              {{ 'newsfeed.features.' + feature.name + 'Button' | translate }}
            </button>
          } @else if (feature.name === 'folder') {
            <span class="two">
              <a class="go" routerLink="/app/folders">Folders</a>
              @if (!isPupil()) {
                <a class="go" routerLink="/app/favourites">Favourites</a>
              }
            </span>
          }
        </div>
      </ng-template>
    </app-card-slider>
  `,
  styleUrl: './newsfeed-features.component.scss',
})
export class NewsfeedFeaturesComponent {
  protected readonly fab = inject(FabService);
  private readonly user = injectUser();
  /** Whether pupils share this account. Such an account has no list of favourites. */
  protected readonly isPupil = computed(() => !!this.user().user?.isStudentUser);
  /**
   * Kept for openSearch(), which can ask for its service only after that service's code has been
   * loaded.
   */
  private readonly injector = inject(Injector);
  private readonly searches = inject(SearchLauncher);
  readonly currentSport = input<Sport>({});
  /** Emits on a phone, where the keyboard then covers the end of the page. */
  readonly searchFocus = output<true>();

  /**
   * Only the drills and plans cards depend on the sport. A sport with neither keeps four of the
   * six cards: answers, community, folder and search. Cards without a tab pass both tests.
   */
  protected readonly features = computed(() => {
    const sport = this.currentSport();
    return FEATURES.filter(
      ({ tab }) =>
        (tab !== 'drills' || !hasNoDrills(sport)) && (tab !== 'plans' || hasPlansLibrary(sport)),
    );
  });

  /** In a frame of the older web site, this opens that site's own search. */
  protected async openSearch(): Promise<void> {
    // Clicks anywhere in the search card bubble up to this method, except those on the Find
    // button, which stops them so that submitting doesn't also navigate the parent. Outside a
    // frame nothing happens here, and the form does the work.
    if (!inIframe()) return;
    // Loaded on demand, so that the code for the older site is fetched only when a framed user
    // presses the card.
    const { OldKestrovaSlaveService } = await import('../../account/old-kestrova-slave.service');
    await sleep(300);
    this.injector.get(OldKestrovaSlaveService).navParentTo('/search');
  }

  protected searchFocused(): void {
    if (isNativeApp()) this.searchFocus.emit(true);
  }

  protected goSearch(event: Event, term: string): void {
    // Without this, the browser would submit the form itself and reload the page.
    event.preventDefault();
    void this.searches.search(term);
  }
}
