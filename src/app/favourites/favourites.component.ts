/*
 * Shows the favourites page for the current sport. The lists and the watched answers come from two
 * services and are read as signals; favouriteGroups makes groups of them, and parts arranges these
 * under favourites and rated, leaving out what failed to load. A chosen group limits the page to
 * its part until the choice is cleared. Opening an item hands its whole group to the surrounding
 * split view, and the lists are refreshed after that is closed.
 */
import {
  afterNextRender,
  Component,
  computed,
  ElementRef,
  inject,
  signal,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { IonRefresher } from '@ionic/angular/ion-refresher';
import { IonRefresherContent } from '@ionic/angular/ion-refresher-content';
import { TranslateService } from '@ngx-translate/core';
import { filter, firstValueFrom, merge } from 'rxjs';
import { injectSport } from '../account/signed-in';
import { UserActionService } from '../account/user-action.service';
import { AnswerCardComponent } from '../answers/answer-card.component';
import { AnswerSearchComponent } from '../answers/answer-search.component';
import { hasNoDrills } from '../core/sports/sport-definition';
import { UserFavouritesService } from '../item/favourites/user-favourites.service';
import { DrillCardComponent } from '../ui/cards/drill-card.component';
import { SessionCardComponent } from '../ui/cards/session-card.component';
import { CloseMenuOnScrollDirective } from '../ui/directives/close-menu-on-scroll.directive';
import type { IconName } from '../ui/icon/icon-name';
import { IconComponent } from '../ui/icon/icon.component';
import { injectWidth } from '../ui/own-width';
import { PageMessageComponent } from '../ui/page-message.component';
import { injectTouch, isNarrow } from '../ui/screen-width';
import { CommunitySearchComponent } from '../viewer/result-grids/community-search.component';
import { DrillSearchComponent } from '../viewer/result-grids/drill-search.component';
import { SessionSearchComponent } from '../viewer/result-grids/session-search.component';
import { ResultFilterComponent } from '../viewer/result-section/result-filter.component';
import { ResultSectionComponent } from '../viewer/result-section/result-section.component';
import { closeGroupOnBack } from '../viewer/split-view/all-groups';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { whenClosed } from '../viewer/split-view/when-closed';
import { type FavouriteGroup, favouriteGroups, type Part } from './favourite-groups';
import { WatchedAnswersService } from './watched-answers.service';

const ICONS: Record<Part, IconName> = { favourites: 'fas-thumbs-up', rated: 'fas-stars' };

/** The user's favourites, watched questions and rated items in the current sport. */
@Component({
  selector: 'app-favourites',
  imports: [
    AnswerCardComponent,
    AnswerSearchComponent,
    CloseMenuOnScrollDirective,
    CommunitySearchComponent,
    DrillCardComponent,
    DrillSearchComponent,
    IconComponent,
    IonContent,
    IonRefresher,
    IonRefresherContent,
    PageMessageComponent,
    ResultFilterComponent,
    ResultSectionComponent,
    SessionCardComponent,
    SessionSearchComponent,
  ],
  templateUrl: './favourites.component.html',
  styleUrl: './favourites.component.scss',
})
export class FavouritesComponent {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly marked = inject(UserFavouritesService);
  private readonly split = inject(SplitViewComponent);
  private readonly texts = inject(TranslateService);
  /**
   * A plain value that is read once, so the choice of tutorial pictures doesn't follow a later
   * change of the width.
   */
  private readonly isMobile = isNarrow();
  protected readonly isTouch = injectTouch();
  private readonly sport = injectSport();
  protected readonly width = injectWidth();

  /**
   * With requireSync, Angular throws an error if the source doesn't emit on subscription. The
   * emitted value itself can still be empty before the first load.
   */
  private readonly latest = toSignal(this.marked.getMyFavourites(), { requireSync: true });
  /**
   * The lists of the current sport; undefined while only those of the previous sport are loaded.
   */
  private readonly record = computed(() => {
    const latest = this.latest();
    // While the ids differ, the groups are built without lists and loading is true, so items of
    // the other sport don't appear under this one.
    return latest?.sportCodeId === this.sport().sportCodeId ? latest : undefined;
  });
  protected readonly watched = inject(WatchedAnswersService);
  /**
   * Empty until the first threads arrive. The service's isLoading tells this from a user who
   * watches no questions.
   */
  private readonly watchedAnswers = toSignal(this.watched.threads, { initialValue: [] });
  protected readonly hasFailed = toSignal(this.marked.hasFailed, { requireSync: true });
  /**
   * Stays true if the first load fails, because there is still no record. Read hasFailed as well
   * to tell the two states apart.
   */
  protected readonly loading = computed(() => !this.record());

  private readonly groups = computed(() =>
    favouriteGroups(
      {
        lists: this.record()?.favourites,
        watchedAnswers: this.watchedAnswers(),
        isLoadingAnswers: this.watched.isLoading(),
        noDrills: hasNoDrills(this.sport()),
        isMobile: this.isMobile,
      },
      (key) => this.texts.instant(key),
    ),
  );
  /**
   * Holds the key and not the group, because the groups are new objects after each change of the
   * data. If the chosen group becomes empty, selected turns undefined and both parts are shown
   * again, although the key is still set.
   */
  protected readonly chosen = signal<string | undefined>(undefined);
  /** The group that is shown alone, as long as it has items. */
  protected readonly selected = computed(() =>
    this.groups().find(({ isEmpty, key }) => key === this.chosen() && !isEmpty),
  );
  protected readonly parts = computed(() => {
    const selected = this.selected();
    // After any failure, an empty answers group may just be incomplete, so it is hidden instead of
    // claiming that there are none. If the lists fail and three watched answers have loaded, only
    // the favourites part with that one group remains; without answers, no part is left.
    const isLacking = this.hasFailed() || this.watched.hasFailed();
    const names: Part[] = selected ? [selected.part] : ['favourites', 'rated'];
    const parts = names.map((name) => ({
      name,
      icon: ICONS[name],
      title: this.texts.instant(
        name === 'rated' ? 'favourites.rated' : 'favourites.title',
      ) as string,
      // Watched questions are loaded separately, so they stay if the other lists fail to load.
      groups: this.groups().filter(
        ({ isEmpty, kind, part }) =>
          part === name && (kind === 'answers' ? !isEmpty || !isLacking : !this.hasFailed()),
      ),
    }));
    // A part without groups would be a title with nothing below it.
    return parts.filter(({ groups }) => groups.length);
  });

  /**
   * Read as an element, because getScrollElement is called on the DOM element and not on the
   * Angular component.
   */
  private readonly content = viewChild.required<IonContent, ElementRef<HTMLIonContentElement>>(
    IonContent,
    { read: ElementRef },
  );
  /**
   * Undefined until Ionic has handed it over, which is why closeGroupOnBack gets a function that
   * reads it when needed.
   */
  private scrolling: HTMLElement | undefined;

  constructor() {
    closeGroupOnBack({
      name: this.sport,
      isPart: computed(() => !!this.selected()),
      showAll: () => this.chosen.set(undefined),
      scrollArea: () => this.scrolling,
    });
    // The content element exists only after the first rendering, and its scroll element comes with
    // a promise.
    afterNextRender(async () => {
      this.scrolling = await this.content().nativeElement.getScrollElement();
    });
    inject(UserActionService).recordUserAction('hasOpenedFavourites');
    // Marks may have changed while an item was open, which can move items between the groups or
    // remove them.
    whenClosed(this.split, () => this.marked.refresh());
  }

  protected load(): void {
    this.marked.getFreshFavs();
  }

  /**
   * The index must count within the group's items in their order here, because the complete list
   * is passed on and not only the cards in view.
   */
  protected open({ contentType, items }: FavouriteGroup, index: number): void {
    void this.split.show({
      content: items.map((content) => ({ contentType, content })),
      initialIndex: index,
      moreProps: { fromFavourites: true },
    });
  }

  /** Waits only until the lists are loaded, because they are updated automatically after that. */
  protected async doRefresh(refresher: HTMLIonRefresherElement): Promise<void> {
    // After a failure, pulling down is a new attempt.
    if (this.hasFailed()) this.load();
    // The filter skips the empty value from before the first load. If lists are there already, the
    // wait ends at once.
    const loaded = this.marked.getMyFavourites().pipe(filter(Boolean));
    // Ends with whichever comes first. If only the lists were awaited, the refresher would keep
    // spinning after a failed load.
    await firstValueFrom(merge(loaded, this.marked.hasFailed.pipe(filter(Boolean))));
    await refresher.complete();
  }
}
