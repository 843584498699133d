import { inject, Service } from '@angular/core';
import type { Observable } from 'rxjs';
import { sendAndConfirm, type Perhaps } from '../core/http/send-and-confirm';
import { sameWords } from '../core/same-words';
import { KeptWordsService } from './kept-words.service';
import { UserAccountService } from './user-account.service';

/** Something that must not stand there twice. */
export interface Deed<Reply, Result> {
  /** Names it on this device. */
  place: string;
  /** The ids of those that were there before; a newer one has a higher id. */
  known: readonly number[];
  request: Observable<Reply>;
  read: (reply: Reply) => Perhaps<Result>;
  /** Looks for it among those above `newest`; fails when the server can't be asked. */
  find: (newest: number) => Promise<Perhaps<Result>>;
}

/** A text as it stands among others. */
export interface Posted {
  /** Grows from one to the next; their places in the list serve where they have no ids. */
  id: number;
  /** The author's account. */
  by?: number | string;
  markup: string;
}

/** A text of the signed-in user that joins others: a comment, a reply, an answer. */
export interface PostedText<Reply> {
  /** Names it on this device. */
  place: string;
  markup: string;
  /** Those that stand there already. */
  others: readonly Posted[];
  request: Observable<Reply>;
  /** Whether an answer tells of the text; without this, any that is not empty does. */
  read?: (reply: Reply) => boolean;
  /** Those that stand there now; fails when the server can't be asked. */
  look: () => Promise<readonly Posted[]>;
}

/**
 * A request without a clear reply may have been carried out. So the server is looked at before anybody
 * makes the same thing again, also after a reload. Fails with `Undone`.
 */
@Service()
export class PostOnceService {
  private readonly account = inject(UserAccountService);
  private readonly kept = inject(KeptWordsService);

  async postText<Reply>(text: PostedText<Reply>): Promise<true> {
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
  }: Deed<Reply, Result>): Promise<Result> {
    const attempt = `sent ${place}`;
    const earlier = this.kept.read(attempt);
    const newest = earlier ? Number(earlier) : Math.max(0, ...known);
    this.kept.keep(attempt, `${newest}`);
    const isRepeated = !!earlier;
    const made = await sendAndConfirm(request, { read, find: () => find(newest), isRepeated });
    this.kept.forget(attempt);
    return made;
  }
}
