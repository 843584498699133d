import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { PlansService, type Ratings } from '../plans.service';
import type { SessionRating } from '../published-plan';
import { SharedCommentsService, type SharedItem } from '../shared-comments.service';

/** Ratings and conversations about a plan while its page is shown. */
export class PlanVoices {
  private readonly plans = inject(PlansService);
  private readonly threads = inject(SharedCommentsService);

  /** Undefined until they have loaded, null if that failed. */
  readonly ratings = signal<Ratings>(undefined);
  readonly comments = computed(() => this.ratings()?.filter(hasWords));
  /** The conversations of people who share the plan. */
  readonly sharedComments = signal<SharedItem[]>([]);
  readonly hasUnread = signal(false);
  private readonly asked = signal(0);

  /**
   * `rated` is the id of the plan whose ratings to load, `shared` that of the plan whose
   * conversations to load; undefined loads nothing.
   */
  constructor(
    private readonly rated: Signal<number | undefined>,
    shared: Signal<number | undefined>,
  ) {
    effect((onCleanup) => {
      const id = shared();
      if (!id) return;
      const talk = untracked(() => this.threads.getSharedComments(id)).subscribe((data) => {
        this.sharedComments.set(data?.sharedComments ?? []);
        this.hasUnread.set(this.sharedComments().some((item) => item.unviewedCommentsCount > 0));
      });
      onCleanup(() => talk.unsubscribe());
    });
    let last: number | undefined;
    effect((onCleanup) => {
      const id = rated();
      this.asked();
      if (!id) return;
      // Don't show the ratings of another plan.
      if (id !== last) this.ratings.set(undefined);
      last = id;
      const ratings = untracked(() => this.plans.getTheSessionRatings(id)).subscribe((list) =>
        // Keep the old ratings while new ones are loading, and if that fails.
        this.ratings.update((before) => list ?? before ?? list),
      );
      onCleanup(() => ratings.unsubscribe());
    });
  }

  /** Loads ratings that were written while the page was open. */
  renew(): void {
    const id = this.rated();
    if (id) this.plans.renewRatings(id);
  }

  askAgain(): void {
    this.ratings.set(undefined);
    this.asked.update((count) => count + 1);
  }
}

const hasWords = ({ commentText }: SessionRating): boolean => commentText !== '';
