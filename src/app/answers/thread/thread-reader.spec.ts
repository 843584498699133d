/*
 * Tests ThreadReader against a fake ApiService, and slidesAround() on its own. getKv answers both
 * the thread request and the request for attached items, so replies queued with
 * mockReturnValueOnce must be in the order in which the reader asks. postKv answers the lookup of
 * linked drills. Each test begins with thread 7 on display, with the answers 2, 3 and 4.
 */
import { TestBed } from '@angular/core/testing';
import { of, Subject, throwError } from 'rxjs';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiService } from '../../core/api.service';
import type { AnswerThread, ForumMessage } from '../answer-thread';
import { slidesAround } from './attached-content.service';
import { ThreadReader } from './thread-reader';

const getKv = vi.fn();
const postKv = vi.fn();
let reader: ThreadReader;

const message = (forumMessageId: number, more: Partial<ForumMessage> = {}): ForumMessage => ({
  forumMessageId,
  message: `Text ${forumMessageId}`,
  datePosted: '',
  comments: [],
  ...more,
});

/**
 * The count is given apart from the messages, so that a reply can claim more answers than it
 * holds: thread(4, message(4)) has one of four. The id stays 7, because the reader treats a reply
 * with another id as failed.
 */
const thread = (answersCount: number, ...messages: ForumMessage[]): AnswerThread => ({
  threadId: 7,
  title: 'Why?',
  answersCount,
  question: message(1),
  messages,
});

const shown = () => reader.thread()?.messages?.map(({ forumMessageId }) => forumMessageId);

beforeEach(() => {
  // The mocks are shared by all tests, so their call counts and queued replies must not carry
  // over.
  vi.resetAllMocks();
  TestBed.configureTestingModule({
    providers: [ThreadReader, { provide: ApiService, useValue: { getKv, postKv } }],
  });
  reader = TestBed.inject(ThreadReader);
  reader.start(thread(3, message(2), message(3), message(4)));
});

// Three answers are shown beforehand. Two of two is a whole reply, so answer 3 goes. One of four
// is less than the reply claims and less than is shown, so the old list stays. None of none is
// whole again and empties the list.
it.each<[string, AnswerThread, number[]]>([
  ['a whole reply with fewer answers: one was deleted', thread(2, message(2), message(4)), [2, 4]],
  ['a reply that holds only some of the answers', thread(4, message(4)), [2, 3, 4]],
  ['a whole reply without any', thread(0), []],
])('shows the right answers after %s', async (_, reply, expected) => {
  getKv.mockReturnValue(of(reply));
  await reader.read();
  expect(shown()).toEqual(expected);
});

it('keeps the shown answers and reports a failure when the reply is an error or empty', async () => {
  // The first reading gets an error and the second a null reply. Neither has the id of the shown
  // thread, which is what counts as a failure.
  getKv.mockReturnValueOnce(throwError(() => 500)).mockReturnValueOnce(of(null));
  await reader.read();
  expect([shown(), reader.hasFailed()]).toEqual([[2, 3, 4], true]);
  await reader.read();
  expect([shown(), reader.hasFailed()]).toEqual([[2, 3, 4], true]);
});

it('reports that the question was deleted', async () => {
  // Only the status 404 means deleted. The bare 500 in the test above has no status property and
  // is a plain failure.
  getKv.mockReturnValue(throwError(() => ({ status: 404 })));
  await reader.read();
  expect(reader.isDeleted()).toBe(true);
});

it('sends one request for two simultaneous calls, and another one after a new post', async () => {
  // Subjects hold each request open until the test emits. readAgain() finds a reading in progress,
  // so it marks that one as outdated and shares its promise, which settles only after the second
  // round.
  const [first, second] = [new Subject(), new Subject()];
  getKv.mockReturnValueOnce(first).mockReturnValueOnce(second);
  const readings = [reader.read(), reader.read(), reader.readAgain()];
  expect(getKv).toHaveBeenCalledTimes(1);
  first.next(thread(3, message(2), message(3), message(4)));
  // A Subject doesn't replay, so the second reply may be emitted only after the reader has asked
  // for it.
  await vi.waitFor(() => expect(getKv).toHaveBeenCalledTimes(2));
  second.next(thread(4, message(2), message(3), message(4), message(5)));
  await Promise.all(readings);
  expect(shown()).toEqual([2, 3, 4, 5]);
});

