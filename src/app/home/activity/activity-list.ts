import { signal } from '@angular/core';
import type { Observable, Subscription } from 'rxjs';
import type { InteractionNotification } from '../../item/notification/interaction-notification';

/** Loads a page of activity, newest first. Emits undefined if the reply has no list. */
export type ReadPage = (
  page: number,
  last: InteractionNotification | undefined,
) => Observable<InteractionNotification[] | undefined>;

/**
 * Activity of coaches, loaded page by page. `begin` cancels running requests, so that the activity
 * of two sports or users is never mixed.
 */
export class ActivityList {
  private readonly list = signal<readonly InteractionNotification[] | undefined>(undefined);
  /** Absent until the first page is loaded. */
  readonly records = this.list.asReadonly();
  readonly state = signal<'calm' | 'loading' | 'failed'>('calm');
  /** Whether there are no older records. */
  readonly isComplete = signal(false);
  private read: ReadPage | undefined;
  private page = 0;
  /** The page that was requested last. */
  private asked = 0;
  private request: Subscription | undefined;

  /** Loads the newest page. The old records are shown until then. */
  begin(read: ReadPage): void {
    this.read = read;
    this.load(0);
  }

  loadMore(): void {
    if (!this.list()?.length || this.isComplete() || this.state() === 'loading') return;
    this.load(this.page + 1);
  }

  tryAgain(): void {
    this.load(this.asked);
  }

  clear(): void {
    this.request?.unsubscribe();
    this.read = undefined;
    this.list.set(undefined);
    this.state.set('calm');
    this.isComplete.set(false);
  }

  private load(page: number): void {
    this.request?.unsubscribe();
    this.asked = page;
    this.state.set('loading');
    const shown = page ? (this.list() ?? []) : [];
    this.request = this.read?.(page, shown.at(-1)).subscribe({
      next: (records) => this.take(page, shown, records),
      error: () => this.state.set('failed'),
    });
  }

  private take(
    page: number,
    shown: readonly InteractionNotification[],
    records: InteractionNotification[] | undefined,
  ): void {
    this.state.set(records ? 'calm' : 'failed');
    if (!records) return;
    this.page = page;
    const known = new Set(shown.map(({ interactionNotificationId: id }) => id));
    const fresh = records.filter(({ interactionNotificationId: id }) => !known.has(id));
    this.isComplete.set(!fresh.length);
    this.list.set([...shown, ...fresh]);
  }
}
