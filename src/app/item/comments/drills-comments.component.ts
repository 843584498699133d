import { Component, computed, ElementRef, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextDraftsService } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { isPupil } from '../../account/user-record';
import { NavWithParamsService } from '../../core/nav-with-params.service';
import type { IDrill } from '../../core/records/drill';
import { ProfileThumbComponent } from '../../ui/cards/profile-thumb.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { OverlayService } from '../../ui/modal/overlay.service';
import { closeOnBack } from '../../ui/open-parts';
import type { DescribedSketch } from '../description/described-item';
import { drillId } from '../drill-fields';
import { UserFavouritesService } from '../favourites/user-favourites.service';
import type { MenuItem } from '../interaction/menu-item';
import { RateDrillComponent, type RateResult } from '../rate/rate-drill.component';
import { ReportService } from '../report/report.service';
import { CommentStaffService } from './comment-staff.service';
import {
  type CommentOption,
  DrillCommentOptionsComponent,
} from './drill-comment-options.component';
import { PageComments } from './page-comments';
import type { DrillComment, DrillRating, RatingPerson } from './rating';
import { loadedRatings, RatingsService } from './ratings.service';
import { WriteCommentComponent } from './write-comment.component';

/** Shows the comments on an item with their ratings and replies, and a field to write one. */
@Component({
  selector: 'app-drills-comments',
  imports: [IconComponent, ProfileThumbComponent, TranslatePipe, WriteCommentComponent],
  templateUrl: './drills-comments.component.html',
  styleUrl: './drills-comments.component.scss',
})
export class DrillsCommentsComponent {
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  private readonly ratings = inject(RatingsService);
  private readonly favourites = inject(UserFavouritesService);
  private readonly textDrafts = inject(TextDraftsService);
  private readonly staff = inject(CommentStaffService);
  private readonly reports = inject(ReportService);
  private readonly overlays = inject(OverlayService);
  private readonly navigation = inject(NavWithParamsService);
  /**
   * Provided by the page, because this component is destroyed when the user opens another item.
   */
  private readonly page = inject(PageComments);

  readonly drill = input<IDrill>();
  readonly sketch = input<DescribedSketch>();
  /** Undefined while the page loads them. */
  readonly drillComments = input<DrillRating[]>();
  readonly inputFocus = input(false);
  /** False for the item's owner, who can only reply. */
  readonly canComment = input(true);

  private readonly signedIn = inject(UserAccountService).currentUser();
  protected readonly user = this.signedIn.user;
  /** Pupils don't write where other coaches read it. */
  protected readonly isPupil = isPupil(this.signedIn);
  private readonly item = computed(
    () => ({ drill: this.drill(), sketch: this.sketch() }) as MenuItem,
  );
  protected readonly entries = computed(() =>
    this.drillComments()?.flatMap((rating) => {
      const { comment } = rating;
      return comment && !comment.deletorDate ? { rating, comment } : [];
    }),
  );

  /** Id of the comment thread that shows the reply form. */
  protected readonly replyRoot = signal<number | undefined>(undefined);
  protected readonly commented = computed(() => {
    const { drill, sketch } = this.item();
    return drill ? `drill ${drillId(drill)}` : `item ${sketch.customPracticeId}`;
  });

  protected readonly replyDraftKey = computed(() => `reply to drill comment ${this.replyRoot()}`);

  constructor() {
    const isReplying = () => this.replyRoot() !== undefined;
    closeOnBack(isReplying, () => this.replyRoot.set(undefined));
  }

  /**
   * Sends a comment. Users who haven't rated the item are asked for a rating first, unless they have
   * left its page meanwhile.
   */
  protected readonly comment = async (text: string): Promise<boolean> => {
    const item = this.item();
    const own = this.ratings.ratingsBy(this.user?.userAccountId ?? -1, item);
    const isRated = (await loadedRatings(own)).length > 0;
    if (!isRated && this.host.checkVisibility() && !(await this.rate(item))) return false;
    await this.favourites.commentDrill(item.drill, item.sketch, text);
    void this.refresh();
    return true;
  };

  private async rate({ drill, sketch }: MenuItem): Promise<boolean> {
    const { data } = await this.overlays.open<RateResult>({
      component: RateDrillComponent,
      componentProps: { drill, customPractice: sketch, afterComment: true },
      cssClass: 'rateDrillModal',
      backdropDismiss: false,
    });
    return !!data?.sendComment;
  }

  /**
   * Reloads the list. If that fails, the old list stays, because the comment itself has been saved.
   */
  private async refresh(): Promise<void> {
    const list = loadedRatings(this.ratings.commentsOn(this.item()));
    await list.then(
      (ratings) => this.page.list.set(ratings),
      () => undefined,
    );
  }

  /** Returns one entry for each filled star; empty stars aren't shown. */
  protected starsOf({ rating }: DrillRating): unknown[] {
    return Array.from({ length: Math.round(rating) || 0 });
  }

  protected showReply(rootCommentId: number | undefined): void {
    this.replyRoot.set(rootCommentId);
  }

  protected readonly reply = async (text: string): Promise<boolean> => {
    const root = this.replyRoot();
    const thread = this.entries()?.find(({ rating }) => rating.rootCommentId === root);
    if (!thread) return false;
    await this.ratings.reply(this.item(), thread.rating, text);
    // The user may have opened the form for another comment meanwhile, or written more.
    if (this.replyRoot() === root && !this.textDrafts.unsent(this.replyDraftKey()))
      this.replyRoot.set(undefined);
    void this.refresh();
    return true;
  };

  async adminOptions(event: Event, comment: DrillComment, rating: DrillRating): Promise<void> {
    event.stopPropagation();
    const inputs = { adminAccess: !!this.user?.adminAccess, canReply: !this.isPupil };
    const option = await this.overlays.choose<CommentOption>(
      event,
      DrillCommentOptionsComponent,
      inputs,
      'Options of the comment',
    );
    if (await this.act(option, comment, rating)) {
      // A new array, because the records were changed in place.
      this.page.list.update((list) => list && [...list]);
    }
  }

  /** Carries out a menu entry. Resolves to true if the comment must be rendered again. */
  private async act(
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
        return this.staff.changeRating(this.item(), rating);
      case 'delete':
        if (await this.staff.deleteRating(this.item(), rating)) this.drop(rating);
        return false;
      case 'deleteJustComment':
        return this.staff.deleteComment(this.item(), comment);
      default:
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
