import {
  afterRenderEffect,
  Component,
  computed,
  DestroyRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { Subscription } from 'rxjs';
import { keepWords, KeptWordsService } from '../../account/kept-words.service';
import { signedInPerson } from '../../account/signed-in';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { Person } from '../../core/records/person';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { StarRowComponent } from '../../ui/cards/star-row.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import { PlansService, RATINGS_FRESH } from '../plans.service';
import type { PlanSummary, RatingComment, SessionRating } from '../published-plan';

const STEP = 5;

/** What people wrote with their stars, five at a time, and the replies to it. */
@Component({
  selector: 'app-session-comments',
  imports: [
    FormField,
    ProfileThumbComponent,
    SendButtonComponent,
    StarRowComponent,
    TextBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './session-comments.component.html',
  styleUrl: './session-comments.component.scss',
})
export class SessionCommentsComponent {
  private readonly plans = inject(PlansService);
  private readonly navigation = inject(NavWithParamsService);

  readonly sessionComments = input.required<readonly SessionRating[]>();
  readonly session = input.required<PlanSummary>();

  protected readonly user = signedInPerson();
  protected readonly maxLength = signal(STEP);
  protected readonly threads = computed(() =>
    this.sessionComments().slice(0, this.maxLength()).map(readThread),
  );
  /** The comment under which the reply box stands. */
  protected readonly replyRoot = signal<number | undefined>(undefined);
  protected readonly replyForm = form(signal({ replyText: '' }), (fields) =>
    textLength(fields.replyText, 'Reply', 6, 200),
  );
  protected readonly replySaving = signal(false);
  protected readonly trouble = signal('');
  private readonly replyBox = viewChild(TextBoxComponent);
  private renewing: ReturnType<typeof setTimeout> | undefined;
  private following: Subscription | undefined;

  private readonly kept = inject(KeptWordsService);
  private readonly replyPlace = computed(() => {
    const root = this.replyRoot();
    return root ? `reply to plan comment ${root}` : undefined;
  });

  constructor() {
    keepWords(this.replyForm.replyText().value, this.replyPlace);
    afterRenderEffect(() => {
      if (this.replyRoot()) this.replyBox()?.focus();
    });
    inject(DestroyRef).onDestroy(() => {
      clearTimeout(this.renewing);
      this.following?.unsubscribe();
    });
  }

  protected loadMore(): void {
    this.maxLength.update((length) => length + STEP);
  }

  protected showReply(commentId: number): void {
    this.trouble.set('');
    this.replyRoot.set(commentId);
  }

  /** The text stays in its field until the server has it. */
  async reply(event: Event, sessionRatingId: number): Promise<void> {
    event.preventDefault();
    if (this.replyForm().invalid() || this.replySaving()) return;
    this.replySaving.set(true);
    this.trouble.set('');
    const place = this.replyPlace();
    try {
      await this.plans.replyToSession(sessionRatingId, this.replyForm().value().replyText);
      if (place) this.kept.forget(place);
      this.replyRoot.set(undefined);
      this.replyForm().reset();
      this.renew();
    } catch {
      this.trouble.set('Your reply was not saved. Please try again.');
    } finally {
      this.replySaving.set(false);
    }
  }

  /** The page follows the ratings; they are only given anew when the last ones are old enough. */
  private renew(): void {
    const ask = () => {
      this.following?.unsubscribe();
      const id = this.session().sessionEntityId;
      this.following = this.plans.getTheSessionRatings(id).subscribe();
    };
    ask();
    clearTimeout(this.renewing);
    this.renewing = setTimeout(ask, RATINGS_FRESH);
  }

  protected openProfile(user: Person | undefined): void {
    if (user) this.navigation.doNav({ profile: user.userAccountId }, { user });
  }
}

interface Thread {
  rating: SessionRating;
  /** The rating's own words, unless they were taken back. */
  own: RatingComment[];
  replies: RatingComment[];
}

function readThread(rating: SessionRating): Thread {
  const standing = rating.comments.filter(({ deletorDate }) => deletorDate === '');
  const isOwn = ({ commentId }: RatingComment) => commentId === rating.rootCommentId;
  return {
    rating,
    own: standing.filter(isOwn),
    replies: standing.filter((comment) => !isOwn(comment)),
  };
}
