import { computed, effect, inject, type Signal, signal, untracked } from '@angular/core';
import { PlansService, type Ratings } from '../plans.service';
import type { SessionRating } from '../published-plan';
import { SharedCommentsService, type SharedItem } from '../shared-comments.service';

/** What others say of a plan while its page is in view: their ratings, and the talk about it. */
export class PlanVoices {
  private readonly plans = inject(PlansService);
  private readonly threads = inject(SharedCommentsService);

  /** Unset until they have come once; null when they did not come. */
  readonly ratings = signal<Ratings>(undefined);
  readonly comments = computed(() => this.ratings()?.filter(hasWords));
  /** The talk of those with whom the plan is shared. */
  readonly sharedComments = signal<SharedItem[]>([]);
  readonly hasUnread = signal(false);
  private readonly asked = signal(0);

  /** Ratings are followed for a `rated` plan, the talk about a `shared` one; nothing of others. */
  constructor(rated: Signal<number | undefined>, shared: Signal<number | undefined>) {
    effect((onCleanup) => {
      const id = shared();
      if (!id) return;
      const talk = untracked(() => this.threads.getSharedComments(id)).subscribe((data) => {
        this.sharedComments.set(data?.sharedComments ?? []);
        this.hasUnread.set(this.sharedComments().some((item) => item.unviewedCommentsCount > 0));
      });
      onCleanup(() => talk.unsubscribe());
    });
    effect((onCleanup) => {
      const id = rated();
      this.asked();
      if (!id) return;
      const ratings = untracked(() => this.plans.getTheSessionRatings(id)).subscribe((list) =>
        // While they are fetched anew, the old ones stay.
        this.ratings.update((before) => (list === undefined ? before : list)),
      );
      onCleanup(() => ratings.unsubscribe());
    });
  }

  askAgain(): void {
    this.ratings.set(undefined);
    this.asked.update((count) => count + 1);
  }
}

const hasWords = ({ commentText }: SessionRating): boolean => commentText !== '';
