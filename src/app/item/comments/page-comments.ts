import { inject, Injectable, signal } from '@angular/core';
import type { IDrill } from '../../core/records/drill';
import type { DrillRating } from './rating';
import { drillId } from '../drill-fields';
import { RatingsService } from './ratings.service';

/** The comments of a drill's page, loaded when the user opens them. */
@Injectable()
export class PageComments {
  private readonly ratings = inject(RatingsService);
  readonly areOpen = signal(false);
  /** Undefined while loading. */
  readonly list = signal<DrillRating[] | undefined>(undefined);
  readonly failed = signal(false);

  /**
   * Opens the section and loads the comments again. Calls `shown` after each change of the section.
   */
  open(drill: IDrill, shown: () => void): void {
    const before = this.list();
    this.areOpen.set(true);
    this.failed.set(false);
    this.ratings.getDrillComments(drillId(drill)).subscribe({
      next: (list) => {
        this.list.set(list);
        setTimeout(shown);
      },
      // The stream completes only if there is no list.
      complete: () => {
        this.list.set(before);
        this.failed.set(!before);
        setTimeout(shown);
      },
    });
  }
}
