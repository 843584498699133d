/*
 * Tests how questions are posted and how their drafts survive, with the server, analytics and
 * account replaced by stubs. Each test starts with one open draft for Hockey. Replies are queued
 * on `getKv` in the order in which the service asks: categories, then the post, then the forum's
 * list if the post's outcome is unknown.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { TextDraftsService } from '../account/text-drafts.service';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { AskQuestionService } from './ask-question.service';
import type { QuestionDraft } from './drafts';

/**
 * "General" stands second on purpose: its index 1 must be found by name, as taking the first pair
 * would send 2.
 */
const categories = {
  sports: {
    Hockey: [
      ['Rules', 2],
      ['General', 1],
    ],
  },
};
/**
 * Has no `draftKey`, so it is stored under the default key. The characters ?, &, # and + must
 * arrive in the request unchanged.
 */
const draft = {
  title: 'Why? Why & how #2?',
  question: '1 + 1 = 2?',
  draft: true,
  sport: { sportName: 'Hockey' },
};
const getKv = vi.fn();
const logEvent = vi.fn();
let loggedInUser: BehaviorSubject<object>;
let service: AskQuestionService;
let open: QuestionDraft;

beforeEach(() => {
  localStorage.clear();
  // Also drops replies that an earlier test queued but didn't use, which would otherwise answer
  // the next test's requests.
  vi.resetAllMocks();
  loggedInUser = new BehaviorSubject<object>({ user: { userAccountId: 7 } });
  const currentSport = new BehaviorSubject({ sportCodeId: 1001, sportName: 'Hockey' });
  TestBed.configureTestingModule({
    providers: [
      { provide: ApiService, useValue: { getKv } },
      { provide: AnalyticsService, useValue: { logEvent } },
      {
        provide: UserAccountService,
        useValue: {
          loggedInUser,
          currentUser: () => loggedInUser.value,
          sportService: { currentSport },
        },
      },
    ],
  });
  service = TestBed.inject(AskQuestionService);
  // Emits at once and then after each change. Later values come through an effect, so the tests
  // poll `open` instead of reading it directly.
  service.questionDraft.subscribe((value) => (open = value));
  service.updateQuestionDraft(draft);
});

it('posts the texts and the attachment, and ends the draft', async () => {
  getKv.mockReturnValueOnce(of(categories)).mockReturnValue(of({ threadId: 7 }));
  const item = { practiceVariantId: 5, customPracticeId: 9 };
  expect(await service.askQuestion(draft, item)).toEqual({ threadId: 7 });
  expect(getKv.mock.lastCall?.[1]).toMatchObject({
    customPracticeId: 9,
    practiceVariantId: 5,
    scId: 1001,
    fscIndex: 1,
    title: draft.title,
    message: draft.question,
    forward: 'ajax',
  });
  await expect.poll(() => open).toEqual({});
  expect(logEvent).toHaveBeenCalledTimes(2);
  await service.askQuestion(draft);
  // Two requests for the first question and one for the second, because the categories are kept
  // after the first reply.
  expect(getKv).toHaveBeenCalledTimes(3);
});

// Without categories the service returns before posting, so the second reply of that row must stay
// unused; if it were used, the result would be a thread and not false.
it.each([
  ['categories that do not come', [throwError(() => 500)]],
  ['no categories', [of(null), of({ threadId: 7 })]],
  ['a failed post', [of(categories), throwError(() => 500)]],
  ['an empty reply', [of(categories), of(null)]],
  ['a reply without a thread', [of(categories), of({ errorCode: 5 })]],
])('keeps the draft after %s', async (_, replies) => {
  for (const reply of replies) getKv.mockReturnValueOnce(reply);
  expect(await service.askQuestion(draft)).toBe(false);
  await expect.poll(() => open).toMatchObject(draft);
  expect(logEvent).not.toHaveBeenCalled();
});

it('requests the categories again if the last reply had none', async () => {
  // A reply without `sports` must not be kept as the categories, or each later question would fail
  // as well.
  getKv.mockReturnValueOnce(of({}));
  expect(await service.askQuestion(draft)).toBe(false);
  getKv.mockReturnValueOnce(of(categories)).mockReturnValueOnce(of({ threadId: 7 }));
  expect(await service.askQuestion(draft)).toEqual({ threadId: 7 });
});

