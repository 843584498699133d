/*
 * Tests how plan conversations are loaded, refreshed and added to, with a fake API and a fake
 * clock. By default each `getKv` call returns a new Subject that is also kept in `replies`, so a
 * test decides when and in which order the answers arrive.
 */
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TextDraftsService } from '../account/text-drafts.service';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { SharedCommentsService, type SharedItem } from './shared-comments.service';

const me = { user: { userAccountId: 41 } };
const getKv = vi.fn();
const formPost = vi.fn();
let replies: Subject<unknown>[];

beforeEach(() => {
  // This also drops the mocks' implementations, so `getKv` has to be set up again afterwards.
  vi.resetAllMocks();
  vi.useFakeTimers();
  replies = [];
  getKv.mockImplementation(() => {
    const reply = new Subject();
    replies.push(reply);
    return reply;
  });
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv, formPost } },
      { provide: TextDraftsService, useValue: { read: () => '', keep: vi.fn(), forget: vi.fn() } },
      { provide: UserAccountService, useValue: { currentUser: () => me } },
    ],
  });
});
afterEach(() => void vi.useRealTimers());

const thread = (...comments: string[]) =>
  ({ sharedItemId: 5, comments: comments.map((comment) => ({ comment })) }) as SharedItem;

it('requests a plan’s conversations again once they are older than ten seconds', () => {
  const service = TestBed.inject(SharedCommentsService);
  service.getSharedComments(1);
  replies[0].next([]);
  vi.advanceTimersByTime(5000);
  service.getSharedComments(1);
  expect(getKv).toHaveBeenCalledTimes(1);
  // The list arrived at 0 s. At 5 s it is within the limit of 10 and is reused; at 11 s it is too
  // old and is requested again.
  vi.advanceTimersByTime(6000);
  service.getSharedComments(1);
  expect(getKv).toHaveBeenCalledTimes(2);
});

it('keeps a new comment when an older list arrives after it', async () => {
  const service = TestBed.inject(SharedCommentsService);
  const seen: (string[] | undefined)[] = [];
  service
    .getSharedComments(1)
    .subscribe((data) => seen.push(data?.sharedComments[0].comments.map(({ comment }) => comment)));
  replies[0].next([thread('Hello')]);
  // This request starts before the comment is posted, so its answer, `replies[1]`, is out of date
  // by the time it arrives. The service drops it and asks again, which creates `replies[2]`. If it
  // were used, `seen` would show the new comment vanish for a moment.
  service.getCommentsGetFresh(1);
  formPost.mockReturnValue(of('{"comment":"a & b"}'));
  await service.addComment(1, thread(), 7, 'a & b');
  // The form must carry the text as typed, although the service also makes an escaped copy of it.
  expect(formPost.mock.calls[0][1]).toMatchObject({ comment: 'a & b' });
  replies[1].next([thread('Hello')]);
  replies[2].next([thread('Hello', 'a & b', 'Yes')]);
  expect(seen).toEqual([undefined, ['Hello'], ['Hello', 'a & b'], ['Hello', 'a & b', 'Yes']]);
});

// In the first case the reply holds no comment and the list lacks it too, so the promise rejects.
// In the second the request fails, but the list contains the comment under user 41, so it counts
// as posted.
it.each([
  { case: 'refused', reply: of('no role'), found: ['Hello'], isPosted: false },
  {
    case: 'answered too late',
    reply: throwError(() => 0),
    found: ['Hello', 'a<b'],
    isPosted: true,
  },
])('finds out whether a comment that was $case was posted', async ({ reply, found, isPosted }) => {
  const service = TestBed.inject(SharedCommentsService);
  formPost.mockReturnValue(reply);
  const user = { userAccountId: 41 };
  const comments = found.map((comment) => ({ comment, user }));
  getKv.mockReturnValue(of([{ sharedItemId: 5, comments }]));
  const posted = service.addComment(1, thread('Hello'), 7, 'a<b').then(
    () => true,
    () => false,
  );
  expect(await posted).toBe(isPosted);
  // Finding out must not post the comment a second time.
  expect(formPost).toHaveBeenCalledOnce();
});
