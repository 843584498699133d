import type { UserAccount } from '../account/user-details';

/** A question of the forum with its answers, as the server sends it. Dates are the server's texts. */
export interface AnswerThread {
  threadId: number;
  title: string;
  pageName?: string;
  /** Absent or "Support" for questions about the app itself. */
  sportName?: string;
  categoryName?: string;
  answersCount: number;
  userAccount?: Partial<UserAccount>;
  question?: ForumMessage;
  /** The answers, earliest first. */
  messages?: ForumMessage[];
}

export interface ForumMessage {
  forumMessageId: number;
  /** Markup. */
  message: string;
  datePosted: string;
  userAccount?: Partial<UserAccount>;
}
