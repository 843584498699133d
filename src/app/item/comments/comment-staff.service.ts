import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { AlertService } from '../../core/alert.service';
import { ApiService } from '../../core/api.service';
import type { Values } from '../../core/http/query';
import { sendAndConfirm, failureMessage } from '../../core/http/send-and-confirm';
import { drillId } from '../drill-fields';
import type { MenuItem } from '../interaction/menu-item';
import type { DrillComment, DrillRating } from './rating';
import { loadedRatings, RatingsService } from './ratings.service';

const STAFF_ONLY = '\n\nOnly admin have this button';

/**
 * Staff actions on other users' comments. Each resolves to true if the record was changed. The
 * server checks the user's rights again.
 */
@Service()
export class CommentStaffService {
  private readonly api = inject(ApiService);
  private readonly alerts = inject(AlertService);
  private readonly account = inject(UserAccountService);
  private readonly ratings = inject(RatingsService);

  async clearFlags(comment: DrillComment): Promise<boolean> {
    const query = { commentId: comment.commentId };
    const request = this.api.getKvText('/drills/ClearReportFlags.do', query);
    if (!(await sendAndConfirm(request).catch(() => false))) return false;
    const cleared = { flaggedAdvertisement: false, flaggedInappropriate: false };
    Object.assign(comment, cleared, { flaggedDuplicate: false });
    return true;
  }

  async changeRating({ drill, sketch }: MenuItem, rating: DrillRating): Promise<boolean> {
    if (!this.account.currentUser().user?.superAdmin) return false;
    const answer = prompt('What star rating do you want it to be?');
    if (!answer) return false;
    const question = `Are you sure you want to update this rating to be: ${answer} stars?`;
    if (!confirm(question)) return false;
    const author = rating.comment?.user?.userAccountId;
    const [path, id]: [string, Values] = drill
      ? ['drills/RateDrill.do', { pvId: drillId(drill) }]
      : ['drills/Sketches/Rate.do', { customPracticeId: sketch.customPracticeId }];
    try {
      await sendAndConfirm(this.api.getKvText(path, { ...id, uaId: author, rating: answer }));
    } catch (error) {
      alert(failureMessage(error, 'There was an error saving the rating', 'the rating was saved'));
      return false;
    }
    rating.rating = Number(answer);
    alert('The rating has been updated');
    return true;
  }

  deleteRating(item: MenuItem, { practiceVariantRatingId }: DrillRating): Promise<boolean> {
    const question = "Are you sure you want to delete this user's rating and comment?";
    const params = { pvrId: practiceVariantRatingId };
    return this.delete(question, 'DeleteDrillRating.do', params, async () =>
      (await this.ratingsOf(item)).every(
        (one) => one.practiceVariantRatingId !== practiceVariantRatingId,
      ),
    );
  }

  async deleteComment(item: MenuItem, comment: DrillComment): Promise<boolean> {
    const question = 'Are you sure you want to delete this comment?';
    const params = { commentId: comment.commentId };
    const isDeleted = await this.delete(question, 'DeleteComment.do', params, async () =>
      (await this.ratingsOf(item))
        .flatMap((one) => [one.comment, ...(one.comment?.replies ?? [])])
        .every((one) => one?.commentId !== comment.commentId || !!one.deletorDate),
    );
    if (isDeleted) comment.deletorDate = 'deleted';
    return isDeleted;
  }

  private ratingsOf(item: MenuItem): Promise<DrillRating[]> {
    return loadedRatings(this.ratings.commentsOn(item));
  }

  private async delete(
    question: string,
    action: string,
    params: Values,
    find: () => Promise<boolean>,
  ): Promise<boolean> {
    const isSure = await this.alerts.confirm(question + STAFF_ONLY, undefined, 'Delete');
    if (!isSure) return false;
    try {
      const read = (reply: string) => reply.trim() === 'success';
      await sendAndConfirm(this.api.getKvText(`drills/${action}`, params), { read, find });
    } catch (error) {
      const refused =
        'There was an error whilst attempting to delete this comment.\n\nPlease refresh and try again.';
      const message = failureMessage(error, refused, 'this comment was deleted');
      await this.alerts.say(message, undefined, 'Ok');
      return false;
    }
    await this.alerts.choose('The comment has been deleted.', [['Ok', true]]);
    return true;
  }
}
