import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  type Signal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavigationSkipped, Router } from '@angular/router';
import { NavController } from '@ionic/angular/nav-controller';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { injectSport } from '../../account/signed-in';
import { SportChoiceService } from '../../account/sport-choice.service';
import { AnswerCardComponent } from '../../answers/answer-card.component';
import { AnswerSearchComponent } from '../../answers/answer-search.component';
import { titleIn } from '../../core/focus/last-used-element';
import { enter } from '../../core/focus/opened';
import type { Sport } from '../../core/sports/sport-definition';
import { ContentService } from '../../frame/content.service';
import { searchAddress } from '../../frame/search-address';
import { SearchSuggestionsComponent } from '../../frame/tabs/search-box/search-suggestions.component';
import { announce } from '../../ui/announce';
import { DrillCardComponent } from '../../ui/cards/drill-card.component';
import { PictureComponent } from '../../ui/cards/picture.component';
import { SessionCardComponent } from '../../ui/cards/session-card.component';
import { SketchThumbComponent } from '../../ui/cards/sketch-thumb.component';
import { BackToTopDirective } from '../../ui/directives/back-to-top.directive';
import { CloseMenuOnScrollDirective } from '../../ui/directives/close-menu-on-scroll.directive';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectWidth } from '../../ui/own-width';
import { PageMessageComponent } from '../../ui/page-message.component';
import { CommunitySearchComponent } from '../../viewer/result-grids/community-search.component';
import { DrillSearchComponent } from '../../viewer/result-grids/drill-search.component';
import { SessionSearchComponent } from '../../viewer/result-grids/session-search.component';
import { ViewCardComponent } from '../../viewer/result-grids/view-card.component';
import { WebSearchComponent } from '../../viewer/result-grids/web-search.component';
import { ResultFilterComponent } from '../../viewer/result-section/result-filter.component';
import { ResultSectionComponent } from '../../viewer/result-section/result-section.component';
import { closeGroupOnBack } from '../../viewer/split-view/all-groups';
import { SplitViewComponent } from '../../viewer/split-view/split-view.component';
import type { Group } from '../engine/sources';
import { lastOwnChange } from '../own-changes';
import { resultsCount } from '../search-results';
import { SearchService } from '../search.service';
import { CatSearchComponent } from './cat-search.component';
import { CategoryCardComponent } from './category-card.component';
import {
  afterShown,
  contentOf,
  filterChoices,
  type FoundGroup,
  foundGroups,
  openedFrom,
  settledGroups,
} from './found-groups';
import { termForAddress } from './search-term';

/**
 * Number of groups rendered first, which fill the largest screen. The others follow after these are
 * painted.
 */
const FIRST_GROUPS = 3;

/** How long a group with results waits for the groups above it, in ms. */
const MAX_WAIT_MS = 1500;

/**
 * Searches for a term in the current sport and shows each group of results as soon as its source
 * answers.
 */
