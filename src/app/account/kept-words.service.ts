import {
  ApplicationRef,
  computed,
  DestroyRef,
  effect,
  inject,
  Service,
  linkedSignal,
  signal,
  untracked,
  type WritableSignal,
} from '@angular/core';
import { wordsFor } from '../core/http/send-and-confirm';
import { lastWords } from '../core/last-words';
import { ToastService } from '../core/toast.service';
import { injectUser } from './signed-in';
import { ownerOf } from './user-record';

/** For how many places the device stores a user's texts. */
const MOST = 200;

/**
 * Stores texts that the server hasn't accepted yet, such as half a comment. Each text belongs to a
 * user and a place, such as the reply to a certain comment. It survives a change of page, a reload
 * and a lost session, until a save was accepted.
 */
@Service()
export class KeptWordsService {
  private readonly user = injectUser();
  /** Id of the account and pupil; empty when signed out, and then nothing is stored. */
  readonly owner = computed(() => ownerOf(this.user()));
  /** The stored texts by place, as this tab knows them. */
  private readonly places = linkedSignal(() => textsOf(this.owner()));
  /** Places where this tab has changed the text. */
  private readonly changed = new Set<string>();
  /** Texts that are being sent, by user and place. */
  private readonly sending = signal<readonly { name: string; text: string }[]>([]);

  constructor() {
    effect(() => tidyUp(this.owner()));
    const app = inject(ApplicationRef);
    // Fields store their text when the page is drawn next, but a closing page isn't drawn again.
    // This must run before other listeners, which store what they hold at that time.
    addEventListener('pagehide', () => app.tick(), { capture: true });
    // The browser reports only what other tabs have changed.
    const dropSent = (event: StorageEvent) => this.dropSent(event);
    addEventListener('storage', dropSent);
    inject(DestroyRef).onDestroy(() => removeEventListener('storage', dropSent));
  }

  /** Forgets texts that another tab has sent, but keeps what was written differently in this one. */
  private dropSent(event: StorageEvent): void {
    const owner = untracked(this.owner);
    const isOther = (place: string, text: string) =>
      this.changed.has(`${owner} ${place}`) && !lastWords.isDeleted(owner, { place, text }, event);
    const isSent = ([place, text]: [string, string | undefined]) =>
      !!text && !lastWords.read(owner, place) && !isOther(place, text);
    const texts = Object.entries(untracked(this.places));
    if (texts.some(isSent))
      this.places.set(Object.fromEntries(texts.filter((entry) => !isSent(entry))));
  }

  /** Returns the text as this tab knows it; with `isFresh`, also what another tab has stored. */
  read(place: string, isFresh = false): string | undefined {
    return isFresh ? lastWords.read(untracked(this.owner), place)?.text : this.places()[place];
  }

  /** Returns the places that begin with `start`, with their texts, as this tab knows them. */
  all(start: string): [place: string, text: string][] {
    return Object.entries(this.places()).flatMap(([place, text]) =>
      text && place.startsWith(start) ? [[place, text]] : [],
    );
  }

  /** Stores a text; an empty one deletes what was stored, but not another tab's newer text. */
  keep(place: string, text: string): void {
    const owner = untracked(this.owner);
    const known = untracked(() => this.read(place)) ?? '';
    if (!owner || text === known) return;
    if (text) lastWords.write(owner, place, text);
    else if (this.read(place, true) === known) lastWords.forget(owner, place);
    if (text) this.changed.add(`${owner} ${place}`);
    else this.changed.delete(`${owner} ${place}`);
    this.places.update((texts) => ({ ...texts, [place]: text || undefined }));
  }

  /** Returns what a field shows: the stored text without those that are being sent. */
  unsent(place: string): string {
    const stored = this.read(place) ?? '';
    const sent = this.sentFrom(place);
    if (!sent || stored === sent) return sent ? '' : stored;
    return stored.startsWith(`${sent}\n`) ? stored.slice(sent.length + 1) : stored;
  }

  /** Stores a field's text. What was sent from the field stays stored until the server has it. */
  keepUnsent(place: string, text: string): void {
    this.keep(place, inOne(this.sentFrom(place), text));
  }

  private sentFrom(place: string): string {
    const name = `${this.owner()} ${place}`;
    return inOne(...this.sending().flatMap((one) => (one.name === name ? one.text : [])));
  }

  /**
   * Hides a text from the fields of its place while it is being sent. Returns a function that ends
   * this, and deletes the text if it was accepted.
   */
  hideSent(place: string, text: string): (isAccepted: boolean) => void {
    const owner = untracked(this.owner);
    const sent = { name: `${owner} ${place}`, text };
    this.sending.update((texts) => [...texts, sent]);
    return (isAccepted) => {
      const next = untracked(() => this.unsent(place));
      this.sending.update((texts) => texts.filter((one) => one !== sent));
      if (owner !== untracked(this.owner)) return;
      untracked(() => this.keepUnsent(place, inOne(isAccepted ? '' : text, next)));
    };
  }

