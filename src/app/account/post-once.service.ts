import { inject, Service } from '@angular/core';
import { sameWords } from '../core/same-words';
import { KeptWordsService } from './kept-words.service';
import { UserAccountService } from './user-account.service';

/** Something that must not stand there twice. */
export interface Deed<Result> {
  /** Names it on this device. */
  place: string;
  /** The highest id among those that were there before. */
  newest: number;
  /** Nothing when the server did not say that it was done. */
  send: () => Promise<Result | undefined>;
  /** Looks for it among what is newer; fails when the server can't be asked. */
  find: (newest: number) => Promise<Result | undefined>;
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
export interface PostedText {
  /** Names it on this device. */
  place: string;
  markup: string;
  /** Those that stand there already. */
  others: readonly Posted[];
  /** What the server did not take fails, or gives nothing. */
  send: () => Promise<unknown>;
  /** Those that stand there now; fails when the server can't be asked. */
  read: () => Promise<readonly Posted[]>;
}

/**
 * A request without a clear reply may have been carried out. So the server is looked at before anybody
 * sends the same words again, also after a reload.
 */
@Service()
export class PostOnceService {
  private readonly account = inject(UserAccountService);
  private readonly kept = inject(KeptWordsService);

  /** Whether the text stands there now. */
  async postText({ place, markup, others, send, read }: PostedText): Promise<boolean> {
    const me = Number(this.account.currentUser().user?.userAccountId);
    const isIt = (one: Posted) => Number(one.by) === me && sameWords(one.markup, markup);
    const isPosted = await this.post({
      place,
      newest: Math.max(0, ...others.map(({ id }) => id)),
      send: async () => !!(await send()) || undefined,
      find: async (newest) =>
        (await read()).some((one) => one.id > newest && isIt(one)) || undefined,
    });
    return !!isPosted;
  }

  /** Nothing when it was not done, as far as anybody can tell. */
  async post<Result>({ place, newest, send, find }: Deed<Result>): Promise<Result | undefined> {
    const attempt = `sent ${place}`;
    const earlier = this.kept.read(attempt);
    const before = earlier ? Number(earlier) : newest;
    this.kept.keep(attempt, `${before}`);
    try {
      const result =
        (earlier && (await find(before))) ||
        (await send().catch(() => undefined)) ||
        (await find(before));
      if (result) this.kept.forget(attempt);
      return result;
    } catch {
      return undefined;
    }
  }
}
