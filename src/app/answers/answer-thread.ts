import type { UserAccount } from '../account/user-details';

/** "31/12/2026 18:05:00.000" */
type ServerDate = string;

/** Set by true, a text or a number other than 0, as the server sends it. */
type Flag = boolean | string | number | null;

/** A question of the forum with its answers. */
export interface AnswerThread {
  threadId: number;
  title: string;
  /** "/drills/answers/{sport folder}/{category}/{file}": its page on the web site. */
  pageName?: string;
  /** Names the page to the server when something on it changes. */
  answersPageName?: string;
  /** Absent or "Support" for questions about the app itself. */
  sportName?: string;
  categoryName?: string;
  answersCount: number;
  viewed?: number;
  dateAdded?: ServerDate;
  /** Who asked. */
  userAccount?: Partial<UserAccount>;
  question?: ForumMessage;
  /** The answer that the asker chose: a record of its own beside the one in `messages`. */
  acceptedAnswer?: ForumMessage | null;
  acceptedAnswerId?: number;
  /** The answers, earliest first. */
  messages?: ForumMessage[];
}

/** The question itself, or an answer. */
export interface ForumMessage extends Flags {
  forumMessageId: number;
  threadId?: number;
  /** Markup, as the server has it: staff edit this text. */
  message: string;
  creatorId?: number;
  datePosted: ServerDate;
  userAccount?: Partial<UserAccount>;
  comments?: ForumMessageComment[];
  attachedPracticeVariants?: { practiceVariantId: number }[];
  attachedSessions?: { sessionEntityId: number }[];
  attachedCustomPractices?: { customPracticeId: number }[];
  /** From 1 to 5, on the accepted answer alone. */
  acceptedAnswerScore?: number;
  /** The text is being edited here and now. */
  editing?: boolean;
}

/** A comment on a message, or a reply to one. */
export interface ForumMessageComment extends Flags {
  commentId: number;
  /** Under which its replies are filed. */
  rootCommentId?: number;
  /** Markup. */
  comment: string;
  commentDate: ServerDate;
  /** Empty while it is live. */
  deletorDate?: string;
  user?: Partial<UserAccount>;
  userAccount?: Partial<UserAccount>;
  replies?: ForumMessageComment[];
}

/** Somebody reported it. */
export interface Flags {
  flaggedAdvertisement?: Flag;
  flaggedInappropriate?: Flag;
}
