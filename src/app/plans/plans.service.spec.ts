/*
 * Tests PlansService and SessionHomeService against a faked server. The replies are subjects or
 * ready observables, so each test decides when an answer arrives and in which order. Time is faked
 * too and moves only when a test advances it.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of, Subject, throwError } from 'rxjs';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TextDraftsService } from '../account/text-drafts.service';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { FoldersService } from '../folders/folders.service';
import { NoticeService } from '../ui/notice.service';
import { PlansService, type Ratings } from './plans.service';
import type { SessionRating } from './published-plan';
import { SessionHomeService } from './session-home.service';

const getKv = vi.fn();
const getKvText = vi.fn();
const show = vi.fn();
const changedPlans = new Subject<object>();

beforeEach(() => {
  // The mocks live as long as the file, so calls and queued replies of one test would otherwise
  // spoil the counts of the next.
  vi.resetAllMocks();
  // This also fakes Date.now(), by which the service measures the age of the ratings.
  vi.useFakeTimers();
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv, getKvText } },
      { provide: TextDraftsService, useValue: { read: () => '', keep: vi.fn(), forget: vi.fn() } },
      {
        provide: UserAccountService,
        useValue: { currentUser: () => ({ user: { userAccountId: 41 } }) },
      },
      { provide: FoldersService, useValue: { changedPlans } },
      { provide: NoticeService, useValue: { show } },
    ],
  });
});
afterEach(() => void vi.useRealTimers());

const rating = (sessionRatingId: number) => ({ sessionRatingId });

it('requests a plan’s ratings only once within ten seconds', () => {
  const replies = new Map<number, Subject<unknown>>();
  getKv.mockImplementation((_, { seId }: { seId: number }) => {
    // A repeated request replaces the plan's subject, so the map holds the one for the latest
    // request.
    replies.set(seId, new Subject());
    return replies.get(seId);
  });
  const service = TestBed.inject(PlansService);
  const seen: Record<string, Ratings[]> = { first: [], late: [], other: [] };
  service.getTheSessionRatings(1).subscribe((list) => seen['first'].push(list));
  vi.advanceTimersByTime(3000);
  service.getTheSessionRatings(1).subscribe((list) => seen['late'].push(list));
  service.getTheSessionRatings(2).subscribe((list) => seen['other'].push(list));
  // One request is for plan 1 and one for plan 2. The call after 3 seconds shares the first.
  expect(getKv).toHaveBeenCalledTimes(2);
  replies.get(2)?.next([rating(20)]);
  replies.get(1)?.next([rating(10)]);
  // The service holds a reply back for 500 ms before it emits it.
  vi.advanceTimersByTime(500);
  expect(seen['late']).toEqual([undefined, [rating(10)]]);
  expect(seen['other']).toEqual([undefined, [rating(20)]]);
  // Now 3000 + 500 + 8000 = 11500 ms have passed since plan 1 was requested, which is over the
  // limit of 10000.
  vi.advanceTimersByTime(8000);
  service.getTheSessionRatings(1);
  expect(getKv).toHaveBeenCalledTimes(3);
  // The first subscriber also gets later replies. After an error, the next call sends a new
  // request.
  replies.get(1)?.error(500);
  // The values are loading, the first list, loading again because of the renewal, and null for the
  // failure.
  expect(seen['first']).toEqual([undefined, [rating(10)], undefined, null]);
  service.getTheSessionRatings(1);
  expect(getKv).toHaveBeenCalledTimes(4);
});

/**
 * The author has the id of the faked signed-in user and the text is the one sent, so this stands
 * for the user's own reply as the server stored it.
 */
const replied = {
  sessionRatingId: 3,
  comments: [{ commentId: 8, comment: 'Good & short', user: { userAccountId: 41 } }],
};

