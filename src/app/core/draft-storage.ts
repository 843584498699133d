import { safeLocalStorage } from './device/safe-local-storage';

/** An unsaved text; `place` names the field where it was typed. */
export interface StoredDraft {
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
export const draftStorage = {
  write(owner: string, draftKey: string, text: string): void {
    const draft: StoredDraft = { place: draftKey, text, since: nextMoment() };
    safeLocalStorage.write(keyOf(owner, draftKey), JSON.stringify(draft));
  },

  read(owner: string, draftKey: string): StoredDraft | undefined {
    const entry = safeLocalStorage.read(keyOf(owner, draftKey));
    return entry === undefined ? undefined : JSON.parse(entry);
  },

  /** The oldest first. */
  all(owner: string): StoredDraft[] {
    return safeLocalStorage
      .keys()
      .filter((key) => key.startsWith(keyOf(owner, '')))
      .map((key): StoredDraft => JSON.parse(safeLocalStorage.read(key)!))
      .sort((one, other) => one.since - other.since);
  },

  forget(owner: string, draftKey?: string): void {
    const keys = draftKey === undefined ? this.all(owner).map((draft) => draft.place) : [draftKey];
    for (const one of keys) safeLocalStorage.remove(keyOf(owner, one));
  },

  /** Whether the browser reports that another tab has deleted exactly this text. */
  isDeleted(
    owner: string,
    { place: draftKey, text }: Omit<StoredDraft, 'since'>,
    event: StorageEvent,
  ): boolean {
    const { key, newValue, oldValue } = event;
    const deleted = key === keyOf(owner, draftKey) && newValue === null && oldValue;
    return !!deleted && JSON.parse(deleted).text === text;
  },

  /** Returns the owners that begin with `start` and have a text with this key. */
  owners(start: string, draftKey: string): string[] {
    const [begin, end] = [`${START}${start}`, keyOf('', draftKey).slice(START.length)];
    return safeLocalStorage
      .keys()
      .filter((key) => key.startsWith(begin) && key.endsWith(end))
      .map((key) => key.slice(START.length, -end.length));
  },
};

const START = 'last words of ';
const LATEST = 'latest moment';

const keyOf = (owner: string, draftKey: string): string => `${START}${owner}: ${draftKey}`;

/**
 * Returns the time in epoch ms, but always later than before on this device, whose clock may be set
 * back.
 */
export function nextMoment(): number {
  const moment = Math.max(Date.now(), Number(safeLocalStorage.read(LATEST) ?? 0) + 1);
  safeLocalStorage.write(LATEST, String(moment));
  return moment;
}
