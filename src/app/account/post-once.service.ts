import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { sendAndConfirm, type Perhaps } from '../core/http/send-and-confirm';
import { oneAtATime } from '../core/one-at-a-time';
import { sameWords } from '../core/same-words';
import { KeptWordsService } from './kept-words.service';
import { UserAccountService } from './user-account.service';

/** A record that must not be created twice. */
export interface UniqueRecord<Reply, Result> {
  /** Identifies the record on this device. */
  place: string;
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
  place: string;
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
 * `Undone`.
 */
@Service()
export class PostOnceService {
  private readonly account = inject(UserAccountService);
  private readonly kept = inject(KeptWordsService);

  /** Posts a text. If it is being posted already, waits for that instead. */
  readonly postText = oneAtATime(
    <Reply>(text: PostedText<Reply>) => this.postNew(text),
    ({ place, markup }) => `${place}\n${markup}`,
  );

  private postNew<Reply>(text: PostedText<Reply>): Promise<true> {
    const { place, markup, others, request, read = () => true, look } = text;
    const me = Number(this.account.currentUser().user?.userAccountId);
    const isIt = (one: Posted) => Number(one.by) === me && sameWords(one.markup, markup);
    return this.post<Reply, true>({
      place,
      known: others.map(({ id }) => id),
      request,
      read,
      find: async (newest) => (await look()).some((one) => one.id > newest && isIt(one)),
    });
  }

  async post<Reply, Result>({
    place,
    known,
    request,
    read,
    find,
  }: UniqueRecord<Reply, Result>): Promise<Result> {
    const attempt = `sent ${place}`;
    const earlier = this.kept.read(attempt, true);
    const newest = earlier ? Number(earlier) : Math.max(0, ...known);
    this.kept.keep(attempt, `${newest}`);
    const isRepeated = !!earlier;
    const made = await sendAndConfirm(request, { read, find: () => find(newest), isRepeated });
    this.kept.forget(attempt);
    return made;
  }
}
