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
  /** Films of the help centre: their number at the film host, and their picture. */
  vimeoId?: string;
  imageUrl?: string;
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

export const isReported = ({ flaggedAdvertisement, flaggedInappropriate }: Flags): boolean =>
  !!(flaggedAdvertisement || flaggedInappropriate);

/** A comment that was taken away tells when; one that says nothing is not shown either. */
export const isLive = ({ deletorDate }: ForumMessageComment): boolean => deletorDate === '';

export const isSupport = ({ sportName }: { sportName?: string }): boolean =>
  sportName === 'Support';

/** The thread's own address in the app, for questions about the app in the help centre; none for one without a page. */
export function threadAddress({ pageName }: { pageName?: string }): string {
  if (!pageName) return '';
  const page = pageName.slice(Math.max(0, pageName.indexOf('/answers')));
  return `/app${page.replace(/^\/answers(?=\/Support\/)/, '/helpCenter')}`;
}

/** A film's picture, as a style takes it. */
export const backgroundOf = ({ imageUrl }: { imageUrl?: string }): string | undefined =>
  imageUrl && `url(${JSON.stringify(imageUrl)})`;

/** When the last answer came, or the question while there is none. Lists may hold only the latest answer. */
export function lastAnswerDate({ messages, question }: AnswerThread): string | undefined {
  return (messages?.at(-1) ?? question)?.datePosted;
}
