import type { UserAccount } from '../account/user-details';
import { questionAddress } from '../viewer/question-address';

/** "31/12/2026 18:05:00.000" */
type ServerDate = string;

/** The server sends true, a text or a number other than 0 if the flag is set. */
type Flag = boolean | string | number | null;

/** A question of the forum with its answers. */
export interface AnswerThread {
  threadId: number;
  title: string;
  /** Page on the web site: "/drills/answers/{sport folder}/{category}/{file}". */
  pageName?: string;
  /** Page name to send to the server when something in the thread changes. */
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
  /** The answer that the asker chose. The server sends it as a copy of the one in `messages`. */
  acceptedAnswer?: ForumMessage | null;
  acceptedAnswerId?: number;
  /** The answers, oldest first. */
  messages?: ForumMessage[];
  /** Video of the help centre: its id at the video host, and its picture. */
  vimeoId?: string;
  imageUrl?: string;
}

/** The question itself, or an answer. */
export interface ForumMessage extends Flags {
  forumMessageId: number;
  threadId?: number;
  /** HTML as the server has it, because staff edit this text. */
  message: string;
  creatorId?: number;
  datePosted: ServerDate;
  userAccount?: Partial<UserAccount>;
  comments?: ForumMessageComment[];
  attachedPracticeVariants?: { practiceVariantId: number }[];
  attachedSessions?: { sessionEntityId: number }[];
  attachedCustomPractices?: { customPracticeId: number }[];
  /** From 1 to 5; only on the accepted answer. */
  acceptedAnswerScore?: number;
  /** Whether the text is open in the editor. */
  editing?: boolean;
}

/** A comment on a message, or a reply to one. */
export interface ForumMessageComment extends Flags {
  commentId: number;
  /** Id under which the server stores the replies. */
  rootCommentId?: number;
  /** HTML. */
  comment: string;
  commentDate: ServerDate;
  /** Empty unless the comment was deleted. */
  deletorDate?: string;
  user?: Partial<UserAccount>;
  userAccount?: Partial<UserAccount>;
  replies?: ForumMessageComment[];
}

/** Set when a user reported the item. */
export interface Flags {
  flaggedAdvertisement?: Flag;
  flaggedInappropriate?: Flag;
}

export const isReported = ({ flaggedAdvertisement, flaggedInappropriate }: Flags): boolean =>
  !!(flaggedAdvertisement || flaggedInappropriate);

/** A deleted comment has a date here. A comment without this field isn't shown either. */
export const isLive = ({ deletorDate }: ForumMessageComment): boolean => deletorDate === '';

export const isSupport = ({ sportName }: { sportName?: string }): boolean =>
  sportName === 'Support';

export const threadAddress = ({ pageName }: { pageName?: string }): string =>
  questionAddress(pageName);

/** Returns a video's picture as a CSS value. */
export const backgroundOf = ({ imageUrl }: { imageUrl?: string }): string | undefined =>
  imageUrl && `url(${JSON.stringify(imageUrl)})`;

/**
 * Returns the date of the last answer, or of the question if there is none. Lists may hold only the
 * latest answer.
 */
export function lastAnswerDate({ messages, question }: AnswerThread): string | undefined {
  return (messages?.at(-1) ?? question)?.datePosted;
}
