import { inject, Service } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { type Posted, PostOnceService } from '../../account/post-once.service';
import { ApiService } from '../../core/api.service';
import { escapeHtml } from '../../core/compare';
import { failureMessage } from '../../core/http/send-and-confirm';
import { SETTINGS } from '../../core/settings';
import type { AnswerThread, ForumMessage, ForumMessageComment } from '../answer-thread';
import { attachedIds, type Attachment } from '../drafts';
import { namesOf } from './thread-names';

/** Id of the message to comment on; with `rootCommentId`, the comment to reply to. */
export interface CommentTarget {
  forumMessageId: number;
  rootCommentId?: number;
}

/** An answer, or with a `target` a comment or reply, that the server has stored. */
export interface AcceptedPost {
  threadId: number;
  target?: CommentTarget;
  /** The text of a comment or reply. */
  text?: string;
}

/** Posts answers and comments without duplicates. Rejects unless the server has stored them. */
@Service()
export class ForumPostsService {
  private readonly api = inject(ApiService);
  private readonly once = inject(PostOnceService);
  private readonly forum = `${inject(SETTINGS).productionServer}/drills`;

  readonly accepted = new Subject<AcceptedPost>();

  async answer(
    thread: AnswerThread,
    markup: string,
    attachment?: Attachment | null,
  ): Promise<true> {
    const { threadId } = thread;
    const form = { ...namesOf(thread), answer: markup, ...attachedIds(attachment) };
    const isPosted = await this.once.postText({
      draftKey: `answer to thread ${threadId}`,
      others: answersIn(thread),
      request: this.api.formPost(`${this.forum}/AnswerQuestion.do`, form, { ttl: 0 }),
      look: async () => answersIn(await this.read(threadId)),
      markup,
    });
    this.accepted.next({ threadId });
    return isPosted;
  }

  /** `others` are the existing comments, or replies. */
  async comment(
    threadId: number,
    target: CommentTarget,
    others: readonly ForumMessageComment[],
    text: string,
  ): Promise<true> {
    const isReply = !!target.rootCommentId;
    const action = isReply ? 'ReplyToForumMessageComment' : 'CommentOnForumMessage';
    const query = { ...target, commentText: text, ...(isReply && { threadId }) };
    const isPosted = await this.once.postText({
      draftKey: draftKeyOf(target),
      others: others.map(asPosted),
      request: this.api.getKv<object>(`${this.forum}/Thread/${action}.do`, query),
      look: async () => commentsAt(await this.read(threadId), target).map(asPosted),
      markup: escapeHtml(text),
    });
    this.accepted.next({ threadId, target, text });
    return isPosted;
  }

  /** Returns the error message for a text that was not posted. */
  async errorMessageAt(threadId: number, error?: unknown): Promise<string> {
    const isGone = await this.read(threadId).then(
      () => false,
      ({ status }: { status?: number }) => status === 404,
    );
    return isGone
      ? 'This question was deleted meanwhile. Your text is still here.'
      : failureMessage(error, 'There was an error. Please try again', 'your text was posted');
  }

  /** Loads the thread. */
  read(tId: number): Promise<AnswerThread> {
    return firstValueFrom(this.api.getKv<AnswerThread>(`${this.forum}/OpenQuestion.do`, { tId }));
  }
}

/** Returns the key under which the field for a comment stores its text. */
export const fieldKeyOf = (target: CommentTarget): string => `words of ${draftKeyOf(target)}`;

/** Returns the key that identifies a comment while it is being posted. */
const draftKeyOf = ({ forumMessageId, rootCommentId }: CommentTarget): string =>
  rootCommentId ? `reply to comment ${rootCommentId}` : `comment on message ${forumMessageId}`;

const answersIn = ({ messages = [] }: AnswerThread): Posted[] =>
  messages.map(({ forumMessageId: id, creatorId: by, message: markup }) => ({ id, by, markup }));

const asPosted = ({ commentId, user, comment }: ForumMessageComment): Posted => ({
  id: commentId,
  by: user?.userAccountId,
  markup: comment,
});

function commentsAt(
  { question, messages = [] }: AnswerThread,
  { forumMessageId, rootCommentId }: CommentTarget,
): ForumMessageComment[] {
  const all: (ForumMessage | undefined)[] = [question, ...messages];
  const comments = all.find((one) => one?.forumMessageId === forumMessageId)?.comments ?? [];
  if (!rootCommentId) return comments;
  return comments.find((one) => one.rootCommentId === rootCommentId)?.replies ?? [];
}