@Component({
  selector: 'app-search',
  imports: [
    AnswerCardComponent,
    AnswerSearchComponent,
    CategoryCardComponent,
    CatSearchComponent,
    BackToTopDirective,
    CloseMenuOnScrollDirective,
    CommunitySearchComponent,
    DrillCardComponent,
    DrillSearchComponent,
    IconComponent,
    PageMessageComponent,
    PictureComponent,
    ResultFilterComponent,
    ResultSectionComponent,
    SearchSuggestionsComponent,
    SessionCardComponent,
    SessionSearchComponent,
    SketchThumbComponent,
    TranslatePipe,
    ViewCardComponent,
    WebSearchComponent,
  ],
  templateUrl: './search.component.html',
  styleUrls: ['../search-form.scss', './search.component.scss'],
  host: { '[class.part]': '!!selected()' },
  hostDirectives: [CloseMenuOnScrollDirective],
})
export class SearchComponent {
  private readonly engine = inject(SearchService);
  private readonly split = inject(SplitViewComponent);
  private readonly content = inject(ContentService);
  private readonly nav = inject(NavController);
  private readonly sportChoice = inject(SportChoiceService);
  private readonly texts = inject(TranslateService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');

  /** Empty if the address has no term. */
  readonly searchTerm = input.required<string>();
  protected readonly currentSport = injectSport();
  protected readonly width = injectWidth();
  /** False while the user is on another tab. */
  private readonly isShown = signal(false);

  protected readonly search = toSignal(this.engine.fullSearch, { requireSync: true });
  protected readonly totalSearchResults = computed(() => resultsCount(this.search().results));
  private readonly groups = computed(() =>
    foundGroups(this.search(), (key) => this.texts.instant(key)),
  );
  /** The term whose results are rendered. */
  private renderedTerm = '';
  /** The term whose first groups have been painted. */
  private readonly paintedTerm = signal('');
  protected readonly shownTerm = computed(() => this.search().term);
  private readonly settled = computed(() => settledGroups(this.groups(), this.search()));
  private readonly isHeldBack = computed(() => this.settled().length < this.groups().length);
  /** The term whose groups are shown without waiting any longer. */
  private readonly waitedTerm = signal('');
  private readonly mayWait = computed(() => this.waitedTerm() !== this.search().term);
  private readonly ready = this.keepOrder(() => (this.mayWait() ? this.settled() : this.groups()));
  protected readonly choices = this.keepOrder(() => {
    const { awaits, results } = this.search();
    return filterChoices(this.groups(), {
      results,
      awaits: this.mayWait() ? awaits : () => false,
    });
  });
  protected readonly inSight = computed(() =>
    this.paintedTerm() === this.search().term ? this.ready() : this.ready().slice(0, FIRST_GROUPS),
  );
  /** True while the results of the previous search are shown. */
  protected readonly isFormer = computed(() => {
    const { state, term } = this.search();
    return !!this.searchTerm() && (state === 'started' || term !== this.searchTerm());
  });
  /** When the user had last changed an item before the last search began; epoch ms. */
  private knownChange = 0;
  /** The only group to show; undefined for all. */
  protected readonly filter = signal<Group | undefined>(undefined);
  protected readonly selected = computed(() =>
    this.groups().find(({ key }) => key === this.filter()),
  );
  protected readonly isBusy = computed(() => this.isFormer() || this.search().state === 'running');
  /** True if the search is complete, but some sources didn't answer. */
  protected readonly hasGap = computed(() => !this.isBusy() && this.search().hasGap);

  constructor() {
    // Announce the number of results to screen readers, once the search is complete.
    effect(() => {
      const isDone = this.isShown() && !!this.searchTerm() && !this.isBusy();
      const count = untracked(this.totalSearchResults);
      if (isDone) announce(count === 1 ? '1 result' : `${count} results`);
    });
    closeGroupOnBack({
      name: this.searchTerm,
      isPart: computed(() => !!this.selected()),
      showAll: () => this.filter.set(undefined),
      scrollArea: () => this.scrollArea(),
    });
    const sizes = new ResizeObserver(() => this.isShown.set(this.host.offsetWidth > 0));
    sizes.observe(this.host);
    inject(DestroyRef).onDestroy(() => sizes.disconnect());
    effect(() => {
      this.searchTerm();
      untracked(() => this.begin());
    });
    // Searching for the same term from the top box opens the same address, which the router skips.
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (event instanceof NavigationSkipped && this.isShown()) this.focusResults();
      });
    effect(() => {
      const term = this.searchTerm();
      const sport = this.currentSport();
      if (!term || !this.isShown()) return;
      untracked(() => {
        if (sport.sportCodeId) this.searchIn(sport);
        // Outside the tabs, no other component chooses a sport.
        else void this.sportChoice.setSport(-1);
      });
    });
    // The user may have renamed or deleted an item that was open.
    effect(() => {
      if (!this.split.isOpen() && !this.isBusy() && this.isShown()) {
        untracked(() => this.renewIfChanged());
      }
    });
    effect((onCleanup) => {
      const term = this.shownTerm();
      if (!this.isHeldBack() || this.isFormer()) return;
      const timer = setTimeout(() => this.waitedTerm.set(term), MAX_WAIT_MS);
      onCleanup(() => clearTimeout(timer));
    });
    afterRenderEffect((onCleanup) => {
      const { term, state } = this.search();
      if (state === 'started') return;
      this.renderedTerm = term;
      let timer: ReturnType<typeof setTimeout> | undefined;
      const notePainted = () => this.paintedTerm.set(term);
      const frame = requestAnimationFrame(() => (timer = setTimeout(notePainted)));
      onCleanup(() => {
        cancelAnimationFrame(frame);
        clearTimeout(timer);
      });
    });
  }

  /** Returns the groups so that later ones follow those that are already shown. */
  private keepOrder(groups: () => FoundGroup[]): Signal<FoundGroup[]> {
    return linkedSignal<{ search: string; groups: FoundGroup[] }, FoundGroup[]>({
      source: () => {
        const { state, term } = this.search();
        return { search: `${state === 'started'} ${term}`, groups: groups() };
      },
      computation: ({ search, groups: now }, before) =>
        afterShown(now, before?.source.search === search ? before.value : []),
    });
  }

  /** Resets the page for a new term, because the component is reused. */
  private begin(): void {
    this.filter.set(undefined);
    this.scrollArea()?.scrollTo(0, 0);
    // When the page opens, it gets the focus anyway.
    if (this.isShown()) this.focusResults();
  }

  /** Returns what scrolls the results: in low windows, the whole page. */
  private scrollArea(): HTMLElement | undefined {
    const isPage = getComputedStyle(this.host).overflowY === 'auto';
    return isPage ? this.host : this.list()?.nativeElement;
  }

  /** Moves the focus to the heading of the new results, once there are some. */
  private focusResults(): void {
    const page = this.host.closest<HTMLElement>('.ion-page') ?? this.host;
    const isReady = () => !this.isFormer() && this.renderedTerm === this.shownTerm();
    enter(page, true, () => (isReady() ? titleIn(this.host) : undefined));
  }

  /** Starts a search, unless its results are already shown, complete and up to date. */
  private searchIn(sport: Sport): void {
    const { term, sportCodeId } = this.search();
    const isOwn = term === this.searchTerm() && sportCodeId === sport.sportCodeId;
    if (!isOwn || this.hasGap() || this.isOld()) this.searchAgain();
  }

  /**
   * Whether the user has changed an item since the search began. Doesn't compare with the clock: if
   * that was set back, the search would be repeated for ever.
   */
  private isOld(): boolean {
    return this.knownChange !== lastOwnChange();
  }

  private renewIfChanged(): void {
    if (this.search().state === 'complete' && this.isOld()) this.searchAgain();
  }

  /** Repeats the search. Without a term in the address, the previous search is repeated. */
  protected searchAgain(isRefresh = false): void {
    const term = this.searchTerm() || this.search().term;
    this.knownChange = lastOwnChange();
    void this.engine.getSearchResults(term, this.currentSport(), undefined, isRefresh);
  }

  /** Starts a search. Removing the focus from the field closes the phone's keyboard. */
  protected newSearch(event: Event, field: HTMLInputElement): void {
    event.preventDefault();
    const isSame = termForAddress(field.value) === termForAddress(this.searchTerm());
    field.blur();
    if (isSame && this.searchTerm()) {
      this.searchAgain(true);
      this.focusResults();
    } else void this.nav.navigateRoot(searchAddress(termForAddress(field.value)));
    void this.split.close();
  }

  protected open(group: Group, index: number): void {
    const { results } = this.search();
    const { drillsDirectory, sportCodeId } = this.currentSport();
    if (group === 'categoryResults') {
      const folder = results.categoryResults?.[index].catFolder;
      void this.nav.navigateRoot(['/app/drills', drillsDirectory, folder]);
      return;
    }
    this.content.setHeading(this.searchTerm(), 'search');
    void this.split.show({
      content: contentOf(group, results, sportCodeId),
      initialIndex: index,
      moreProps: openedFrom(group),
    });
    // This item may have replaced one that the user has changed.
    this.renewIfChanged();
  }
}
