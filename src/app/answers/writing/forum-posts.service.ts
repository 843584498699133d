import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { KeptWordsService } from '../../account/kept-words.service';
import { UserAccountService } from '../../account/user-account.service';
import { ApiService } from '../../core/api.service';
import { accepted } from '../../core/http/accepted';
import { SETTINGS } from '../../core/settings';
import type { AnswerThread, ForumMessage, ForumMessageComment } from '../answer-thread';
import { attachedIds, type Attachment } from '../drafts';
import { namesOf } from './thread-names';

/** Where a comment goes; with `rootCommentId` it replies to another one. */
export interface CommentPlace {
  threadId: number;
  forumMessageId: number;
  rootCommentId?: number;
  /** What stands there already. */
  others: readonly ForumMessageComment[];
}

/** A text as it stands in a thread. */
interface Posted {
  id: number;
  by?: number | string;
  markup: string;
}

interface Post {
  place: string;
  threadId: number;
  markup: string;
  /** What stood there before. */
  others: readonly Posted[];
  /** Whether the server has taken it. */
  send: () => Promise<boolean>;
  /** Where the text must stand afterwards. */
  listIn: (thread: AnswerThread) => readonly Posted[];
}

/**
 * Adds answers and comments to the forum, each once: a request without a clear reply may have been
 * carried out, so the thread is looked at before anybody sends the same words again. All resolve with
 * whether the thread has them now.
 */
@Service()
export class ForumPostsService {
  private readonly account = inject(UserAccountService);
  private readonly api = inject(ApiService);
  private readonly kept = inject(KeptWordsService);
  private readonly forum = `${inject(SETTINGS).productionServer}/drills`;

  answer(thread: AnswerThread, markup: string, attachment?: Attachment | null): Promise<boolean> {
    const form = { ...namesOf(thread), answer: markup, ...attachedIds(attachment) };
    return this.once({
      place: `answer to thread ${thread.threadId}`,
      threadId: thread.threadId,
      markup,
      others: postedIn(thread),
      send: async () => {
        const request = this.api.formPost(`${this.forum}/AnswerQuestion.do`, form, { ttl: 0 });
        return accepted(await firstValueFrom(request));
      },
      listIn: postedIn,
    });
  }

  comment({ others, ...place }: CommentPlace, text: string): Promise<boolean> {
    const { forumMessageId, rootCommentId, threadId } = place;
    const action = rootCommentId ? 'ReplyToForumMessageComment' : 'CommentOnForumMessage';
    const ids = rootCommentId ? { forumMessageId, rootCommentId, threadId } : { forumMessageId };
    const query = { ...ids, commentText: text };
    return this.once({
      place: placeOf(place),
      threadId,
      markup: escaped(text),
      others: others.map(postedComment),
      send: async () => {
        const request = this.api.getKv<object>(`${this.forum}/Thread/${action}.do`, query);
        return accepted(await firstValueFrom(request));
      },
      listIn: (thread) => commentsAt(thread, place).map(postedComment),
    });
  }

  private async once({ place, others, send, ...post }: Post): Promise<boolean> {
    const attempt = `sent ${place}`;
    const earlier = this.kept.read(attempt);
    const newest = earlier ? Number(earlier) : Math.max(0, ...others.map(({ id }) => id));
    this.kept.keep(attempt, `${newest}`);
    try {
      const isPosted =
        (!!earlier && (await this.isThere(post, newest))) ||
        (await send().catch(() => false)) ||
        (await this.isThere(post, newest));
      if (isPosted) this.kept.forget(attempt);
      return isPosted;
    } catch {
      return false;
    }
  }

  /** Whether the user's words stand in the thread as something new. Fails when nobody can tell. */
  private async isThere(
    { threadId, markup, listIn }: Pick<Post, 'threadId' | 'markup' | 'listIn'>,
    newest: number,
  ): Promise<boolean> {
    const request = this.api.getKv<AnswerThread>(`${this.forum}/OpenQuestion.do`, {
      tId: threadId,
    });
    const thread = await firstValueFrom(request);
    const me = Number(this.account.currentUser().user?.userAccountId);
    const words = wordsOf(markup);
    return listIn(thread).some(
      (one) => one.id > newest && Number(one.by) === me && wordsOf(one.markup) === words,
    );
  }
}

/** Names the words of a comment on this device. */
export const placeOf = ({
  forumMessageId,
  rootCommentId,
}: Pick<CommentPlace, 'forumMessageId' | 'rootCommentId'>): string =>
  rootCommentId ? `reply to comment ${rootCommentId}` : `comment on message ${forumMessageId}`;

const postedIn = ({ messages = [] }: AnswerThread): Posted[] =>
  messages.map(({ forumMessageId: id, creatorId: by, message: markup }) => ({ id, by, markup }));

const postedComment = ({ commentId, user, comment }: ForumMessageComment): Posted => ({
  id: commentId,
  by: user?.userAccountId,
  markup: comment,
});

function commentsAt(
  { question, messages = [] }: AnswerThread,
  { forumMessageId, rootCommentId }: Pick<CommentPlace, 'forumMessageId' | 'rootCommentId'>,
): ForumMessageComment[] {
  const all: (ForumMessage | undefined)[] = [question, ...messages];
  const comments = all.find((one) => one?.forumMessageId === forumMessageId)?.comments ?? [];
  if (!rootCommentId) return comments;
  return comments.find((one) => one.rootCommentId === rootCommentId)?.replies ?? [];
}

const escaped = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** The server may set the markup of a text in its own way. */
const wordsOf = (markup: string): string =>
  (new DOMParser().parseFromString(markup, 'text/html').body.textContent ?? '').replace(/\s/g, '');
