import { inject, signal } from '@angular/core';
import { pause } from '../core/pause';
import { holds } from '../core/same-words';
import { KeptWordsService } from './kept-words.service';

/** How long a form waits for what the server holds by now; ms. */
const PATIENCE = 1500;

interface Left<Fields> {
  unsaved: Partial<Fields>;
  /** What the server had in their place; earlier versions did not note it. */
  replaced?: Partial<Fields>;
  offered: Partial<Fields>;
}

/**
 * What the server lacks of a form that saves itself, with what it replaces. A later visit sends it while
 * the server still has that. Otherwise somebody has written there since: their text stays, and the kept
 * words are offered beside it.
 */
export class KeptEdits<Fields extends object> {
  private readonly kept = inject(KeptWordsService);
  private readonly left = signal<Partial<Fields>>({});
  readonly offered = this.left.asReadonly();
  private unsaved: Partial<Fields> = {};

  /** `stored` tells what the server has, as far as this form knows. */
  constructor(
    private readonly place: () => string,
    private readonly stored: () => Partial<Fields>,
  ) {}

  /** What an earlier visit left and may be sent now; `look` asks the server what it holds. */
  async takeUp(look: () => Promise<Partial<Fields> | undefined>): Promise<Partial<Fields>> {
    const found = this.kept.readFields<Left<Fields>>(this.place());
    if (!found) return {};
    const { unsaved, replaced, offered }: Left<Fields> = found.unsaved
      ? (found as Left<Fields>)
      : { unsaved: found as Partial<Fields>, offered: {} };
    const now = await Promise.race([look().catch(() => undefined), pause(PATIENCE)]);
    const hasIt = (fields: object | undefined, name: string) =>
      !!now && !!fields && holds(now, { [name]: fields[name as never] });
    const names = Object.keys(unsaved).filter((name) => !hasIt(unsaved, name));
    const isSafe = (name: string) => hasIt(replaced, name);
    this.unsaved = pick(unsaved, names.filter(isSafe));
    // A choice without words is made anew in a moment.
    const isText = (name: string) => typeof unsaved[name as never] === 'string';
    const others = names.filter((name) => !isSafe(name) && isText(name));
    this.left.set({ ...offered, ...pick(unsaved, others) });
    this.write();
    return this.unsaved;
  }

  keep(unsaved: Partial<Fields>): void {
    this.unsaved = unsaved;
    this.write();
  }

  /** The offered words have found their place, or are not wanted. */
  drop(name: string): void {
    this.left.update((left) =>
      pick(
        left,
        Object.keys(left).filter((one) => one !== name),
      ),
    );
    this.write();
  }

  private write(): void {
    const [unsaved, offered] = [this.unsaved, this.left()];
    const names = Object.keys(unsaved);
    const left = { unsaved, replaced: pick(this.stored(), names), offered };
    const isSomething = names.length || Object.keys(offered).length;
    this.kept.keepFields(this.place(), isSomething ? left : {});
  }
}

const pick = <Fields extends object>(fields: Fields, names: string[]): Partial<Fields> =>
  Object.fromEntries(
    names.map((name) => [name, fields[name as never]]),
  ) as object as Partial<Fields>;
