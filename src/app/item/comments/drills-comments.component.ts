import {
  afterRenderEffect,
  Component,
  computed,
  ElementRef,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { form, FormField } from '@angular/forms/signals';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { TranslatePipe } from '@ngx-translate/core';
import { filter, firstValueFrom, type Observable } from 'rxjs';
import { keepWords, KeptWordsService } from '../../account/kept-words.service';
import { drillId } from '../drill-fields';
import { UserAccountService } from '../../account/user-account.service';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import { UserFavouritesService } from '../favourites/user-favourites.service';
import { IconComponent } from '../../ui/icon/icon.component';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { SendButtonComponent } from '../../ui/fields/send-button.component';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { textLength } from '../../ui/text-length';
import type { IDrill } from '../../core/records/drill';
import type { DrillComment, DrillRating, RatingPerson } from './rating';
import { RatingsService } from './ratings.service';
import { PageComments } from './page-comments';
import { ReportService } from '../report/report.service';
import type { RateResult } from '../rate/rate-drill.component';
import { CommentStaffService } from './comment-staff.service';
import type { CommentOption } from './drill-comment-options.component';

/** How much of the page's foot the floating buttons take; px. */
const FLOATING = 90;

/** The comments on a drill, with their ratings and replies, and the field for one's own. */
@Component({
  selector: 'app-drills-comments',
  imports: [
    FormField,
    IconComponent,
    ProfileThumbComponent,
    SendButtonComponent,
    TextBoxComponent,
    TranslatePipe,
  ],
  templateUrl: './drills-comments.component.html',
  styleUrl: './drills-comments.component.scss',
})
export class DrillsCommentsComponent {
  private readonly ratings = inject(RatingsService);
  private readonly favourites = inject(UserFavouritesService);
  private readonly staff = inject(CommentStaffService);
  private readonly reports = inject(ReportService);
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  private readonly navigation = inject(NavWithParamsService);
  /** Outlives this section, which goes whenever the reader looks at another drill. */
  private readonly page = inject(PageComments);

  readonly drill = input.required<IDrill>();
  /** Unset while the page still fetches them. */
  readonly drillComments = input<DrillRating[]>();
  readonly inputFocus = input(false);

  protected readonly user = inject(UserAccountService).currentUser().user;
  protected readonly entries = computed(() =>
    this.drillComments()?.flatMap((rating) => {
      const { comment } = rating;
      return comment && !comment.deletorDate ? { rating, comment } : [];
    }),
  );

  protected readonly commentForm = form(signal({ commentText: '' }), (fields) =>
    textLength(fields.commentText, 'Comment', 6, 200),
  );
  protected readonly replyForm = form(signal({ replyText: '' }), (fields) =>
    textLength(fields.replyText, 'Reply', 6, 200),
  );
  protected readonly saving = signal(false);
  protected readonly replySaving = signal(false);
  /** The comment thread under which the reply form stands. */
  protected readonly replyRoot = signal<number | undefined>(undefined);
  /** What went wrong with one's own comment or reply. */
  protected readonly commentTrouble = signal('');
  protected readonly replyTrouble = signal('');
  private readonly commentBox = viewChild<TextBoxComponent>('commentBox');
  private readonly replyBox = viewChild<TextBoxComponent>('replyBox');
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly kept = inject(KeptWordsService);
  private readonly typedComment = keepWords(
    this.commentForm.commentText().value,
    () => `comment on drill ${drillId(this.drill())}`,
  );
  private readonly replyPlace = computed(() => {
    const root = this.replyRoot();
    return root ? `reply to drill comment ${root}` : undefined;
  });

  constructor() {
    keepWords(this.replyForm.replyText().value, this.replyPlace);
    afterRenderEffect(() => {
      if (this.inputFocus()) this.commentBox()?.focus();
    });
    afterRenderEffect(() => {
      if (this.replyRoot()) this.replyBox()?.focus();
    });
    afterRenderEffect(() => {
      this.commentForm().value();
      this.replyForm().value();
      const isInTrouble = !!this.commentTrouble() || !!this.replyTrouble();
      this.keepInSight(isInTrouble ? '.reported:not(:empty)' : 'form:focus-within');
    });
  }

  /** What grows or appears at the foot of the page would lie under the buttons that float there. */
  private keepInSight(selector: string): void {
    const area = this.host.closest('ion-content');
    const form = this.host.querySelector(selector)?.closest('form');
    if (!area || !form) return;
    const lowest = area.getBoundingClientRect().bottom - FLOATING;
    const hidden = form.getBoundingClientRect().bottom - lowest;
    if (hidden > 0) void area.scrollByPoint(0, hidden, 0);
  }

  /** Sends the typed comment; who has not rated the drill is asked for the stars first. */
  async comment(event?: Event): Promise<void> {
    event?.preventDefault();
    if (this.commentForm().invalid() || this.saving()) return;
    this.saving.set(true);
    this.commentTrouble.set('');
    try {
      const { practiceVariantId } = this.drill();
      const own = this.ratings.checkDrillRatings(practiceVariantId, this.user?.userAccountId ?? -1);
      const isRated = (await arrived(own)).length > 0;
      if (isRated || (await this.rateDrill())) await this.sendComment();
    } catch {
      this.commentTrouble.set('Your comment was not saved. Please try again.');
    } finally {
      this.saving.set(false);
    }
  }

  private async rateDrill(): Promise<boolean> {
    const { RateDrillComponent } = await import('../rate/rate-drill.component');
    const modal = await this.modals.create({
      component: RateDrillComponent,
      componentProps: { drill: this.drill(), afterComment: true },
      cssClass: 'rateDrillModal',
      backdropDismiss: false,
    });
    await modal.present();
    const { data } = await modal.onDidDismiss<RateResult>();
    return !!data?.sendComment;
  }

  private async sendComment(): Promise<void> {
    await this.typedComment.send((text) =>
      this.favourites.commentDrill(this.drill(), undefined, text),
    );
    await this.refresh();
  }

  /** A list that does not come leaves the old one: what was sent is saved. */
  private async refresh(): Promise<void> {
    const list = arrived(this.ratings.getDrillComments(this.drill().practiceVariantId));
    await list.then(
      (ratings) => this.page.list.set(ratings),
      () => undefined,
    );
  }

  /** One filled star for each point; none are shown empty. */
  protected starsOf({ rating }: DrillRating): unknown[] {
    return Array.from({ length: Math.round(rating) || 0 });
  }

  protected showReply(rootCommentId: number | undefined): void {
    this.replyTrouble.set('');
    this.replyRoot.set(rootCommentId);
  }

  async reply(event: Event, practiceVariantRatingId: number): Promise<void> {
    event.preventDefault();
    if (this.replyForm().invalid() || this.replySaving()) return;
    this.replySaving.set(true);
    this.replyTrouble.set('');
    const { replyText } = this.replyForm().value();
    const place = this.replyPlace();
    try {
      await this.ratings.replyToDrill(practiceVariantRatingId, replyText);
      if (place) this.kept.forget(place);
      this.replyRoot.set(undefined);
    } catch {
      this.replyTrouble.set('Your reply was not saved. Please try again.');
      return;
    } finally {
      this.replySaving.set(false);
    }
    await this.refresh();
  }

  async adminOptions(event: Event, comment: DrillComment, rating: DrillRating): Promise<void> {
    event.stopPropagation();
    const { DrillCommentOptionsComponent } = await import('./drill-comment-options.component');
    const popover = await this.popovers.create({
      component: DrillCommentOptionsComponent,
      componentProps: { adminAccess: !!this.user?.adminAccess },
      event,
      mode: 'ios',
      cssClass: 'sessionOptions',
      htmlAttributes: { 'aria-label': 'Options of the comment' },
    });
    await popover.present();
    const { data } = await popover.onDidDismiss<CommentOption>();
    if (await this.carryOut(data, comment, rating)) {
      // The records changed in place.
      this.page.list.update((list) => list && [...list]);
    }
  }

  /** Whether something changed that shows. */
  private async carryOut(
    option: CommentOption | undefined,
    comment: DrillComment,
    rating: DrillRating,
  ): Promise<boolean> {
    switch (option) {
      case 'reply':
        this.showReply(comment.rootCommentId);
        return false;
      case 'report':
        return this.report(comment);
      case 'clearFlags':
        return this.staff.clearFlags(comment);
      case 'changeRating':
        return this.staff.changeRating(this.drill().practiceVariantId, rating);
      case 'delete':
        if (await this.staff.deleteRating(rating)) this.drop(rating);
        return false;
      case 'deleteJustComment':
        return this.staff.deleteComment(comment);
      default:
        alert('not done');
        return false;
    }
  }

  private drop({ practiceVariantRatingId: id }: DrillRating): void {
    this.page.list.update((list) => list?.filter((one) => one.practiceVariantRatingId !== id));
  }

  private async report(comment: DrillComment): Promise<boolean> {
    const thanks = 'Thank you, this comment  has been reported to the Kestrova Team.';
    const isSent = await this.reports.report('Comment', comment, thanks);
    if (isSent) comment.flaggedInappropriate = String(Date.now());
    return isSent;
  }

  protected openProfile(event: Event, user: RatingPerson | undefined): void {
    event.stopPropagation();
    if (user) this.navigation.doNav({ profile: user.userAccountId }, { user });
  }
}

/** The list of a stream that is unset until it comes; fails when the stream ends without one. */
function arrived(stream: Observable<DrillRating[] | undefined>): Promise<DrillRating[]> {
  return firstValueFrom(stream.pipe(filter((list) => !!list)));
}
