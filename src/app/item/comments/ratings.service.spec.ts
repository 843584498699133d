import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { TextDraftsService } from '../../account/text-drafts.service';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import type { IDrill } from '../../core/records/drill';
import { NoticeService } from '../../ui/notice.service';
import type { DrillRating } from './rating';
import { CommentDeleted, RatingsService } from './ratings.service';

let reply: Subject<string>;
let ratings: RatingsService;
const getKvText = vi.fn();
const show = vi.fn();
const item = { drill: { practiceVariantId: 5 } as IDrill };

beforeEach(() => {
  vi.clearAllMocks();
  getKvText.mockImplementation(() => (reply = new Subject()));
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: TextDraftsService, useValue: { read: () => '', keep: vi.fn(), forget: vi.fn() } },
      {
        provide: UserAccountService,
        useValue: { currentUser: () => ({ user: { userAccountId: 41 } }) },
      },
      { provide: NoticeService, useValue: { show } },
    ],
  });
  ratings = TestBed.inject(RatingsService);
});

/** Returns a list of ratings that includes a reply by the user. */
function listWith(comment: string): string {
  const reply = { commentId: 3, user: { userAccountId: 41 }, comment };
  return JSON.stringify([{ practiceVariantRatingId: 9, comment: { replies: [reply] } }]);
}

function latest<T>(stream: { subscribe(next: (value: T) => void): unknown }): () => T {
  let value: T;
  stream.subscribe((next) => (value = next));
  return () => value;
}

it("returns a user's own ratings, and all ratings with comments", () => {
  vi.useFakeTimers();
  const own = latest(ratings.ratingsBy(41, item));
  reply.next(
    "[{userAccount: {userAccountId: '41'}, commentText: ''}, {userAccount: {userAccountId: 4}}]",
  );
  const comments = latest(ratings.commentsOn(item));
  reply.next("[{commentText: ''}, {commentText: 'Good'}, {rating: 3}]");
  expect(own()).toBeUndefined();
  vi.advanceTimersByTime(500);
  vi.useRealTimers();
  expect(own()).toHaveLength(1);
  expect(comments()).toEqual([{ commentText: 'Good' }, { rating: 3 }]);
});

it.each([
  { case: 'took it', replies: ['ok'], isSaved: true },
  { case: 'took it without an answer', replies: [408, listWith('Yes & no')], isSaved: true },
  { case: 'refused it', replies: [' error', listWith('Yes')], isSaved: false },
  { case: 'is out of reach', replies: [500, 500], isSaved: false },
])('reports a reply as saved only when the server $case', async ({ replies, isSaved }) => {
  getKvText.mockImplementation(() => {
    const next = replies.shift();
    return typeof next === 'string' ? of(next) : throwError(() => next);
  });
  const rating = { practiceVariantRatingId: 9 } as DrillRating;
  const saved = await ratings.reply(item, rating, 'Yes & no').catch(() => false);
  expect(saved).toBe(isSaved);
  expect(getKvText.mock.calls[0][1]).toMatchObject({ comment: 'Yes & no', pvrId: 9 });
  expect(show).toHaveBeenCalledTimes(isSaved ? 1 : 0);
});

it('tells when a reply was refused because staff have deleted the comment', async () => {
  const gone = [{ practiceVariantRatingId: 9, comment: { deletorDate: 'today' } }];
  const answers = ['error', JSON.stringify(gone)];
  getKvText.mockImplementation(() => of(answers.shift()));
  const rating = { practiceVariantRatingId: 9 } as DrillRating;
  await expect(ratings.reply(item, rating, 'Yes')).rejects.toBeInstanceOf(CommentDeleted);
});
