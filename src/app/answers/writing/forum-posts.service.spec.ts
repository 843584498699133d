/*
 * Checks that posts are neither lost nor duplicated when the server's reply is wrong or missing. A
 * fake server holds one thread in `stored`, which the service reads back to find out whether a
 * post has arrived. Each test sets the reply to the post, and some also the state of the thread,
 * then compares the outcome and sometimes the number of requests sent.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { beforeEach, expect, it } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { UserAccountService } from '../../account/user-account.service';
import type { AnswerThread } from '../answer-thread';
import { ForumPostsService } from './forum-posts.service';

const ME = 7;
const text = '<p>Use [note] three gates &amp; a line</p>';
/**
 * Has the same author and text as the answer that the tests post, so only its id, 4, shows that it
 * isn't the new one.
 */
const old = { forumMessageId: 4, creatorId: ME, message: text, datePosted: '' };
const thread: AnswerThread = {
  threadId: 1,
  title: 'How?',
  answersPageName: '/answers/General/how-1.jsp',
  categoryName: 'Attack & Defence',
  answersCount: 1,
  messages: [old],
};

let server: FakeServer;
let posts: ForumPostsService;
let stored: AnswerThread;

beforeEach(() => {
  // A fresh copy for each test, because `lose` adds messages to it.
  stored = structuredClone(thread);
  // The function reads `stored` at each request, so later changes to it are served too.
  server = new FakeServer().answer('OpenQuestion.do', () => ({ body: stored }));
  const user = { user: { userAccountId: ME } };
  TestBed.configureTestingModule({
    providers: [
      ...server.providers(),
      {
        provide: UserAccountService,
        useValue: { loggedInUser: new BehaviorSubject(user), currentUser: () => user },
      },
    ],
  });
  posts = TestBed.inject(ForumPostsService);
});

/**
 * Turns a rejection into false, since a successful post resolves only with true.
 */
const isPosted = (posting: Promise<true>) => posting.catch(() => false);
const sent = () => server.asked('AnswerQuestion.do').length;

/** Simulates a lost reply. `isDone` says whether the server has stored the answer before. */
const lose = (isDone: boolean) =>
  server.answer('AnswerQuestion.do', () => {
    // The added line break stands for small changes that the server makes to the HTML; the answer
    // must be recognised all the same. Status 0 is how Angular reports a request without a
    // response.
    if (isDone) stored.messages?.push({ ...old, forumMessageId: 9, message: `${text}\n` });
    return { status: 0 };
  });

it('posts an answer with its thread and attachment', async () => {
  server.on('AnswerQuestion.do', '<p>Thanks</p>');
  expect(await isPosted(posts.answer(thread, text, { customPracticeId: 3 }))).toBe(true);
  const form = new URLSearchParams(`${server.requests[0].body}`);
  expect(Object.fromEntries(form)).toMatchObject({
    answerPage: 'how-1.jsp',
    answer: text,
    catName: 'Attack & Defence',
    customPracticeId: '3',
  });
});

// These replies come with a successful status, but the thread still holds only message 4, so
// nothing confirms the post.
it.each(['no role', 'error', ''])('is not taken in by the reply "%s"', async (reply) => {
  server.on('AnswerQuestion.do', reply);
  expect(await isPosted(posts.answer(thread, text))).toBe(false);
});

it('finds a posted answer although the reply was lost', async () => {
  lose(true);
  expect(await isPosted(posts.answer(thread, text))).toBe(true);
  expect(sent()).toBe(1);
});

it('after a lost connection, checks for the answer before posting it again', async () => {
  // The answer is stored, but neither the post nor the check gets a response, so the first attempt
  // has to fail.
  lose(true).answer('OpenQuestion.do', () => ({ status: 0 }));
  expect(await isPosted(posts.answer(thread, text))).toBe(false);
  server.answer('OpenQuestion.do', () => ({ body: stored }));
  // By now `stored` lists message 9 among the existing answers. It must still count as the outcome
  // of the first attempt, so the number of posts stays at 1.
  expect(await isPosted(posts.answer(stored, text))).toBe(true);
  expect(sent()).toBe(1);
});

it("posts an answer again if the server doesn't have it", async () => {
  lose(false);
  // The thread can be read here and lacks the answer, so the second attempt may send it again.
  expect(await isPosted(posts.answer(thread, text))).toBe(false);
  server.on('AnswerQuestion.do', 'ok');
  expect(await isPosted(posts.answer(thread, text))).toBe(true);
  expect(sent()).toBe(2);
});

it.each([
  [404, /deleted/],
  [500, /try again/],
])(
  'explains why nothing can be posted if loading the thread fails with status %i',
  async (status, said) => {
    server.on('AnswerQuestion.do', 'error').answer('OpenQuestion.do', () => ({ status }));
    expect(await isPosted(posts.answer(thread, text))).toBe(false);
    // `errorMessageAt` loads the thread itself: 404 means deleted, while 500 leads to the general
    // message.
    expect(await posts.errorMessageAt(1)).toMatch(said);
  },
);

it('finds a posted reply among the replies to its comment', async () => {
  // The comment is stored as HTML, so the plain text "Yes & no" has to be escaped before it can
  // match.
  const reply = { commentId: 31, comment: 'Yes &amp; no', commentDate: '' };
  const root = { commentId: 30, rootCommentId: 30, comment: 'Really?', commentDate: '' };
  server.answer('ReplyToForumMessageComment.do', () => {
    const replies = [{ ...reply, user: { userAccountId: ME } }];
    stored.messages = [{ ...old, comments: [{ ...root, replies }] }];
    return { body: 'lost' };
  });
  const target = { forumMessageId: 4, rootCommentId: 30 };
  expect(await isPosted(posts.comment(1, target, [], 'Yes & no'))).toBe(true);
  // The server stores the same reply as before, which is neither new nor "Another", and the body
  // "lost" confirms nothing.
  expect(await isPosted(posts.comment(1, target, [reply], 'Another'))).toBe(false);
});
