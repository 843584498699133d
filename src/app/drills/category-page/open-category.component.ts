import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { notifyOpened } from '../../core/focus/opened';
import { loadWhenWanted } from '../../core/load-when-wanted';
import type { SportDefinition } from '../../core/sports/sport-definition';
import { injectIsPainted } from '../../ui/after-paint';
import { FabService } from '../../ui/fab.service';
import { keepWhileClosing, SLIDE_MS } from '../../ui/keep-while-closing';
import { injectMedia, isNarrow, WIDE } from '../../ui/screen-width';
import { SlideShapesComponent } from '../../viewer/slides/slide-shapes.component';
import { SlideTypes } from '../../viewer/slides/slide-types.service';
import type { SportCategory } from '../drill';
import { categoriesAddress, DrillsService } from '../drills.service';
import { type PublishedList, takeList, topRated } from './category-drills';
import { CategoryPageComponent } from './category-page.component';
import { DrillFromListComponent } from './drill-from-list.component';
import { TopRatedPageComponent } from './top-rated-page.component';

/**
 * Shows a category's drills and, beside or over the list, the open drill or the best-rated ones.
 */
@Component({
  selector: 'app-open-category',
  imports: [
    CategoryPageComponent,
    DrillFromListComponent,
    SlideShapesComponent,
    TopRatedPageComponent,
  ],
  templateUrl: './open-category.component.html',
  styleUrls: ['../../viewer/split-view/sliding-column.scss', './open-category.component.scss'],
})
export class OpenCategoryComponent {
  private readonly service = inject(DrillsService);

  readonly currentSport = input<Partial<SportDefinition>>({});
  readonly catHypenated = input<string>();
  readonly fileName = input<string>();

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  /** Undefined while loading, null if the sport has no such category. */
  protected readonly cat = signal<SportCategory | null | undefined>(undefined);

  private readonly index = computed(
    () =>
      `/drills/${this.currentSport().drillsDirectory}/${encodeURIComponent(`${this.catHypenated()}`)}/jsonIndex.jsp`,
  );
  private readonly published = toSignal(
    this.service
      .getCurrentCatPractices()
      .pipe(map((drills): PublishedList => ({ index: this.service.practicesIndex, drills }))),
    { requireSync: true },
  );
  private readonly taken = linkedSignal<[PublishedList, string], PublishedList>({
    source: () => [this.published(), this.index()],
    computation: ([published, index], before) => takeList(published, index, before?.value),
  });
  protected readonly drills = computed(() => this.taken().drills);
  protected readonly orderedDrills = computed(() => topRated(this.drills() ?? []));
  private readonly missing = toSignal(this.service.getMissingLists(), { requireSync: true });
  protected readonly hasFailed = computed(() => {
    const { drillsDirectory = '' } = this.currentSport();
    const needed = [this.index(), categoriesAddress(drillsDirectory)];
    return this.missing().some((address) => needed.includes(address));
  });

  private readonly childSubRoot = toSignal(this.service.getSubChildOpen(), { requireSync: true });
  /** True if there is no drill to open. The list then shows the reason. */
  private readonly hasNoDrills = computed(
    () => this.cat() === null || (this.drills() ? !this.drills()?.length : this.hasFailed()),
  );
  protected readonly isDrillOpen = computed(
    () => !!this.childSubRoot() && !!this.fileName() && !this.hasNoDrills(),
  );
  protected readonly isLoading = computed(() => !this.drills() && !this.hasNoDrills());
  /** Delays loading the viewer until the list is visible. */
  private readonly isListSettled = injectIsPainted(() => this.drills());
  protected readonly hasViewer = loadWhenWanted(
    () => import('./drill-from-list.component'),
    () => !!this.fileName() || this.isListSettled(),
  );
  protected readonly shownFile = keepWhileClosing(this.fileName, () => (isNarrow() ? SLIDE_MS : 0));
  private readonly list = viewChild.required(CategoryPageComponent, { read: ElementRef });

  constructor() {
    // Preload the slide, so that the first drill opens at once, even if the device has gone
    // offline.
    const slides = inject(SlideTypes);
    effect(() => {
      if (this.hasViewer()) void slides.load('DRILL').catch(() => undefined);
    });
    inject(FabService).fabMessages.next('closeIfOpen');
    effect((onCleanup) => {
      const folder = this.catHypenated();
      const { sportCodeId } = this.currentSport();
      this.cat.set(undefined);
      untracked(() => {
        this.service.setCurrentIndex(-1);
        notifyOpened(this.list().nativeElement);
      });
      if (!folder || !sportCodeId) return;
      const category = this.service.getCategory(folder, sportCodeId);
      // A known category is found at once, so its drills are requested before the page is rendered.
      const subscription = untracked(() => category.subscribe((cat) => this.cat.set(cat ?? null)));
      onCleanup(() => subscription.unsubscribe());
    });
    effect(() => {
      if (this.cat()) untracked(() => this.load());
    });
    effect(() => {
      if (this.drills()) this.service.lastCat = this.cat() ?? undefined;
    });
  }

  protected load(): void {
    const { drillsDirectory, sportCodeId } = this.currentSport();
    // If the categories are missing, load them first. The drills are requested after that.
    if (this.cat() === undefined && sportCodeId && drillsDirectory)
      return this.service.fetchCategories({ drillsDirectory, sportCodeId });
    this.service.updateCurrentCatPractices(this.index());
  }
}
