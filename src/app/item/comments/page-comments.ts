import { inject, Injectable, signal } from '@angular/core';
import type { Subscription } from 'rxjs';
import { drillId } from '../drill-fields';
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
  private id: number | undefined;
  private loading: Subscription | undefined;

  /**
   * Opens the section and loads the comments again. Calls `shown` after each change of the section.
   */
  open(item: MenuItem, shown: () => void): void {
    this.areOpen.set(true);
    this.load(item, () => setTimeout(shown));
  }

  /** Loads the comments. If that fails, the old ones of the same item stay. */
  load(item: MenuItem, changed: () => void = () => undefined): void {
    const id = item.drill ? drillId(item.drill) : item.sketch.customPracticeId;
    if (id !== this.id) this.list.set(undefined);
    this.id = id;
    this.failed.set(false);
    this.loading?.unsubscribe();
    this.loading = this.ratings.commentsOn(item).subscribe({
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
