import { inject, Service } from '@angular/core';
import { lastWords, nextMoment } from '../core/last-words';
import { claim } from '../core/device/tabs';
import { StorageService, unsaved } from '../core/storage.service';
import { newUuid } from '../core/uuid';
import { applyChange, type FieldEdit } from '../plan/layout/changes';
import type { SessionEntityBean } from '../plan/session-plan';

/** What a plan's next save is made from. */
export interface PlanState {
  /** What the server had before; nothing for a new plan. */
  opened?: SessionEntityBean;
  /** What was sent without an answer: it may have arrived. */
  sent?: SessionEntityBean;
  /** When, if the server may still be at work on it; epoch ms. */
  sentAt?: number;
  /** For a new plan, the highest id of those that were there before it was first sent. */
  newest?: number;
}

/** A plan as it stood when its editor was last seen. */
export interface PlanDraft extends PlanState {
  plan: SessionEntityBean;
}

interface WrittenDraft extends PlanDraft {
  /** See `nextMoment`. */
  at?: number;
}

/** What becomes of a draft that is found; "later" leaves it where it is. */
export type DraftAnswer = 'carryOn' | 'discard' | 'later';

/** The tab's own end ends its claims. */
const WITH_THE_TAB = new Promise<void>(() => undefined);

/**
 * Keeps unsaved plans on the device, for the times when the app is gone before they were saved: a
 * reload, an empty battery, another person's sign-in. Only an accepted save or "Discard" clears them.
 */
@Service()
export class PlanDraftsService {
  private readonly storage = inject(StorageService);
  private readonly keys = new WeakMap<SessionEntityBean, string>();
  private readonly claimed = new Set<string>();
  private readonly done = new WeakSet<SessionEntityBean>();

  keep(owner: string, plan: SessionEntityBean, draft: PlanDraft): void {
    if (!owner || this.done.has(plan)) return;
    const key = this.keys.get(plan) ?? startOf(owner, plan) + newUuid();
    this.keys.set(plan, key);
    void this.claim(key);
    this.renew(plan, draft);
  }

  /** The same for a plan that has a draft already. */
  renew(plan: SessionEntityBean, draft: PlanDraft): void {
    const key = this.keys.get(plan);
    if (!key || this.done.has(plan)) return;
    void this.storage.setItem(key, { ...draft, at: nextMoment() } satisfies WrittenDraft);
  }

  /** Adds the text that is being typed; the draft itself is too large to be written at every letter. */
  keepText(plan: SessionEntityBean, edit: FieldEdit): void {
    const key = this.keys.get(plan);
    if (!key || this.done.has(plan)) return;
    lastWords.write(key, TYPING, JSON.stringify({ edit }));
  }

  /** The plan was saved, or is not wanted any more. */
  async drop(plan: SessionEntityBean): Promise<void> {
    this.done.add(plan);
    const key = this.keys.get(plan);
    if (key) await this.storage.removeItem(key);
  }

  /**
   * The draft that was left of a saved plan, or of any new one, if it is wanted. What waits minimised,
   * or is open in another tab, was not left.
   */
  async takeUp(
    owner: string,
    stored: SessionEntityBean | undefined,
    minimised: SessionEntityBean | undefined,
    decide: (draft: PlanDraft) => Promise<DraftAnswer>,
  ): Promise<PlanDraft | undefined> {
    if (!owner) return undefined;
    for (const key of await this.storage.keysFrom(startOf(owner, stored))) {
      if (minimised && this.keys.get(minimised) === key) continue;
      if (!(await this.claim(key))) continue;
      const draft = await this.read(key);
      const answer = draft && (await decide(draft));
      if (answer === 'later') return undefined;
      if (answer === 'discard') await this.storage.removeItem(key);
      if (answer === 'carryOn') return draft;
    }
    return undefined;
  }

  /** The plan that its owner worked on last, unless another tab has it. */
  async takeLast(owner: string): Promise<PlanDraft | undefined> {
    const all = owner ? await this.storage.keysFrom(ALL) : [];
    const own = all.filter((key) => key.slice(key.indexOf(OF)).startsWith(`${OF}${owner} `));
    const drafts = await Promise.all(
      own.map(async (key) => ({ key, draft: await this.read(key) })),
    );
    drafts.sort((one, other) => (other.draft?.at ?? 0) - (one.draft?.at ?? 0));
    // Whoever had it until now may have written more.
    for (const { key } of drafts) if (await this.claim(key)) return this.read(key);
    return undefined;
  }

  private async read(key: string): Promise<WrittenDraft | undefined> {
    const draft = await this.storage.getItem<WrittenDraft>(key);
    if (!draft) return undefined;
    const typing = lastWords.read(key, TYPING);
    // An older text is in the draft already, and its place may hold another one by now.
    if (typing && typing.since > (draft.at ?? 0)) {
      const { edit }: { edit: FieldEdit } = JSON.parse(typing.text);
      applyChange(draft.plan, edit);
    }
    this.keys.set(draft.plan, key);
    return draft;
  }

  private async claim(key: string): Promise<boolean> {
    if (this.claimed.has(key)) return true;
    this.claimed.add(key);
    const isOurs = await claim(key, WITH_THE_TAB);
    if (!isOurs) this.claimed.delete(key);
    return isOurs;
  }
}

const ALL = unsaved('plan ');
const OF = ' of ';

function startOf(owner: string, plan?: SessionEntityBean): string {
  const id = Number(plan?.sessionEntityId);
  return `${ALL}${id > 0 ? id : 'new'}${OF}${owner} `;
}

const TYPING = 'typing';
