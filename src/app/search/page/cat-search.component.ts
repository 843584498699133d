/*
 * Lays out the found categories as buttons in a grid whose number of columns follows the width
 * passed in by the parent, and reports which one was clicked.
 */
import { Component, computed, input, output } from '@angular/core';
import type { SportCategory } from '../../drills/drill';
import { CategoryCardComponent } from './category-card.component';

/** Shows all categories that were found. */
@Component({
  selector: 'app-cat-search',
  imports: [CategoryCardComponent],
  template: `
    @for (category of categoryResults(); track category.catFolder; let index = $index) {
      <button type="button" (click)="openCategory.emit(index)">
        <app-category-card [category]="category" />
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      align-content: start;
      flex: 1;
      overflow: auto;
      padding: var(--space-2) var(--space-4) 90px;
      gap: var(--space-2);
    }

    button {
      min-width: 0;
      padding: 0;
      border-radius: var(--corner);
    }
  `,
  host: { '[style.grid-template-columns]': '"repeat(" + columns() + ", minmax(0, 1fr))"' },
})
export class CatSearchComponent {
  readonly categoryResults = input.required<readonly SportCategory[]>();
  /** Width of the column that holds the tiles, in px. */
  readonly width = input.required<number>();
  /**
   * Position in categoryResults, not the category itself, so the receiver must look it up in a
   * list of the same order.
   */
  readonly openCategory = output<number>();
  /**
   * A width of 767 gives one column, 768 gives two and 1024 gives three.
   */
  protected readonly columns = computed(() => {
    const width = this.width();
    return width < 768 ? 1 : width < 1024 ? 2 : 3;
  });
}
