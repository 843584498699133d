import { inject, Injectable, signal } from '@angular/core';
import type { MenuItem } from '../interaction/menu-item';
import type { DrillRating } from './rating';
import { RatingsService } from './ratings.service';

/** The comments on an item's page. */
@Injectable()
export class PageComments {
  private readonly ratings = inject(RatingsService);
  /** Whether the user has opened the section. */
  readonly areOpen = signal(false);
  /** Undefined until they are loaded for the first time. */
  readonly list = signal<DrillRating[] | undefined>(undefined);
  readonly failed = signal(false);

  /**
   * Opens the section and loads the comments again. Calls `shown` after each change of the section.
   */
  open(item: MenuItem, shown: () => void): void {
    this.areOpen.set(true);
    this.load(item, () => setTimeout(shown));
  }

  /** Loads the comments. If that fails, the old ones stay. */
  load(item: MenuItem, changed: () => void = () => undefined): void {
    this.failed.set(false);
    this.ratings.commentsOn(item).subscribe({
      next: (list) => {
        if (list) this.list.set(list);
        changed();
      },
      // The stream completes only if there is no list.
      complete: () => {
        this.failed.set(!this.list());
        changed();
      },
    });
  }
}
