import { computed, inject, Injectable, linkedSignal, signal } from '@angular/core';
import { filterCount, type FolderFilter, hidesKinds, NO_FILTER } from '../folder-filter';
import {
  filterFolderArray,
  filterSessionAndDrillArray,
  type ItemOrder,
  orderItems,
} from './folder-grid';
import { OpenFolder } from './open-folder';

const SEARCH_PAUSE = 1000;

/** Order, search and filter of one folder page. */
@Injectable()
export class FolderView {
  private readonly open = inject(OpenFolder);

  private readonly usualOrder = computed<ItemOrder>(() =>
    this.open.isHub() || this.open.record()?.bespokeClass ? 'title' : 'date',
  );
  /** Keeps the order that the user chose, even when the folder is loaded again. */
  readonly order = linkedSignal(() => this.usualOrder());
  readonly searchTerm = signal('');
  /** The search term applied to the lists, shortly after the user stops typing. */
  readonly appliedTerm = signal('');
  readonly loadingSearch = signal(false);
  private searchTimer: ReturnType<typeof setTimeout> | undefined;
  readonly filter = signal<FolderFilter>(NO_FILTER);
  readonly filterCount = computed(() => filterCount(this.filter()));
  readonly isFiltered = computed(() => hidesKinds(this.filter()));

  /**
   * All plans and items in their order, including those hidden by the filter. The viewer shows them
   * all.
   */
  readonly ordered = computed(() => orderItems(this.open.contents()?.items ?? [], this.order()));
  readonly items = computed(() => filterSessionAndDrillArray(this.ordered(), this.appliedTerm()));
  readonly folders = computed(() =>
    filterFolderArray(this.open.contents()?.folders ?? [], this.appliedTerm()),
  );

  searching(term: string): void {
    this.searchTerm.set(term);
    this.loadingSearch.set(true);
    clearTimeout(this.searchTimer);
    this.searchTimer = setTimeout(() => this.applySearch(), SEARCH_PAUSE);
  }

  /** Applies the search term now, without waiting for more letters. */
  applySearch(): void {
    clearTimeout(this.searchTimer);
    this.appliedTerm.set(this.searchTerm());
    this.loadingSearch.set(false);
  }

  endSearch(): void {
    this.searchTerm.set('');
    this.applySearch();
  }

  /** Ends the search and the filter, which would hide what was just added. */
  showAll(): void {
    this.endSearch();
    this.filter.set(NO_FILTER);
  }

  clearSearch(field: HTMLInputElement): void {
    this.endSearch();
    field.focus();
  }
}
