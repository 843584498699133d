/*
 * Checks the four sort orders and the search by page name on four small threads, with plain
 * numbers in place of dates.
 */
import { expect, it } from 'vitest';
import type { AnswerThread } from '../answer-thread';
import { findInLists, listTypes, type QuestionLists } from './question-lists';

const thread = (title: string, viewed: number, asked: number, ...answered: number[]) =>
  ({
    title,
    viewed,
    dateAdded: String(asked),
    messages: answered.map((at) => ({ datePosted: String(at) })),
    pageName: `/drills/answers/Hockey/General/${title}-1.jsp`,
  }) as AnswerThread;

const threads = [
  thread('a', 5, 3),
  thread('b', 9, 1, 4, 8),
  thread('c', 5, 2, 9),
  thread('d', 5, 4),
];

it('sorts each list by its own criterion, and keeps the order of equal questions', () => {
  // A missing date reads as -1, so the unanswered a and d tie behind c (9) and b (8). The stable
  // sort then keeps a before d.
  const types = listTypes((date) => (date ? Number(date) : -1));
  const order = types.map(({ name, order }) => [
    name,
    [...threads]
      .sort(order)
      .map(({ title }) => title)
      .join(''),
  ]);
  expect(order).toEqual([
    ['mostRecentlyAnswered', 'cbad'],
    ['newest', 'dacb'],
    ['mostRead', 'bacd'],
    ['unanswered', 'bcad'],
  ]);
});

it('finds a question by its page, and searches the most read list first', () => {
  const [a, b, c] = threads;
  const lists: Partial<QuestionLists> = { newest: [c, a, b], mostRead: [b, c] };
  // c is in both lists: index 1 shows that the match came from mostRead, as newest would give 0.
  expect(findInLists(lists, 'Hockey/General/c-1.jsp')).toEqual({ list: [b, c], currentIndex: 1 });
  expect(findInLists(lists, 'Hockey/General/a-1.jsp')?.currentIndex).toBe(1);
  expect(findInLists(lists, 'Hockey/General/d-1.jsp')).toBeUndefined();
});
