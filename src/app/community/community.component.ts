/*
 * Shows one sport's public drawings in a grid with their categories, and opens a chosen drawing in
 * the split view. A change of sport clears the category and loads the list from its first page. A
 * drawing named in the address waits until the list is shown and is then passed once to
 * `CommunityViewer`. The list isn't refreshed while a drawing is open, so closing the split view
 * triggers a refresh.
 */
import {
  Component,
  computed,
  DestroyRef,
  effect,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { injectSport, injectUser } from '../account/signed-in';
import { UserActionService } from '../account/user-action.service';
import { whenReturned } from '../core/offline.service';
import { SectionServices } from '../frame/sections';
import { ListOptionsService } from '../sketches/list-options.service';
import { IconComponent } from '../ui/icon/icon.component';
import { injectWidth } from '../ui/own-width';
import { PageMessageComponent } from '../ui/page-message.component';
import { SafePipe } from '../ui/pipes/safe.pipe';
import { injectMedia, WIDE } from '../ui/screen-width';
import { TextScale } from '../ui/text-scale';
import { SplitViewComponent } from '../viewer/split-view/split-view.component';
import { whenClosed } from '../viewer/split-view/when-closed';
import { CommunityCatsComponent } from './community-cats.component';
import { CommunityGridComponent } from './community-grid.component';
import { CommunityListing } from './community-listing';
import { communityColWidth, communityRowHeight } from './community-rows';
import type { CommunityCategory } from './community-sketch';
import { CommunityViewer } from './community-viewer';
import { CommunityService } from './community.service';

/** The public drawings of the current sport, by category and date. */
@Component({
  selector: 'app-community',
  imports: [
    CommunityCatsComponent,
    CommunityGridComponent,
    IconComponent,
    PageMessageComponent,
    SafePipe,
  ],
  providers: [CommunityListing, CommunityViewer],
  templateUrl: './community.component.html',
  styleUrls: ['../ui/choices.scss', './community.component.scss'],
})
export class CommunityComponent {
  private readonly community = inject(CommunityService);
  private readonly actions = inject(UserActionService);
  private readonly options = inject(ListOptionsService);
  private readonly services = inject(SectionServices);
  private readonly viewer = inject(CommunityViewer);
  protected readonly listing = inject(CommunityListing);
  protected readonly split = inject(SplitViewComponent);

  /** The drawing in the address, each time the user comes to it. */
  readonly link = input<{ id: string }>();
  /**
   * Writable copy of `link`, so that a link can be cleared once it is handled. A new link object
   * fills it again, even with the same id.
   */
  private readonly linked = linkedSignal(() => this.link());
  /** Emits if the drawing in the address isn't public any more. */
  readonly linkExpired = output<void>();

  protected readonly isWide = injectMedia(`(width >= ${WIDE}px)`);
  protected readonly sport = injectSport();
  private readonly user = injectUser();
  protected readonly isStaff = computed(() => !!this.user().user?.adminAccess);
  protected readonly isPupil = computed(() => !!this.user().user?.isStudentUser);
  protected readonly cats = signal<CommunityCategory[]>([]);
  protected readonly hasNoCats = this.community.hasNoCategories;
  protected readonly currentCat = signal<CommunityCategory | undefined>(undefined);
  protected readonly currentCatIndex = toSignal(this.community.getCurrentOpenCatIndex(), {
    requireSync: true,
  });
  protected readonly wideList = signal(true);
  protected readonly newIndex = this.viewer.newIndex;

  private readonly column = viewChild.required<ElementRef<HTMLElement>>('column');
  protected readonly width = injectWidth(() => this.column().nativeElement);
  /**
   * The small addend absorbs rounding errors: a quotient of 2.9999999999 gives 3 columns, not 2.
   */
  protected readonly columns = computed(() =>
    Math.floor(100 / communityColWidth(this.width()) + 1e-9),
  );
  private readonly textScale = inject(TextScale).factor;
  protected readonly rowHeight = computed(() => communityRowHeight(this.width(), this.textScale()));
  private readonly grid = viewChild(CommunityGridComponent);

  constructor() {
    const destroyRef = inject(DestroyRef);
    void this.recordVisit();
    effect((onCleanup) => {
      const sport = this.sport();
      if (!sport.sportCodeId) return;
      // Signals read while the list is reset must not become dependencies of this effect, or a
      // change in them would throw the user back to the first page.
      untracked(() => {
        this.wideList.set(true);
        this.getInfo(undefined);
      });
      // The call itself sends the request. Its result is a stream shared by all sports, so the old
      // subscription has to end before the effect runs again. Until the categories arrive it emits
      // undefined, which becomes an empty list.
      const cats = this.community.getCommunityCats(sport);
      const subscription = cats.subscribe((list) => this.cats.set(list ?? []));
      onCleanup(() => subscription.unsubscribe());
    });
    effect(() => {
      const link = this.linked();
      if (!link || this.listing.state() !== 'shown') return;
      // Cleared before opening, because a later return to the state "shown" would otherwise open
      // the same drawing again.
      this.linked.set(undefined);
      untracked(() => void this.openLinked(link));
    });
    effect(() => {
      // An open drawing needs the space of the categories.
      if (this.split.isOpen()) this.wideList.set(false);
    });
    // The drawing may have been renamed, rated or withdrawn in the viewer.
    whenClosed(this.split, () => this.refresh());
    // The page can still exist while it is hidden, and then needs no refresh.
    whenReturned(() => {
      if (this.column().nativeElement.checkVisibility()) this.refresh();
    });
    destroyRef.onDestroy(() => this.listing.stop());
  }

  /**
   * Links are compared by identity, so a request for an earlier link loses its effect even if the
   * new one has the same id. The viewer resolves to true for such an outdated request and for a
   * failed load; `linkExpired` is therefore emitted only if the server replied without a drawing.
   */
  private async openLinked(link: { id: string }): Promise<void> {
    const exists = await this.viewer.openLinked(link.id, () => this.link() === link);
    if (!exists) this.linkExpired.emit();
  }

  private async recordVisit(): Promise<void> {
    const isFirst = await this.actions.recordOnce('viewedCommunity');
    if (isFirst) (await this.services.get('levelUp'))?.getlevelUp();
  }

  /** Refreshes the list when the page is shown again. */
  refresh(): void {
    // Cards and viewer share indexes, which a refresh could shift while a drawing is open. Without
    // a grid, the refresh starts from index 0.
    if (!this.split.isOpen()) this.listing.refresh(this.grid()?.firstIndex ?? 0);
  }

  /**
   * Requests the categories again. The returned stream can be ignored, because the effect on the
   * sport is already subscribed to the same one.
   */
  protected readCats(): void {
    this.community.getCommunityCats(this.sport());
  }

  /**
   * An empty string stands for all categories. `getInfo` then sets the index to -1, whatever
   * `index` was passed.
   */
  protected openCategory(category: CommunityCategory | '', index?: number): void {
    if (index !== undefined) this.community.setCurrentCatIndex(index);
    this.getInfo(category || undefined, true);
  }

  /** Shows a category, or all of them, beginning with the first page. */
  protected getInfo(category: CommunityCategory | undefined, isChosen = false): void {
    if (!category) this.community.setCurrentCatIndex(-1);
    this.currentCat.set(category);
    this.newIndex.set(-1);
    // Only a choice by the user closes the open drawing; the reset after a change of sport leaves
    // it open.
    this.listing.open(this.sport(), category, () => {
      if (isChosen) this.split.close();
    });
  }

  protected goToSketch(index: number): void {
    this.viewer.open(index);
  }

  /**
   * Choosing "republish" switches between prebuilt and live pages, then loads the current category
   * again. The setting is kept in `CommunityService`, so it outlives this page.
   */
  protected async adminOptions(event: Event): Promise<void> {
    const { alwaysNew } = this.community;
    if ((await this.options.choose(event, alwaysNew)) !== 'republish') return;
    this.community.alwaysNew = !alwaysNew;
    this.getInfo(this.currentCat(), true);
  }
}