it('keeps the record of a text that is being edited', async () => {
  reader.thread()!.messages![1].editing = true;
  // The flag was set in place. redraw() copies the record and registers the copy as the one being
  // edited, so the test must pick up the record after this call.
  reader.redraw();
  const edited = reader.thread()?.messages?.[1];
  getKv.mockReturnValue(of(thread(3, message(2), message(3, { message: 'New' }), message(4))));
  await reader.read();
  // Compares identity, not content: the record with the text 'New' must not take its place, or the
  // editor would be reset.
  expect(reader.thread()?.messages?.[1]).toBe(edited);
});

it('loads the items of all messages in one request, and linked drills by their old codes', async () => {
  const site = `${location.origin}/drills/Hockey/passing`;
  // The same drill is linked twice, as an anchor and as plain text, yet one card and one request
  // are expected.
  const links = `<a href="${site}/gates-H4.jsp">gates</a> ${site}/gates-H4.jsp`;
  const attached = {
    attachedPracticeVariants: [{ practiceVariantId: 9 }, { practiceVariantId: 8 }],
  };
  getKv
    .mockReturnValueOnce(of(thread(2, message(2, attached), message(3, { message: links }))))
    .mockReturnValueOnce(
      of({ drills: { 8: { practiceVariantId: 8 }, 9: { practiceVariantId: 9 } } }),
    );
  // The description arrives with escaped tags and is expected as real HTML in the card.
  const description = '&lt;p&gt;Two gates&lt;/p&gt;';
  postKv.mockReturnValue(of([{ practiceVariantId: 4, oldPracticeCode: 'H4', description }]));
  await reader.read();
  await vi.waitFor(() => expect(reader.content().size).toBe(2));
  const ids = (id: number) =>
    reader
      .content()
      .get(id)
      ?.map((one) => one.practiceVariantId);
  expect([ids(2), ids(3)]).toEqual([[8, 9], [4]]);
  expect(reader.content().get(3)?.[0].description).toBe('<p>Two gates</p>');
  // One call for the thread and one for the attached items.
  expect(getKv).toHaveBeenCalledTimes(2);
  expect(JSON.parse(getKv.mock.lastCall?.[1].contentIds)).toMatchObject({ drillIds: [9, 8] });
  expect(postKv).toHaveBeenCalledTimes(1);
});

it('reports the messages whose cards did not load, and keeps cards that loaded before', async () => {
  const attached = { attachedPracticeVariants: [{ practiceVariantId: 8 }] };
  const reply = () => of(thread(2, message(2, attached), message(3)));
  const cards = () => of({ drills: { 8: { practiceVariantId: 8 } } });
  const fail = () => throwError(() => 500);
  getKv.mockReturnValueOnce(reply()).mockReturnValueOnce(fail());
  await reader.read();
  // The cards load after read() has resolved, because the reader doesn't wait for them. Message 2
  // had no cards before, so its failure is reported.
  await vi.waitFor(() => expect([...reader.incomplete()]).toEqual([2]));
  getKv.mockReturnValueOnce(cards());
  reader.completeContent();
  await vi.waitFor(() => expect(reader.content().get(2)).toHaveLength(1));
  getKv.mockReturnValueOnce(reply()).mockReturnValueOnce(fail());
  await reader.read();
  await vi.waitFor(() => expect(getKv).toHaveBeenCalledTimes(5));
  // A kept card changes nothing that could be waited for. The timeout lets the failed request be
  // handled first, so that the check doesn't pass too early.
  await new Promise((done) => setTimeout(done));
  expect([reader.incomplete().size, reader.content().get(2)?.length]).toEqual([0, 1]);
});

it('opens attached items without the private plans between them', () => {
  const drill = { practiceVariantId: 1 };
  const published = { sessionEntityId: 3, publishedSessionUrl: '/drills/a/sessionPlans/b-3.html' };
  const { content, initialIndex } = slidesAround(published, [
    drill,
    { sessionEntityId: 2 },
    published,
  ]);
  expect(content.map((one) => one.content)).toEqual([drill, published]);
  // The opened plan was at index 2. Without the plan that has no published address it moves to 1,
  // so the index must be counted after filtering.
  expect(initialIndex).toBe(1);
});
