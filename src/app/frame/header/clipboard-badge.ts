/*
 * Keeps the number of clipboard entries in a signal that follows the clipboard's stream. The
 * service is requested once the promise of FirstPageService has resolved; until its first value
 * arrives, or if there is no service, the count is 0.
 */
import { inject, Service, type Signal, signal } from '@angular/core';
import { FirstPageService } from '../../core/first-page.service';
import { loadWithRetry } from '../../core/load-when-wanted';
import { FRAME_SECTIONS, SectionServices } from '../sections';

/** How many items the clipboard holds, for the buttons that open it. */
@Service()
export class ClipboardBadge {
  private readonly items = signal(0);
  readonly count: Signal<number> = this.items.asReadonly();
  /** Whether the clipboard can be opened. */
  readonly canOpen = !!inject(FRAME_SECTIONS).pages.clipboard;

  constructor() {
    const services = inject(SectionServices);
    void inject(FirstPageService)
      .whole.then(() => loadWithRetry(() => services.get('clipboard')))
      .then((service) =>
        service?.getClipboard().subscribe((clipboard) => {
          // A missing clipboard or list counts as empty. Deleted entries are left out, so three
          // entries with one deleted give 2.
          const entries = clipboard?.sessionPractices ?? [];
          this.items.set(entries.filter((entry) => !entry.deleted).length);
        }),
      );
  }
}
