import { TestBed } from '@angular/core/testing';
import { Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import { NoticeService } from '../../ui/notice.service';
import { RatingsService } from './ratings.service';

let reply: Subject<string>;
let ratings: RatingsService;
const getKvText = vi.fn();
const show = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  getKvText.mockImplementation(() => (reply = new Subject()));
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKvText } },
      { provide: NoticeService, useValue: { show } },
    ],
  });
  ratings = TestBed.inject(RatingsService);
});

function latest<T>(stream: { subscribe(next: (value: T) => void): unknown }): () => T {
  let value: T;
  stream.subscribe((next) => (value = next));
  return () => value;
}

it('tells ratings apart by person and comment', () => {
  vi.useFakeTimers();
  const own = latest(ratings.checkDrillRatings(5, 41));
  reply.next(
    "[{userAccount: {userAccountId: '41'}, commentText: ''}, {userAccount: {userAccountId: 4}}]",
  );
  const comments = latest(ratings.getDrillComments(5));
  reply.next("[{commentText: ''}, {commentText: 'Good'}, {rating: 3}]");
  expect(own()).toBeUndefined();
  vi.advanceTimersByTime(500);
  vi.useRealTimers();
  expect(own()).toHaveLength(1);
  expect(comments()).toEqual([{ commentText: 'Good' }, { rating: 3 }]);
});

it('says that a reply is saved only when the server took it', async () => {
  const saved = ratings.replyToDrill(9, 'Yes & no');
  reply.next('ok');
  await expect(saved).resolves.toBe(true);
  expect(getKvText.mock.calls[0][1]).toMatchObject({ comment: 'Yes & no', pvrId: 9 });
  expect(show).toHaveBeenCalledTimes(1);
  const refused = ratings.replyToDrill(9, 'Yes');
  reply.next(' error');
  await expect(refused).rejects.toThrow();
  getKvText.mockReturnValue(throwError(() => 500));
  await expect(ratings.replyToDrill(9, 'Yes')).rejects.toBe(500);
  expect(show).toHaveBeenCalledTimes(1);
});
