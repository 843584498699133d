import { inject, signal } from '@angular/core';
import { pause } from '../core/pause';
import { holds } from '../core/same-words';
import { AutoSave } from '../ui/auto-save';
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
 * A form that saves itself, and keeps on the device what the server lacks, with what that replaces. A
 * later visit sends it while the server still has that. Otherwise somebody has written there since: their
 * text stays, and the kept words are offered beside it.
 */
export class KeptForm<Fields extends object> extends AutoSave<Fields> {
  private readonly kept = inject(KeptWordsService);
  readonly offered = signal<Partial<Fields>>({});
  private unsaved: Partial<Fields> = {};

  /** `stored` tells what the server has, as far as this form knows. */
  constructor(
    private readonly place: () => string,
    private readonly stored: () => Partial<Fields>,
    send: (changes: Partial<Fields>) => Promise<boolean>,
  ) {
    super(send, (unsaved) => this.write(unsaved));
  }

  /** Sends what an earlier visit left, as far as it may, and gives it; `look` asks what the server has. */
  async takeUp(look: () => Promise<Partial<Fields> | undefined>): Promise<Partial<Fields>> {
    const found = this.kept.readFields<Left<Fields>>(this.place());
    if (!found) return {};
    const { unsaved, replaced, offered }: Left<Fields> = found.unsaved
      ? (found as Left<Fields>)
      : { unsaved: found as Partial<Fields>, offered: {} };
    const now = await Promise.race([look().catch(() => undefined), pause(PATIENCE)]);
    const isThere = (fields: object | undefined, name: string) =>
      !!now && !!fields && holds(now, { [name]: fields[name as never] });
    const left = pick(unsaved, (name) => !isThere(unsaved, name));
    const isSafe = (name: string) => isThere(replaced, name);
    // A choice without words is made anew in a moment.
    const isText = (name: string) => typeof unsaved[name as never] === 'string';
    this.offered.set({ ...offered, ...pick(left, (name) => !isSafe(name) && isText(name)) });
    const sent = pick(left, isSafe);
    this.write(sent);
    this.changed(sent);
    return sent;
  }

  /** The offered words have found their place, or are not wanted. */
  drop(dropped: string): void {
    this.offered.update((offered) => pick(offered, (name) => name !== dropped));
    this.write();
  }

  private write(unsaved = this.unsaved): void {
    this.unsaved = unsaved;
    const offered = this.offered();
    const replaced = pick(this.stored(), (name) => name in unsaved);
    const isEmpty = !Object.keys({ ...unsaved, ...offered }).length;
    this.kept.keepFields(this.place(), isEmpty ? {} : { unsaved, replaced, offered });
  }
}

const pick = <Fields extends object>(
  fields: Fields,
  isWanted: (name: string) => boolean,
): Partial<Fields> =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => isWanted(name))) as Partial<Fields>;