it('finds a question that was posted although the reply was lost', async () => {
  const question = { creatorId: 7, message: '<p>1 + 1 = 2?</p>' };
  const mine = { threadId: 9, title: draft.title, question };
  getKv
    .mockReturnValueOnce(of(categories))
    .mockReturnValueOnce(throwError(() => 0))
    .mockReturnValueOnce(of([{ ...mine, question: { ...question, creatorId: 8 } }, mine]));
  expect(await service.askQuestion(draft)).toBe(mine);
  await expect.poll(() => open).toEqual({});
});

const netball = { sportName: 'Netball' };
const drill = { practiceVariantId: 5 };

it.each([
  { opened: 'the forum of the saved draft', inputs: { forum: 'Hockey' }, shown: draft.title },
  { opened: 'another forum', inputs: { forum: 'Football' }, shown: undefined },
  {
    opened: 'a forum with a question that was not saved',
    inputs: { forum: 'Netball' },
    shown: 'In Netball',
  },
  { opened: 'the button "QUESTION"', inputs: {}, shown: draft.title },
  { opened: '"Add To Question" of an item', inputs: { item: drill }, shown: draft.title },
  { opened: 'the page of an item', inputs: { item: drill, isNew: true }, shown: 'On drill 5' },
  {
    opened: 'the page of another item',
    inputs: { item: { customPracticeId: 5 }, isNew: true },
    shown: undefined,
  },
])('continues the question that belongs to $opened', ({ inputs, shown }) => {
  // Spreading the result of `questionFor` keeps its new key and origin. The title is needed too,
  // because a question without any content is deleted instead of stored.
  const begin = (opening: object, title: string) =>
    service.updateQuestionDraft({ ...service.questionFor(opening), title });
  begin({ forum: netball.sportName }, 'In Netball');
  begin({ item: drill, isNew: true }, 'On drill 5');
  // Three questions are unsent here: the open one for Hockey, one with the origin "Netball" and
  // one about drill 5. An origin includes the name of the id's field, so `customPracticeId` 5
  // doesn't match `practiceVariantId` 5 and yields a new question without a title.
  expect(service.questionFor(inputs).title).toBe(shown);
  expect(service.titleAbout(drill)).toBe('On drill 5');
});

it('attaches an item to the question that was left last, and keeps the others', async () => {
  const football = { title: 'In Football', draft: true, sport: { sportName: 'Football' } };
  // Opening this question closes the one for Hockey, since an item can go to only one open
  // question. Opening Hockey again below closes this one, which is then still found by its origin.
  service.updateQuestionDraft({ ...service.questionFor({ forum: 'Football' }), ...football });
  expect(service.questionFor({ item: drill }).title).toBe('In Football');
  service.updateQuestionDraft({ ...service.questionFor({ forum: 'Hockey' }), draft: true });
  expect(service.questionFor({ item: drill }).title).toBe(draft.title);
  expect(service.questionFor({ forum: 'Football' }).title).toBe('In Football');
});

it.each([
  { outcome: 'accepted', reply: { threadId: 7 }, left: ['Next'] },
  { outcome: 'refused', reply: { errorCode: 5 }, left: [draft.title, 'Next'] },
])('keeps the next question if the last one is $outcome late', async ({ reply, left }) => {
  const late = new Subject<object>();
  getKv.mockReturnValueOnce(of(categories)).mockReturnValueOnce(late);
  const posted = service.askQuestion(service.questionFor({ forum: 'Hockey' }));
  // A Subject doesn't replay values, so the reply may be sent only once the service has subscribed
  // to it.
  await expect.poll(() => late.observed).toBe(true);
  const next = service.questionFor({ forum: 'Hockey' });
  // The question being posted is hidden from `questionFor`, so the same forum gives a new one
  // under another key.
  expect(next.title).toBeUndefined();
  service.updateQuestionDraft({ ...next, title: 'Next' });
  late.next(reply);
  late.complete();
  // The expected value is the reply itself if it has a `threadId`, and false otherwise.
  expect(await posted).toEqual('threadId' in reply && reply);
  // Reads the stored drafts, oldest first. An accepted post removes just its own key, while a
  // refused one leaves both.
  const stored = TestBed.inject(TextDraftsService).all('question draft');
  expect(stored.map(([, text]) => JSON.parse(text).title)).toEqual(left);
});

it('clears the draft when another user signs in', async () => {
  loggedInUser.next({ user: { userAccountId: 8 } });
  await expect.poll(() => open).toEqual({});
});
