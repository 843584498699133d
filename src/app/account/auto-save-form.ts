import { DestroyRef, inject, signal, type WritableSignal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { haveSameText } from '../core/compare';
import { isUnconfirmed } from '../core/http/send-and-confirm';
import { dropNulls, parseBooleans } from '../core/json-parser.service';
import { OfflineService } from '../core/offline.service';
import { sleep } from '../core/timing';
import { ToastService } from '../core/toast.service';
import { AutoSave, NotSent } from '../ui/auto-save';
import { TextDraftsService } from './text-drafts.service';

/**
 * How long (ms) an opening form waits for the current record, so that a slow server doesn't keep
 * the user from writing.
 */
const TIMEOUT_MS = 1500;

const CHANGED = 'This was changed elsewhere in the meantime. Please check it again.';
const UNSAVED = 'Your texts are not saved yet. Please look at them first.';

/** How a form reads and saves its record. */
export interface FormRecord<Fields extends object> {
  /** Identifies the record on this device. */
  draftKey: () => string;
  /** The server's values when the form was opened, with what it has saved since. */
  stored: WritableSignal<Partial<Fields>>;
  /** Reads the record; rejects if that fails, with `RecordGone` if there is none any more. */
  read: () => Promise<Partial<Fields>>;
  /** Saves changes and resolves to the record; rejects if they weren't saved. */
  send: (changes: Partial<Fields>) => Promise<Partial<Fields>>;
  /** Writes values into the fields. */
  show: (values: Partial<Fields>) => void;
}

/**
 * The server's own answer that the record was deleted, or is no longer shared with the user. An HTTP
 * status doesn't prove that, because it may come from a filter in the user's network.
 */
export class RecordGone extends Error {}

type Values = Record<string, unknown>;

/** What the device stores for a form. */
interface StoredForm {
  unsaved: Values;
  /** For each unsaved field, the server's values that the form may replace without asking. */
  replaced: Record<string, unknown[]>;
}

/**
 * A form that saves itself, and stores on the device what the server hasn't accepted yet. It reads
 * the record before each save, and asks the user before it replaces a text that was changed
 * elsewhere.
 */
export class AutoSaveForm<Fields extends object> extends AutoSave<Fields> {
  private readonly textDrafts = inject(TextDraftsService);
  private readonly toasts = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
  /** The server's texts that differ from the user's own, until the user has chosen one of them. */
  readonly others = signal<Values>({});
  private replaced: StoredForm['replaced'] = {};
  /** What the device stores for this form. */
  private lastStored: string | undefined;

  constructor(private readonly record: FormRecord<Fields>) {
    super(
      (changes) => this.save(changes as Values) as Promise<Partial<Fields>>,
      (unsaved) => this.write(unsaved as Values),
    );
    inject(OfflineService)
      .reconnected.pipe(takeUntilDestroyed())
      .subscribe(() => void this.flush());
  }

  /** Resolves to the current values, with those that an earlier visit could not save. */
  async open(): Promise<Partial<Fields>> {
    const now = await Promise.race([this.record.read().catch(() => undefined), sleep(TIMEOUT_MS)]);
    if (now) this.record.stored.set(now);
    return { ...this.record.stored(), ...this.restore() };
  }

  /** Returns what an earlier visit could not save, and continues to save it. */
  restore(): Partial<Fields> {
    const found = this.textDrafts.readFields<StoredForm>(this.record.draftKey());
    if (!found) return {};
    this.replaced = found.replaced;
    this.changed(found.unsaved as Partial<Fields>, 0);
    return found.unsaved as Partial<Fields>;
  }

  /** Saves everything before another editor opens the record; shows a message if that fails. */
  async finish(): Promise<boolean> {
    const isSaved = await this.flush();
    if (!isSaved) void this.toasts.presentToast(UNSAVED);
    return isSaved;
  }

  /** Applies the user's choice between their own text of a field and the server's. */
  choose(name: string, isOwn: boolean): void {
    if (!(name in this.others())) return;
    const other = this.others()[name];
    if (isOwn) this.replaced[name].push(other);
    else this.take({ [name]: other });
    this.others.update((others) => pick(others, (one) => one !== name));
    void this.flush();
  }

  /** Saves the changes, and resolves to those that the user has to decide about. */
  private async save(changes: Values): Promise<Values> {
    const record = (await this.record.read().catch((error) => {
      throw new NotSent(error instanceof RecordGone ? 'deleted' : 'unread');
    })) as Values;
    const now = mapValues(changes, (_own, name) => record[name]);
    const steps = mapValues(changes, (own, name) => nextStep(own, now[name], this.replaced[name]));
    const those = (values: Values, step: Step) => pick(values, (name) => steps[name] === step);

    this.others.set(those(now, 'ask'));
    await this.store(those(changes, 'send'));
    this.settle(those(now, 'none'));
    const foreign = pick(those(now, 'give way'), (name) => !this.isNewer(name));
    if (Object.keys(foreign).length && !this.destroyRef.destroyed) {
      this.take(foreign);
      void this.toasts.presentToast(CHANGED);
    }
    return those(changes, 'ask');
  }

  private async store(changes: Values): Promise<void> {
    if (!Object.keys(changes).length) return;
    const before = this.replaced;
    // A save without an answer may still succeed, even after the page was closed. So the form may
    // replace these values, too.
    this.replaced = mapValues(before, (values, name) =>
      name in changes ? [...values, changes[name]] : values,
    );
    this.keepUnsaved();
    try {
      const record = (await this.record.send(changes as Partial<Fields>)) as Values;
      this.settle({ ...changes, ...pick(record, (name) => name in changes) });
    } catch (error) {
      if (!isUnconfirmed(error)) this.replaced = before;
      throw error;
    }
  }

  /** Remembers these values as the ones on the server. */
  private settle(values: Values): void {
    this.record.stored.update((stored) => ({ ...stored, ...values }));
    this.replaced = pick(this.replaced, (name) => !(name in values));
  }

  private take(values: Values): void {
    this.settle(values);
    this.record.show(values as Partial<Fields>);
    for (const name of Object.keys(values)) this.withdraw(name as keyof Fields);
  }

  private write(unsaved: Values): void {
    const draftKey = this.record.draftKey();
    // This form was closed, and a newer one has taken over its texts.
    if (this.destroyRef.destroyed && this.textDrafts.read(draftKey) !== this.lastStored) return;
    const stored = this.record.stored() as Values;
    this.replaced = mapValues(unsaved, (_value, name) => this.replaced[name] ?? [stored[name]]);
    this.others.update((others) => pick(others, (name) => name in unsaved));
    const isEmpty = !Object.keys(unsaved).length;
    this.textDrafts.keepFields(draftKey, isEmpty ? {} : { unsaved, replaced: this.replaced });
    this.lastStored = this.textDrafts.read(draftKey);
  }
}

/** Reads the record that a form edits. Throws `RecordGone` if the server refuses it. */
export function storedRecord<T extends object>(
  reply: string,
  read: (reply: unknown) => T | undefined,
): T {
  const record = read(reply);
  if (!record) {
    throw /^\s*"?error/i.test(reply) ? new RecordGone() : new Error('The reply holds no record.');
  }
  parseBooleans(record);
  dropNulls(record);
  return record;
}

type Step = 'none' | 'send' | 'ask' | 'give way';

/**
 * Returns what to do with a field's own value, if the server has `now` and the form may replace
 * `replaced`.
 */
function nextStep(own: unknown, now: unknown, replaced: readonly unknown[] = []): Step {
  const isText = typeof own === 'string';
  if (isText ? own === (now ?? '') : isSameChoice(own, now)) return 'none';
  const isSame = isText ? isSameText : isSameChoice;
  if ([own, ...replaced].some((value) => isSame(value, now))) return 'send';
  if (!isText || isSameText(own, '')) return 'give way';
  return isSameText(now, '') ? 'send' : 'ask';
}

const isSameText = (one: unknown, other: unknown) => haveSameText(`${one ?? ''}`, `${other ?? ''}`);

/** A choice that was never made is missing, false, 0 or negative. */
const isSameChoice = (one: unknown, other: unknown) => choiceOf(one) === choiceOf(other);
const choiceOf = (value: unknown) => Math.max(0, Number(value ?? 0));

const mapValues = <Value, Result>(
  values: Record<string, Value>,
  change: (value: Value, name: string) => Result,
): Record<string, Result> =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, change(value, name)]));

const pick = <Value>(
  values: Record<string, Value>,
  isWanted: (name: string) => boolean,
): Record<string, Value> =>
  Object.fromEntries(Object.entries(values).filter(([name]) => isWanted(name)));
