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
import { draftStorage } from '../core/draft-storage';
import { failureMessage } from '../core/http/send-and-confirm';
import { ToastService } from '../core/toast.service';
import { injectUser } from './signed-in';
import { ownerOf } from './user-record';

/** How many texts of a user the device stores. */
const MAX_DRAFTS = 200;

/**
 * Stores texts that the server hasn't accepted yet, such as half a comment. Each text belongs to a
 * user and has a key that names its field, such as the reply to a certain comment. It survives a
 * change of page, a reload and a lost session, until a save was accepted.
 */
@Service()
export class TextDraftsService {
  private readonly user = injectUser();
  /** Id of the account and pupil; empty when signed out, and then nothing is stored. */
  readonly owner = computed(() => ownerOf(this.user()));
  /** The stored texts by key, as this tab knows them. */
  private readonly texts = linkedSignal(() => textsOf(this.owner()));
  /** Keys of the texts that this tab has changed. */
  private readonly changed = new Set<string>();
  /** Texts that are being sent, by user and key. */
  private readonly sending = signal<readonly { name: string; text: string }[]>([]);

  constructor() {
    effect(() => deleteOldest(this.owner()));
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
    const isOther = (draftKey: string, text: string) =>
      this.changed.has(`${owner} ${draftKey}`) &&
      !draftStorage.isDeleted(owner, { place: draftKey, text }, event);
    const isSent = ([draftKey, text]: [string, string | undefined]) =>
      !!text && !draftStorage.read(owner, draftKey) && !isOther(draftKey, text);
    const texts = Object.entries(untracked(this.texts));
    if (texts.some(isSent))
      this.texts.set(Object.fromEntries(texts.filter((entry) => !isSent(entry))));
  }

  /** Returns the text as this tab knows it; with `isFresh`, also what another tab has stored. */
  read(draftKey: string, isFresh = false): string | undefined {
    return isFresh
      ? draftStorage.read(untracked(this.owner), draftKey)?.text
      : this.texts()[draftKey];
  }

  /** Returns the keys that begin with `start`, with their texts, as this tab knows them. */
  all(start: string): [draftKey: string, text: string][] {
    return Object.entries(this.texts()).flatMap(([draftKey, text]) =>
      text && draftKey.startsWith(start) ? [[draftKey, text]] : [],
    );
  }

  /** Stores a text; an empty one deletes what was stored, but not another tab's newer text. */
  keep(draftKey: string, text: string): void {
    const owner = untracked(this.owner);
    const known = untracked(() => this.read(draftKey)) ?? '';
    if (!owner || text === known) return;
    if (text) draftStorage.write(owner, draftKey, text);
    else if (this.read(draftKey, true) === known) draftStorage.forget(owner, draftKey);
    if (text) this.changed.add(`${owner} ${draftKey}`);
    else this.changed.delete(`${owner} ${draftKey}`);
    this.texts.update((texts) => ({ ...texts, [draftKey]: text || undefined }));
  }

  /** Returns what a field shows: the stored text without those that are being sent. */
  unsent(draftKey: string): string {
    const stored = this.read(draftKey) ?? '';
    const sent = this.sentFrom(draftKey);
    if (!sent || stored === sent) return sent ? '' : stored;
    return stored.startsWith(`${sent}\n`) ? stored.slice(sent.length + 1) : stored;
  }

  /** Stores a field's text. What was sent from the field stays stored until the server has it. */
  keepUnsent(draftKey: string, text: string): void {
    this.keep(draftKey, joinTexts(this.sentFrom(draftKey), text));
  }

  private sentFrom(draftKey: string): string {
    const name = `${this.owner()} ${draftKey}`;
    return joinTexts(...this.sending().flatMap((one) => (one.name === name ? one.text : [])));
  }

  /**
   * Hides a text from the fields with this key while it is being sent. Returns a function to call
   * when that has ended, which deletes the text if it was accepted.
   */
  hideSent(draftKey: string, text: string): (isAccepted: boolean) => void {
    const owner = untracked(this.owner);
    const sent = { name: `${owner} ${draftKey}`, text };
    this.sending.update((texts) => [...texts, sent]);
    return (isAccepted) => {
      const next = untracked(() => this.unsent(draftKey));
      this.sending.update((texts) => texts.filter((one) => one !== sent));
      if (owner !== untracked(this.owner)) return;
      untracked(() => this.keepUnsent(draftKey, joinTexts(isAccepted ? '' : text, next)));
    };
  }

  forget(draftKey: string): void {
    this.keep(draftKey, '');
  }

