import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, of, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { ApiService } from '../core/api.service';
import { AskQuestionService } from './ask-question.service';
import type { QuestionDraft } from './drafts';

const categories = { sports: { Hockey: [['Rules', 2], ['General', 1]] } }; // prettier-ignore
const draft = { title: 'Why? Why & how #2?', question: '1 + 1 = 2?', draft: true };
const getKv = vi.fn();
const logEvent = vi.fn();
let loggedInUser: BehaviorSubject<object>;
let service: AskQuestionService;
let open: QuestionDraft;

beforeEach(() => {
  localStorage.clear();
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
  expect(open).toEqual({});
  expect(logEvent).toHaveBeenCalledTimes(2);
  await service.askQuestion(draft);
  expect(getKv).toHaveBeenCalledTimes(3);
});

it.each([
  ['categories that do not come', [throwError(() => 500)]],
  ['no categories', [of(null), of({ threadId: 7 })]],
  ['a failed post', [of(categories), throwError(() => 500)]],
  ['an empty reply', [of(categories), of(null)]],
  ['a reply without a thread', [of(categories), of({ errorCode: 5 })]],
])('keeps the draft after %s', async (_, replies) => {
  for (const reply of replies) getKv.mockReturnValueOnce(reply);
  expect(await service.askQuestion(draft)).toBe(false);
  expect(open).toBe(draft);
  expect(logEvent).not.toHaveBeenCalled();
});

it('requests the categories again if the last reply had none', async () => {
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
  expect(open).toEqual({});
});

it('keeps the saved draft while the user asks something else', async () => {
  getKv.mockReturnValueOnce(of(categories)).mockReturnValue(of({ threadId: 7 }));
  service.begin({ title: 'Is th' });
  expect(open).toMatchObject({ title: 'Is th', question: '', draft: false });
  service.updateQuestionDraft({ ...open, title: 'Is this', question: 'For girls?' });
  service.putAside();
  expect(open).toMatchObject(draft);
  service.begin({ title: 'Is this' });
  expect(open).toMatchObject({ title: 'Is this', question: 'For girls?' });
  await service.askQuestion(open);
  expect(open).toEqual(draft);
  service.endDraft();
  expect(open).toEqual({});
});

it('clears the draft when another user signs in', async () => {
  loggedInUser.next({ user: { userAccountId: 8 } });
  await expect.poll(() => open).toEqual({});
});
