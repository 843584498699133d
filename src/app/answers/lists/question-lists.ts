import type { AnswerThread } from '../answer-thread';

/** An entry of the help centre's own sections: it opens the question at its address. */
export interface FaqItem {
  title: string;
  sportName?: string;
  /** The question's page, in the form of a thread's `pageName`. */
  targetUrl: string;
  vimeoId?: string;
  imageUrl?: string;
  /** The same address, so that an entry opens like a thread. */
  pageName?: string;
}

/** A film of the help centre: its number at the film host, and its picture. */
export interface HelpFilm {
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

/** The lists in the order in which they are read: the word in the file's name, and their own order. */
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

/** Where lists are searched for a thread: the first that holds it is the one to swipe through. */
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