  /**
   * Adds a text to the one that is stored, if it couldn't be sent from its own field or by another
   * page.
   */
  add(draftKey: string, text: string): void {
    this.keep(draftKey, joinTexts(untracked(() => this.read(draftKey)) ?? '', text));
  }

  /** Deletes the texts of a deleted account. */
  forgetAll(owner: string): void {
    draftStorage.forget(owner);
  }

  /** Returns the fields of a form that saves itself, if the server hasn't accepted them yet. */
  readFields<Fields extends object>(draftKey: string): Fields | undefined {
    const text = this.read(draftKey);
    return text ? JSON.parse(text) : undefined;
  }

  keepFields(draftKey: string, unsaved: object): void {
    this.keep(draftKey, Object.keys(unsaved).length ? JSON.stringify(unsaved) : '');
  }
}

/** Deletes the oldest texts if there are too many. */
function deleteOldest(owner: string): void {
  if (!owner) return;
  for (const { place: draftKey } of draftStorage.all(owner).slice(0, -MAX_DRAFTS))
    draftStorage.forget(owner, draftKey);
}

const textsOf = (owner: string): Record<string, string | undefined> =>
  Object.fromEntries(
    draftStorage
      .all(owner)
      .flatMap(({ place: draftKey, text }) => (text ? [[draftKey, text]] : [])),
  );

/**
 * Connects a field with the text that is stored under its key. The field shows that text, and
 * stores what is typed until it is emptied, for example by an accepted save. When the key changes,
 * such as for the reply to another comment, the text stays stored under the old key. All fields
 * with the same key show the same text. Without a key nothing is stored.
 */
export function bindDraft(
  field: WritableSignal<string>,
  draftKey: () => string | undefined,
): DraftField {
  const textDrafts = inject(TextDraftsService);
  const toasts = inject(ToastService);
  let shown: string | undefined;
  /** The stored text when this field last read it. */
  let lastRead = '';
  const nameOf = (key: string | undefined) =>
    key && textDrafts.owner() && `${textDrafts.owner()} ${key}`;

  /** Stores a text, unless the user has signed out. */
  const keep = (key: string, text: string) => {
    textDrafts.keepUnsent(key, text);
    lastRead = textDrafts.unsent(key);
  };
  const follow = (key: string | undefined, text: string, stored: string) => {
    // The name changes with the key and with the user.
    const now = nameOf(key);
    const isMoved = now !== shown;
    // Text that was typed before the user was known replaces the stored one.
    const isTaken = isMoved ? !!shown || !text : stored !== lastRead;
    shown = now;
    lastRead = stored;
    if (isTaken) return field.set(stored);
    if (key) keep(key, text);
  };
  let seen: string | undefined;
  let isGone = false;
  // If the field closes right after a letter was typed, the effect doesn't run any more.
  inject(DestroyRef).onDestroy(() => {
    isGone = true;
    const key = untracked(draftKey);
    const text = untracked(field);
    if (!key || nameOf(key) !== shown || text === seen) return;
    untracked(() => keep(key, text));
  });
  effect(() => {
    const key = draftKey();
    const text = field();
    seen = text;
    const stored = key ? textDrafts.unsent(key) : '';
    untracked(() => follow(key, text, stored));
  });
  return {
    async send(work) {
      const [key, text, owner] = [draftKey(), field(), textDrafts.owner()];
      // The text must not appear in the next user's field.
      const isSameField = () => !isGone && key === draftKey() && owner === textDrafts.owner();
      if (key) keep(key, text);
      const end = key && textDrafts.hideSent(key, text);
      field.set('');
      lastRead = '';
      let isAccepted = false;
      try {
        await work(text);
        isAccepted = true;
      } catch (error) {
        if (isGone && error !== CANCELLED && owner === textDrafts.owner())
          void toasts.presentToast(failureMessage(error, NOT_SENT, 'your text was sent'));
        throw error;
      } finally {
        // Letters that were typed just now may not be stored yet.
        if (key && isSameField()) keep(key, field());
        if (end) end(isAccepted);
        if (isSameField()) {
          field.update((next) => joinTexts(isAccepted ? '' : text, next));
          lastRead = key ? textDrafts.unsent(key) : '';
        }
      }
    },
  };
}

const NOT_SENT = 'Your text was not sent. It is still where you wrote it.';

/** Thrown by the work of `send` if the user has cancelled it. */
export const CANCELLED = new Error('cancelled');

/** Joins texts. A refused text comes before what was typed meanwhile. */
const joinTexts = (...texts: string[]): string => texts.filter(Boolean).join('\n');

export interface DraftField {
  /** Empties the field while its text is being sent. A text that was refused comes back. */
  send(work: (text: string) => Promise<unknown>): Promise<void>;
}
