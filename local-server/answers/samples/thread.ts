/** A question in the forum with its answers. */
export interface Thread {
  threadId: number;
  sportCodeId: number;
  sportName: string;
  /** Folder of the sport in addresses. */
  sportFolder: string;
  categoryName: string;
  title: string;
  viewed: number;
  /** When each account last opened it, in epoch ms. */
  seen?: Record<number, number>;
  question: Message;
  /** Oldest first. */
  answers: Message[];
  /** The top answer, chosen by the asker, and its rating of one to five stars. */
  accepted?: { forumMessageId: number; score: number };
  /** True until the prebuilt lists are updated. */
  unlisted?: boolean;
}

export interface Reports {
  flaggedAdvertisement?: boolean;
  flaggedInappropriate?: boolean;
  flaggedDuplicate?: boolean;
}

export interface Message extends Reports {
  forumMessageId: number;
  authorId: number;
  /** HTML; "{site}" is replaced by the address of this server. */
  message: string;
  /** Epoch ms. */
  posted: number;
  practiceVariantIds: number[];
  customPracticeIds: number[];
  sessionEntityIds: number[];
  comments: ThreadComment[];
}

export interface ThreadComment extends Reports {
  commentId: number;
  rootCommentId: number;
  authorId: number;
  comment: string;
  posted: number;
  /** Epoch ms; absent unless it was deleted. */
  deleted?: number;
  replies: ThreadComment[];
}

/** A sample comment: its author, its text and any other fields. */
export type SampleComment = [
  authorId: number,
  text: string,
  more?: Reports & { deleted?: true; replies?: SampleComment[] },
];

export type SampleMessage = [
  authorId: number,
  text: string,
  more?: Partial<Omit<Message, 'comments'>> & { comments?: SampleComment[] },
];

export interface Sample {
  title: string;
  asked: SampleMessage;
  answers?: SampleMessage[];
  daysAgo: number;
  categoryName?: string;
  viewed?: number;
  unlisted?: true;
  /** Index of the top answer, and its stars. */
  top?: [index: number, score: number];
}

export interface SampleSport {
  sportCodeId: number;
  sportName: string;
  firstId: number;
  samples: Sample[];
}

const DAY = 86_400_000;
const HOUR = 3_600_000;

/**
 * Turns samples into threads. Their ids start at `firstId`, so that they don't change when another
 * sport gets more samples.
 */
export function threadsOf({ firstId, samples, sportCodeId, sportName }: SampleSport): Thread[] {
  let lastMessage = firstId * 100;
  let lastComment = firstId * 1000;
  const toComment = (
    [authorId, text, more]: SampleComment,
    posted: number,
    root?: number,
  ): ThreadComment => {
    const commentId = ++lastComment;
    const { deleted, replies = [], ...reports } = more ?? {};
    return {
      commentId,
      rootCommentId: root ?? commentId,
      authorId,
      comment: text,
      posted,
      ...reports,
      ...(deleted && { deleted: posted + HOUR }),
      replies: replies.map((reply, index) =>
        toComment(reply, posted + (index + 1) * HOUR, commentId),
      ),
    };
  };
  const toMessage = ([authorId, text, more]: SampleMessage, posted: number): Message => ({
    forumMessageId: ++lastMessage,
    authorId,
    message: text.startsWith('<') ? text : `<p>${text}</p>`,
    posted,
    practiceVariantIds: [],
    customPracticeIds: [],
    sessionEntityIds: [],
    ...more,
    comments: (more?.comments ?? []).map((comment, index) =>
      toComment(comment, posted + (index + 1) * HOUR),
    ),
  });
  return samples.map((sample, index) => {
    const posted = Date.now() - sample.daysAgo * DAY;
    const answers = (sample.answers ?? []).map((answer, index) => {
      const latest = Date.now() - (20 - index) * 60_000;
      return toMessage(answer, Math.min(posted + (index + 1) * 5 * HOUR, latest));
    });
    return {
      threadId: firstId + index,
      sportCodeId,
      sportName,
      sportFolder: sportName,
      categoryName: sample.categoryName ?? 'General',
      title: sample.title,
      viewed: sample.viewed ?? 40 + index * 17,
      question: toMessage(sample.asked, posted),
      answers,
      ...(sample.unlisted && { unlisted: true }),
      ...(sample.top && {
        accepted: {
          forumMessageId: answers[sample.top[0]].forumMessageId,
          score: sample.top[1],
        },
      }),
    };
  });
}
