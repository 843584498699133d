import {
  ApplicationRef,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  signal,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { injectUser } from '../../account/signed-in';
import { isPupil } from '../../account/user-record';
import { moveFocus } from '../../core/focus/last-used-element';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { WriteCommentComponent } from '../../item/comments/write-comment.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { PlansService } from '../plans.service';
import type { PlanSummary, RatingComment, SessionRating } from '../published-plan';

const STEP = 5;

/** The comments written with star ratings, five at a time, and the replies to them. */
@Component({
  selector: 'app-session-comments',
  imports: [ProfileThumbComponent, StarRowComponent, TranslatePipe, WriteCommentComponent],
  templateUrl: './session-comments.component.html',
  styleUrl: './session-comments.component.scss',
})
export class SessionCommentsComponent {
  private readonly app = inject(ApplicationRef);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly plans = inject(PlansService);
  private readonly navigation = inject(NavWithParamsService);
  private readonly user = injectUser();

  readonly sessionComments = input.required<readonly SessionRating[]>();
  readonly session = input.required<PlanSummary>();

  /** Pupils can't write here, because coaches everywhere would read it with their names. */
  protected readonly canReply = computed(() => !isPupil(this.user()));
  protected readonly maxLength = signal(STEP);
  protected readonly threads = computed(() =>
    this.sessionComments().slice(0, this.maxLength()).map(readThread),
  );
  /** Id of the comment whose reply box is open. */
  protected readonly replyRoot = signal<number | undefined>(undefined);

  /** Also moves the focus to the first new comment, because the button is now below them all. */
  protected loadMore(): void {
    const first = this.maxLength();
    this.maxLength.set(first + STEP);
    this.app.tick();
    const next = this.host.querySelectorAll('article')[first];
    next.tabIndex = -1;
    moveFocus(next);
  }

  protected showReply(commentId: number): void {
    this.replyRoot.set(commentId);
  }

  protected readonly reply = async (text: string): Promise<boolean> => {
    const root = this.replyRoot();
    const thread = this.threads().find(({ rating }) => rating.rootCommentId === root);
    if (!thread) return false;
    await this.plans.replyToSession(this.session().sessionEntityId, thread.rating, text);
    // The user may have begun another reply meanwhile.
    this.replyRoot.update((open) => (open === root ? undefined : open));
    this.plans.renewRatings(this.session().sessionEntityId);
    return true;
  };

  protected openProfile(user: Person | undefined): void {
    if (user) this.navigation.doNav({ profile: user.userAccountId }, { user });
  }
}

interface Thread {
  rating: SessionRating;
  /** The comment written with the rating; empty if it was deleted. */
  own: RatingComment[];
  replies: RatingComment[];
}

function readThread(rating: SessionRating): Thread {
  const notDeleted = (rating.comments ?? []).filter(({ deletorDate }) => deletorDate === '');
  const isOwn = ({ commentId }: RatingComment) => commentId === rating.rootCommentId;
  return {
    rating,
    own: notDeleted.filter(isOwn),
    replies: notDeleted.filter((comment) => !isOwn(comment)),
  };
}
