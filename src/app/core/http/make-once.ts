import { firstValueFrom, from, type ObservableInput, timeout } from 'rxjs';
import { accepted } from './accepted';

/** How long an answer is waited for; ms. */
const PATIENCE = 20_000;

/** Something that the server is asked to make. */
export interface NewThing<T> {
  /** Tells it from all else that is made here: what it is called, and where it goes. */
  name: string;
  /** Fails where no answer comes. */
  make(): ObservableInput<T | null | undefined>;
  /** The thing itself, if it is there by now; fails where the server can't be asked. */
  find(): Promise<T | undefined>;
}

/**
 * Has things made once. A request without an answer may have been carried out, so the thing is looked
 * for and taken over, then and before it is made again.
 */
export class MakeOnce<T extends object> {
  /** How to find what may be there. The first try knows best what was there before. */
  private readonly unanswered = new Map<string, NewThing<T>['find']>();

  constructor(
    /** The field by which such a thing is known: an answer without it tells nothing. */
    private readonly id: keyof T,
    private readonly patience = PATIENCE,
  ) {}

  /** Nothing when it was refused, and when it can't be learnt whether it was made. */
  async make({ name, make, find }: NewThing<T>): Promise<T | undefined> {
    if (this.unanswered.has(name)) {
      const made = await this.look(name);
      if (made !== 'absent') return made;
    }
    try {
      const reply = await this.answer(make());
      if (reply && !accepted(reply, this.id)) throw new Error('The answer holds nothing.');
      this.unanswered.delete(name);
      return reply ?? undefined;
    } catch {
      if (!this.unanswered.has(name)) this.unanswered.set(name, find);
      const made = await this.look(name);
      return made === 'absent' ? undefined : made;
    }
  }

  private async look(name: string): Promise<T | 'absent' | undefined> {
    const find = this.unanswered.get(name);
    try {
      const made = find && (await this.answer(find()));
      if (made) this.unanswered.delete(name);
      return made ?? 'absent';
    } catch {
      return undefined;
    }
  }

  private answer<R>(request: ObservableInput<R>): Promise<R> {
    return firstValueFrom(from(request).pipe(timeout(this.patience)));
  }
}
