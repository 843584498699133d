import type { ResultSection } from '../../viewer/result-section/result-section';
import type { CardQuestion } from '../answer-card.component';
import type { AnswerThread } from '../answer-thread';
import type { ForumLists } from '../lists/answers-home.service';
import type { QuestionLists } from '../lists/question-lists';

/**
 * What a card or row of the forum opens: a question, or an entry of the help centre that links to
 * one.
 */
export type ListedQuestion = CardQuestion & Pick<AnswerThread, 'pageName'>;

export interface ForumGroup extends ResultSection<ListedQuestion> {
  key: string;
  /** Heading of the whole list. */
  title: string;
}

const LISTS: [name: keyof QuestionLists, heading: string, title: string][] = [
  ['mostRecentlyAnswered', 'Most Recently Answered', 'Most Recently Answered'],
  ['newest', 'Newest', 'Newest Questions'],
  ['mostRead', 'Most Read', 'Most Read Questions'],
  ['unanswered', 'Unanswered', 'Unanswered Questions'],
];

const ROW = { first: 5, cardWidth: 288, counted: 'Answers' };

/**
 * Returns the rows of the start page without the empty ones; those of the help centre come first.
 */
export function forumGroups({ faq = [], lists }: ForumLists): ForumGroup[] {
  const sections = faq.map(({ content, heading }) => ({
    ...ROW,
    key: heading,
    heading,
    title: heading,
    items: content,
    viewAllAbove: 0,
  }));
  const questions = LISTS.map(([key, heading, title]) => ({
    ...ROW,
    key,
    heading,
    title,
    items: lists[key] ?? [],
    viewAllAbove: 5,
  }));
  return [...sections, ...questions].filter(({ items }) => items.length);
}