// The cases are a confirmed reply, a refusal sent as plain text, a failed request whose reply is
// found on the server all the same, and a failed request that left nothing there.
it.each([
  { reply: of('{"commentId":1}'), found: [], isSaved: true },
  { reply: of('no role'), found: [], isSaved: false },
  { reply: throwError(() => 0), found: [replied], isSaved: true },
  { reply: throwError(() => 0), found: [], isSaved: false },
])('says "Saved" only if the reply was stored: $isSaved', async ({ reply, found, isSaved }) => {
  getKvText.mockReturnValue(reply);
  getKv.mockReturnValue(of(found));
  // The rating starts without comments, so comment 8 can only have come from the new reply.
  const rating = { ...replied, comments: [] } as unknown as SessionRating;
  const sent = TestBed.inject(PlansService).replyToSession(1, rating, 'Good & short');
  await (isSaved ? expect(sent).resolves.toBe(true) : expect(sent).rejects.toThrow());
  expect(show).toHaveBeenCalledTimes(isSaved ? 1 : 0);
  // The text is sent as typed. Only the markup used for comparing is escaped.
  expect(getKvText.mock.lastCall?.[1]).toMatchObject({ comment: 'Good & short', srId: 3 });
  // Even after an error the reply is not sent again, as that could store it twice. Looking for it
  // goes through getKv and does not count here.
  expect(getKvText).toHaveBeenCalledOnce();
});

it('loads and searches a sport’s plans, and ignores a list that arrives after the sport was changed', async () => {
  const answers = [new Subject(), new Subject()];
  answers.forEach((answer) => getKvText.mockReturnValueOnce(answer));
  const service = TestBed.inject(SessionHomeService);
  // No list has been requested yet, so no sport matches.
  await expect(service.getPlanFromFileName('/Hockey/x')).rejects.toThrow('wrong sport');
  service.getPlansList({ sportCodeId: 1, drillsDirectory: 'Hockey' });
  service.getPlansList({ sportCodeId: 2, drillsDirectory: 'Netball' });
  // This is asked before any list has arrived, so the promise has to wait for the Netball list.
  const wanted = service.getPlanFromFileName('/Netball/sessionPlans/shoot-5.html');
  // Unquoted names, single quotes and trailing commas are not valid JSON, yet the service must
  // read them.
  answers[1].next(`{sessions: [
    {sessionEntityId: 5, publicTitle: 'Shoot', shortStory: '<li>Nobody waits</li>',
     publishedSessionUrl: '/drills/Netball/sessionPlans/shoot-5.html'}, {sessionEntityId: 6},],}`);
  // The Hockey list comes last. If it were not ignored, plan 1 would turn up in the searches
  // below.
  answers[0].next('{sessions: [{sessionEntityId: 1}]}');
  vi.advanceTimersByTime(500);
  expect((await wanted)?.sessionEntityId).toBe(5);
  const found = (term: string) => service.filterArray(term).map((plan) => plan.sessionEntityId);
  // Parts of a word are found, too, but no markup.
  expect(['', 'WAITS', 'ait', 'li'].map(found)).toEqual([[5, 6], [5], [5], []]);
  // A text was changed on the plan's own page.
  const changed = firstValueFrom(service.changedPlan);
  // Plan 7 is not in the list, so it must not be emitted. Otherwise it would be the first value
  // and settle the promise.
  changedPlans.next({ sessionEntityId: 7, publicTitle: 'Not here' });
  changedPlans.next({ sessionEntityId: 5, publicTitle: 'Aim' });
  // The change carries only a title, so the story must survive from the loaded plan.
  expect(await changed).toMatchObject({ publicTitle: 'Aim', shortStory: '<li>Nobody waits</li>' });
  expect(['aim', 'shoot', 'not here'].map(found)).toEqual([[5], [], []]);
});

it('finds no plan if the library fails to load', async () => {
  getKvText.mockReturnValueOnce(throwError(() => 500));
  const service = TestBed.inject(SessionHomeService);
  service.getPlansList({ sportCodeId: 1, drillsDirectory: 'Hockey' });
  // A failed load resolves to undefined, whereas asking for another sport's plan rejects.
  await expect(service.getPlanFromFileName('/Hockey/x')).resolves.toBeUndefined();
});
