import {
  ApplicationRef,
  computed,
  DestroyRef,
  effect,
  inject,
  Service,
  linkedSignal,
  untracked,
  type WritableSignal,
} from '@angular/core';
import { StorageService, unsaved } from '../core/storage.service';
import { lastWords } from '../core/last-words';
import { injectUser } from './signed-in';
import { ownerOf } from './user-record';

/** So many of a person's places are remembered. */
const MOST = 200;

/**
 * Words that the server has not taken yet: half a comment, a refused text. They stay on the device with
 * the place where they belong and the person who wrote them, over a look elsewhere, a reload or a lost
 * session, until a save has been accepted.
 */
@Service()
export class KeptWordsService {
  private readonly storage = inject(StorageService);
  private readonly user = injectUser();
  /** Empty for nobody, of whom nothing is kept. */
  readonly owner = computed(() => ownerOf(this.user()));
  /** The texts by their places, as this tab knows them. */
  private readonly places = linkedSignal(() => textsOf(this.owner()));

  constructor() {
    effect(() => void this.tidyUp(this.owner()));
    const app = inject(ApplicationRef);
    // The fields tell what was typed when the page is drawn next, and this one won't be.
    // First of all: others write down what they hold then.
    addEventListener('pagehide', () => app.tick(), { capture: true });
  }

  private async tidyUp(owner: string): Promise<void> {
    if (!owner) return;
    for (const { place } of lastWords.all(owner).slice(0, -MOST)) lastWords.forget(owner, place);
    // Earlier versions kept them where everything else is stored.
    const former = unsaved(`words of ${owner}`);
    const left = await this.storage.getItem<Record<string, { text: string }>>(former);
    if (!left) return;
    for (const [place, { text }] of Object.entries(left)) {
      if (!lastWords.read(owner, place)) lastWords.write(owner, place, text);
    }
    await this.storage.removeItem(former);
    if (owner === untracked(this.owner)) this.places.set(textsOf(owner));
  }

  read(place: string): string | undefined {
    return this.places()[place];
  }

  /** Empty words are none. */
  keep(place: string, text: string): void {
    const owner = untracked(this.owner);
    if (!owner || text === (untracked(() => this.read(place)) ?? '')) return;
    if (text) lastWords.write(owner, place, text);
    else lastWords.forget(owner, place);
    this.places.update((texts) => ({ ...texts, [place]: text || undefined }));
  }

  forget(place: string): void {
    this.keep(place, '');
  }

  /** For something that could not be sent from its own field, or by another screen. */
  add(place: string, text: string): void {
    this.keep(place, inOne(untracked(() => this.read(place)) ?? '', text));
  }

  /** For an account that was deleted. */
  forgetAll(owner: string): void {
    lastWords.forget(owner);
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

const textsOf = (owner: string): Record<string, string | undefined> =>
  Object.fromEntries(
    lastWords.all(owner).flatMap(({ place, text }) => (text ? [[place, text]] : [])),
  );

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
  const nameOf = (here: string | undefined) => here && kept.owner() && `${kept.owner()} ${here}`;

  /** Of somebody who has signed out nothing is kept. */
  const keep = (here: string, text: string) => {
    kept.keep(here, text);
    known = kept.read(here) ?? '';
  };
  const follow = (here: string | undefined, text: string, stored: string) => {
    // The next person on this device has a field of their own, too.
    const now = nameOf(here);
    const isMoved = now !== shown;
    // What somebody has begun to type before it was known who they are comes first.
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
    if (!here || nameOf(here) !== shown || text === seen) return;
    keep(here, inOne(sentFrom(here), text));
  });
  effect(() => {
    const here = place();
    const text = words();
    seen = text;
    const stored = (here && kept.read(here)) ?? '';
    untracked(() => follow(here, text, stored));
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
