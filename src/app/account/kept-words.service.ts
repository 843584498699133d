import {
  ApplicationRef,
  computed,
  DestroyRef,
  effect,
  inject,
  Service,
  signal,
  untracked,
  type WritableSignal,
} from '@angular/core';
import { StorageService, unsaved } from '../core/storage.service';
import { type LastWord, lastWords } from '../core/last-words';
import { injectUser } from './signed-in';
import { ownerOf } from './user-record';

interface KeptWords {
  text: string;
  /** Epoch ms. */
  since: number;
}
type Places = Record<string, KeptWords>;

const MONTH = 30 * 86_400_000;

/**
 * Words that the server has not taken yet: half a comment, a refused text. They stay on the device with
 * the place where they belong and the person who wrote them, over a look elsewhere, a reload or a lost
 * session, until a save has been accepted.
 */
@Service()
export class KeptWordsService {
  private readonly storage = inject(StorageService);
  private readonly user = injectUser();
  readonly owner = computed(() => ownerOf(this.user()));
  private readonly places = signal<{ owner: string; list: Places }>({ owner: '', list: {} });
  /** False until the words of whoever is signed in have been read. */
  readonly isReady = computed(() => this.places().owner === this.owner());

  constructor() {
    effect(() => void this.readAll(this.owner()));
    const app = inject(ApplicationRef);
    // The fields tell what was typed when the page is drawn next, and this one won't be.
    // First of all: others write down what they hold then.
    addEventListener('pagehide', () => app.tick(), { capture: true });
  }

  private async readAll(owner: string): Promise<void> {
    const stored = owner ? await this.storage.getItem<Places>(keyOf(owner)) : undefined;
    const late = owner ? lastWords.read(owner) : [];
    for (const word of late) this.store(owner, word);
    const list = late.reduce(withWord, stored ?? {});
    if (owner === untracked(this.owner)) this.places.set({ owner, list });
  }

  read(place: string): string | undefined {
    return this.isReady() ? this.places().list[place]?.text : undefined;
  }

  /** Empty words are none. */
  keep(place: string, text: string): void {
    const owner = untracked(this.owner);
    if (!owner || text === (untracked(() => this.read(place)) ?? '')) return;
    const word = { place, text, since: Date.now() };
    this.places.update((kept) =>
      kept.owner === owner ? { owner, list: withWord(kept.list, word) } : kept,
    );
    this.store(owner, word);
  }

  private store(owner: string, word: LastWord): void {
    const isStored = lastWords.write(owner, word);
    void this.storage
      .updateItem<Places>(keyOf(owner), (list = {}) => withWord(list, word))
      .then((stored) => stored && isStored());
  }

  forget(place: string): void {
    this.keep(place, '');
  }

  /** For something that could not be sent from its own field, or by another screen. */
  add(place: string, text: string): void {
    this.keep(place, inOne(untracked(() => this.read(place)) ?? '', text));
  }

  /** Somebody has left this device on purpose. */
  async forgetAll(owner: string): Promise<void> {
    lastWords.forget(owner);
    await this.storage.removeItem(keyOf(owner));
  }

  /** The fields of a form that saves itself, as far as the server lacks them. */
  readFields<Fields extends object>(place: string): Partial<Fields> | undefined {
    const text = this.read(place);
    return text ? JSON.parse(text) : undefined;
  }

  keepFields(place: string, unsaved: object): void {
    this.keep(place, Object.keys(unsaved).length ? JSON.stringify(unsaved) : '');
  }
}

/** Leaves out what is older than a month. */
function withWord(list: Places, { place, text, since }: LastWord): Places {
  const { [place]: _former, ...others } = list;
  const fresh = Object.entries(others).filter(([, other]) => since - other.since < MONTH);
  return { ...Object.fromEntries(fresh), ...(text && { [place]: { text, since } }) };
}

const keyOf = (owner: string): string => unsaved(`words of ${owner}`);

/**
 * Ties a field to its place: what was kept there comes back into it, and what is typed is kept until
 * the field is emptied, which only an accepted save does. A field that moves to another place, such as
 * the reply to another comment, leaves its words where they belong; all fields of one place show the
 * same. Without a place nothing is kept.
 */
export function keepWords(
  words: WritableSignal<string>,
  place: () => string | undefined,
): KeptField {
  const kept = inject(KeptWordsService);
  let shown: string | undefined;
  /** What the place held when this field last looked there. */
  let known = '';
  let sending: { here: string | undefined; text: string } | undefined;
  const sentFrom = (here: string) => (sending?.here === here ? sending.text : '');
  const nameOf = (here: string | undefined) => here && `${kept.owner()} ${here}`;

  /** Of somebody who has signed out nothing is kept. */
  const keep = (here: string, text: string) => {
    kept.keep(here, text);
    known = kept.read(here) ?? '';
  };
  const follow = (here: string | undefined, text: string, stored: string) => {
    // The next person on this device has a field of their own, too.
    const now = nameOf(here);
    const isMoved = now !== shown;
    // What somebody has begun to type before the words were read comes first.
    const isTaken = isMoved ? !!shown || !text : stored !== known;
    shown = now;
    known = stored;
    if (isTaken) return words.set(stored);
    if (here) keep(here, inOne(sentFrom(here), text));
  };
  let seen: string | undefined;
  // Whoever closes the field right after a letter leaves the effect no time.
  inject(DestroyRef).onDestroy(() => {
    const here = untracked(place);
    const text = untracked(words);
    if (!here || !kept.isReady() || nameOf(here) !== shown || text === seen) return;
    keep(here, inOne(sentFrom(here), text));
  });
  effect(() => {
    const here = place();
    const text = words();
    seen = text;
    const stored = (here && kept.read(here)) ?? '';
    if (kept.isReady()) untracked(() => follow(here, text, stored));
  });
  return {
    async send(work) {
      const [here, text, owner] = [place(), words(), kept.owner()];
      // The next person on this device is not to find it in their field.
      const isTheirs = () => owner === kept.owner();
      const isHere = () => here === place();
      sending = { here, text };
      words.set('');
      let rest = '';
      try {
        await work(text);
      } catch (error) {
        rest = text;
        if (isTheirs() && isHere()) words.update((next) => inOne(text, next));
        throw error;
      } finally {
        sending = undefined;
        if (here && isTheirs()) keep(here, isHere() ? words() : rest);
      }
    },
  };
}

/** What was not taken stands before what was begun meanwhile. */
const inOne = (...texts: string[]): string => texts.filter(Boolean).join('\n');

export interface KeptField {
  /** Empties the field for as long as its text is on the way; a text that was not taken comes back. */
  send(work: (text: string) => Promise<unknown>): Promise<void>;
}
