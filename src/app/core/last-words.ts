import { smallStore } from './device/small-store';

/** An unsaved text and the place where it was typed. */
export interface LastWord {
  place: string;
  text: string;
  /** See `nextMoment`. */
  since: number;
}

/**
 * Unsaved work in the browser's own storage, which saves it at once. The device's store takes a
 * moment, which a page that closes or reloads doesn't have. Short texts are always saved here,
 * larger work only if the page ends before the store has saved it.
 */
export const lastWords = {
  write(owner: string, place: string, text: string): void {
    const word: LastWord = { place, text, since: nextMoment() };
    smallStore.write(keyOf(owner, place), JSON.stringify(word));
  },

  read(owner: string, place: string): LastWord | undefined {
    const entry = smallStore.read(keyOf(owner, place));
    return entry === undefined ? undefined : JSON.parse(entry);
  },

  /** The oldest first. */
  all(owner: string): LastWord[] {
    return smallStore
      .keys()
      .filter((key) => key.startsWith(keyOf(owner, '')))
      .map((key): LastWord => JSON.parse(smallStore.read(key)!))
      .sort((one, other) => one.since - other.since);
  },

  forget(owner: string, place?: string): void {
    const places = place === undefined ? this.all(owner).map((word) => word.place) : [place];
    for (const one of places) smallStore.remove(keyOf(owner, one));
  },

  /** Whether the browser reports that another tab has deleted exactly this text. */
  isDeleted(owner: string, { place, text }: Omit<LastWord, 'since'>, event: StorageEvent): boolean {
    const { key, newValue, oldValue } = event;
    const deleted = key === keyOf(owner, place) && newValue === null && oldValue;
    return !!deleted && JSON.parse(deleted).text === text;
  },

  /** Returns the owners that begin with `start` and have a text in this place. */
  owners(start: string, place: string): string[] {
    const [begin, end] = [`${START}${start}`, keyOf('', place).slice(START.length)];
    return smallStore
      .keys()
      .filter((key) => key.startsWith(begin) && key.endsWith(end))
      .map((key) => key.slice(START.length, -end.length));
  },
};

const START = 'last words of ';
const LATEST = 'latest moment';

const keyOf = (owner: string, place: string): string => `${START}${owner}: ${place}`;

/**
 * Returns the time in epoch ms, but always later than before on this device, whose clock may be set
 * back.
 */
export function nextMoment(): number {
  const moment = Math.max(Date.now(), Number(smallStore.read(LATEST) ?? 0) + 1);
  smallStore.write(LATEST, String(moment));
  return moment;
}