  forget(place: string): void {
    this.keep(place, '');
  }

  /**
   * Adds a text to the one that is stored, if it couldn't be sent from its own field or by another
   * page.
   */
  add(place: string, text: string): void {
    this.keep(place, inOne(untracked(() => this.read(place)) ?? '', text));
  }

  /** Deletes the texts of a deleted account. */
  forgetAll(owner: string): void {
    lastWords.forget(owner);
  }

  /** Returns the fields of a form that saves itself, if the server hasn't accepted them yet. */
  readFields<Fields extends object>(place: string): Fields | undefined {
    const text = this.read(place);
    return text ? JSON.parse(text) : undefined;
  }

  keepFields(place: string, unsaved: object): void {
    this.keep(place, Object.keys(unsaved).length ? JSON.stringify(unsaved) : '');
  }
}

/** Deletes the oldest texts if there are too many. */
function tidyUp(owner: string): void {
  if (!owner) return;
  for (const { place } of lastWords.all(owner).slice(0, -MOST)) lastWords.forget(owner, place);
}

const textsOf = (owner: string): Record<string, string | undefined> =>
  Object.fromEntries(
    lastWords.all(owner).flatMap(({ place, text }) => (text ? [[place, text]] : [])),
  );

/**
 * Connects a field with the text that is stored for its place. The field shows that text, and
 * stores what is typed until it is emptied, for example by an accepted save. When the field moves
 * to another place, such as the reply to another comment, the text stays with the old one. All
 * fields of one place show the same text. Without a place nothing is stored.
 */
export function keepWords(
  words: WritableSignal<string>,
  place: () => string | undefined,
): KeptField {
  const kept = inject(KeptWordsService);
  const toasts = inject(ToastService);
  let shown: string | undefined;
  /** The stored text when this field last read it. */
  let known = '';
  const nameOf = (here: string | undefined) => here && kept.owner() && `${kept.owner()} ${here}`;

  /** Stores a text, unless the user has signed out. */
  const keep = (here: string, text: string) => {
    kept.keepUnsent(here, text);
    known = kept.unsent(here);
  };
  const follow = (here: string | undefined, text: string, stored: string) => {
    // Another user counts as another place, too.
    const now = nameOf(here);
    const isMoved = now !== shown;
    // Text that was typed before the user was known replaces the stored one.
    const isTaken = isMoved ? !!shown || !text : stored !== known;
    shown = now;
    known = stored;
    if (isTaken) return words.set(stored);
    if (here) keep(here, text);
  };
  let seen: string | undefined;
  let isGone = false;
  // If the field closes right after a letter was typed, the effect doesn't run any more.
  inject(DestroyRef).onDestroy(() => {
    isGone = true;
    const here = untracked(place);
    const text = untracked(words);
    if (!here || nameOf(here) !== shown || text === seen) return;
    untracked(() => keep(here, text));
  });
  effect(() => {
    const here = place();
    const text = words();
    seen = text;
    const stored = here ? kept.unsent(here) : '';
    untracked(() => follow(here, text, stored));
  });
  return {
    async send(work) {
      const [here, text, owner] = [place(), words(), kept.owner()];
      // The text must not appear in the next user's field.
      const isHere = () => !isGone && here === place() && owner === kept.owner();
      if (here) keep(here, text);
      const end = here && kept.hideSent(here, text);
      words.set('');
      known = '';
      let isAccepted = false;
      try {
        await work(text);
        isAccepted = true;
      } catch (error) {
        if (isGone && error !== CANCELLED && owner === kept.owner())
          void toasts.presentToast(wordsFor(error, NOT_SENT, 'your text was sent'));
        throw error;
      } finally {
        // Letters that were typed just now may not be stored yet.
        if (here && isHere()) keep(here, words());
        if (end) end(isAccepted);
        if (isHere()) {
          words.update((next) => inOne(isAccepted ? '' : text, next));
          known = here ? kept.unsent(here) : '';
        }
      }
    },
  };
}

const NOT_SENT = 'Your text was not sent. It is still where you wrote it.';

/** Thrown by the work of `send` if the user has cancelled it. */
export const CANCELLED = new Error('cancelled');

/** Joins texts. A refused text comes before what was typed meanwhile. */
const inOne = (...texts: string[]): string => texts.filter(Boolean).join('\n');

export interface KeptField {
  /** Empties the field while its text is being sent. A text that was refused comes back. */
  send(work: (text: string) => Promise<unknown>): Promise<void>;
}
