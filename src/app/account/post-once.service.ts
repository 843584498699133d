import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { haveSameText } from '../core/compare';
import { sendAndConfirm, type Perhaps } from '../core/http/send-and-confirm';
import { shareRunningCall } from '../core/share-running-call';
import { TextDraftsService } from './text-drafts.service';
import { UserAccountService } from './user-account.service';

/** A record that must not be created twice. */
export interface UniqueRecord<Reply, Result> {
  /** Identifies the record on this device. */
  draftKey: string;
  /** Ids of the records that existed before; a newer one has a higher id. */
  known: readonly number[];
  request: Observable<Reply>;
  read: (reply: Reply) => Perhaps<Result>;
  /**
   * Looks on the server for the record among those above `newest`; rejects if the server can't be
   * asked.
   */
  find: (newest: number) => Promise<Perhaps<Result>>;
}

/** A text in a list of comments, replies or answers. */
export interface Posted {
  /** Increases from one text to the next. Texts without ids use their position in the list. */
  id: number;
  /** The author's account. */
  by?: number | string;
  markup: string;
}

/** A new text of the signed-in user in such a list. */
export interface PostedText<Reply> {
  /** Identifies the text on this device. */
  draftKey: string;
  markup: string;
  /** The texts that are already in the list. */
  others: readonly Posted[];
  request: Observable<Reply>;
  /**
   * Whether a reply confirms the text. Without this function, every reply that isn't empty does.
   */
  read?: (reply: Reply) => boolean;
  /** Returns the texts that are in the list now; rejects if the server can't be asked. */
  look: () => Promise<readonly Posted[]>;
}

/**
 * Creates records that must not be created twice. A request without a clear reply may have
 * succeeded, so a new try first checks that on the server, also after a reload. Rejects with
 * `ChangeFailedError`.
 */
@Service()
export class PostOnceService {
  private readonly account = inject(UserAccountService);
  private readonly textDrafts = inject(TextDraftsService);

  /** Posts a text. If it is being posted already, waits for that instead. */
  readonly postText = shareRunningCall(
    <Reply>(text: PostedText<Reply>) => this.postNew(text),
    ({ draftKey, markup }) => `${draftKey}\n${markup}`,
  );

  private postNew<Reply>(text: PostedText<Reply>): Promise<true> {
    const { draftKey, markup, others, request, read = () => true, look } = text;
    const me = Number(this.account.currentUser().user?.userAccountId);
    const isSamePost = (one: Posted) => Number(one.by) === me && haveSameText(one.markup, markup);
    return this.post<Reply, true>({
      draftKey,
      known: others.map(({ id }) => id),
      request,
      read,
      find: async (newest) => (await look()).some((one) => one.id > newest && isSamePost(one)),
    });
  }

  async post<Reply, Result>({
    draftKey,
    known,
    request,
    read,
    find,
  }: UniqueRecord<Reply, Result>): Promise<Result> {
    const attempt = `sent ${draftKey}`;
    const earlier = this.textDrafts.read(attempt, true);
    const newest = earlier ? Number(earlier) : Math.max(0, ...known);
    this.textDrafts.keep(attempt, `${newest}`);
    const isRepeated = !!earlier;
    const result = await sendAndConfirm(request, { read, find: () => find(newest), isRepeated });
    this.textDrafts.forget(attempt);
    return result;
  }
}
