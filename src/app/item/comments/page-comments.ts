import { inject, Injectable, signal } from '@angular/core';
import type { IDrill } from '../../core/records/drill';
import type { DrillRating } from './rating';
import { drillId } from '../drill-fields';
import { RatingsService } from './ratings.service';

/** The comments of one drill page, which come up when somebody asks for them. */
@Injectable()
export class PageComments {
  private readonly ratings = inject(RatingsService);
  readonly areOpen = signal(false);
  /** Unset while they load. */
  readonly list = signal<DrillRating[] | undefined>(undefined);
  readonly failed = signal(false);

  /** Fetches them again; `shown` is called whenever the section has changed. */
  open(drill: IDrill, shown: () => void): void {
    const before = this.list();
    this.areOpen.set(true);
    this.failed.set(false);
    this.ratings.getDrillComments(drillId(drill)).subscribe({
      next: (list) => {
        this.list.set(list);
        setTimeout(shown);
      },
      // The stream ends only when there is no list.
      complete: () => {
        this.list.set(before);
        this.failed.set(!before);
        setTimeout(shown);
      },
    });
  }
}
