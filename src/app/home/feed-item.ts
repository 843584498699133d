import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { IDrill } from '../core/records/drill';
import type { Person } from '../core/records/person';
import type { CardPlan } from '../ui/cards/session-card.component';

/** One entry of a sport's trending feed. */
export interface FeedItem {
  rankingScore: number;
  /** Epoch ms. */
  latestInteractionTime: number;
  contentId: number;
  /** Other kinds have no card, but stay in the list. */
  contentType: 'DRILL' | 'COMMUNITY_DRILL' | 'QUESTION' | 'SESSION' | (string & {});
  content: FeedDrill & FeedSketch & FeedQuestion & CardPlan;
}

export type FeedDrill = Partial<IDrill>;

export type FeedSketch = Partial<Omit<CustomPracticeBean, 'modified'>> & {
  categoryName?: string;
  created?: number;
  user?: Person;
};

export interface FeedQuestion {
  title?: string;
  /** "Support" for questions about the app itself. */
  sportName?: string;
  dateAdded?: number;
  /** The asker. */
  userAccount?: Person;
  answersCount?: number;
  /** HTML. */
  question?: { message?: string };
  answer?: { message?: string; datePosted?: number };
  answerUser?: Person;
}
