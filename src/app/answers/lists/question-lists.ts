import type { AnswerThread } from '../answer-thread';

/** An entry in the help centre's own sections, which links to a question. */
export interface FaqItem {
  title: string;
  sportName?: string;
  /** The question's page, in the form of a thread's `pageName`. */
  targetUrl: string;
  vimeoId?: string;
  imageUrl?: string;
  /** Copy of `targetUrl`, so that an entry can be opened like a thread. */
  pageName?: string;
}

/** A video of the help centre: its id at the video host, and its picture. */
export interface HelpVideo {
  vimeoId: string;
  imageUrl?: string;
}

export interface FaqSection {
  heading: string;
  content: FaqItem[];
}

export interface QuestionLists {
  mostRecentlyAnswered: AnswerThread[];
  newest: AnswerThread[];
  mostRead: AnswerThread[];
  unanswered: AnswerThread[];
}

type Compare = (one: AnswerThread, other: AnswerThread) => number;
export type DateReader = (date: string | number | undefined) => number;

/**
 * Returns the lists in the order in which they are loaded: `type` is part of the file's name,
 * `order` sorts the list.
 */
export function listTypes(
  ms: DateReader,
): { type: string; name: keyof QuestionLists; order: Compare }[] {
  const answered = ({ messages }: AnswerThread) => ms(messages?.at(-1)?.datePosted);
  const asked = ({ dateAdded }: AnswerThread) => ms(dateAdded);
  return [
    {
      type: 'MostRecentlyAnswered',
      name: 'mostRecentlyAnswered',
      order: (one, other) => answered(other) - answered(one),
    },
    { type: 'Newest', name: 'newest', order: (one, other) => asked(other) - asked(one) },
    {
      type: 'MostRead',
      name: 'mostRead',
      order: (one, other) => (other.viewed ?? 0) - (one.viewed ?? 0),
    },
    { type: 'Unanswered', name: 'unanswered', order: (one, other) => asked(one) - asked(other) },
  ];
}

/**
 * The order in which lists are searched for a thread. The user swipes through the first one that
 * has it.
 */
const SEARCHED = ['mostRead', 'mostRecentlyAnswered', 'newest', 'unanswered'] as const;

export interface FoundThread {
  list: AnswerThread[];
  currentIndex: number;
}

/** `name` is what follows "/drills/answers/" in the thread's page name. */
export function findInLists(lists: Partial<QuestionLists>, name: string): FoundThread | undefined {
  for (const key of SEARCHED) {
    const list = lists[key] ?? [];
    const currentIndex = list.findIndex(({ pageName }) => pageName?.includes(name));
    if (currentIndex >= 0) return { list, currentIndex };
  }
  return undefined;
}
