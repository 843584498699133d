import { inject, Service } from '@angular/core';
import { KeptWordsService } from '../../account/kept-words.service';

/** Something that must not stand in the forum twice. */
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

/**
 * A request without a clear reply may have been carried out. So the forum is looked at before anybody
 * sends the same words again, also after a reload.
 */
@Service()
export class PostOnceService {
  private readonly kept = inject(KeptWordsService);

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
