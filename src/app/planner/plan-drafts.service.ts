import { inject, Service } from '@angular/core';
import { claim } from '../core/device/tabs';
import { draftStorage, nextMoment } from '../core/draft-storage';
import { StorageService, unsaved } from '../core/storage.service';
import { newUuid } from '../core/uuid';
import { applyChange, type FieldEdit } from '../plan/layout/changes';
import type { SessionEntityBean } from '../plan/session-plan';

/** What the next save of a plan is based on. */
export interface PlanState {
  /** The server's last known version; missing for a new plan. */
  opened?: SessionEntityBean;
  /** The version that was sent without an answer. It may have arrived. */
  sent?: SessionEntityBean;
  /**
   * The server's version from before `sent` was sent. Needed only if others have changed the plan
   * since, because `opened` then has their changes.
   */
  base?: SessionEntityBean;
  /** When it was sent (epoch ms), if the server may still be processing it. */
  sentAt?: number;
  /** For a new plan, the highest plan id that existed before its first save. */
  newest?: number;
}

/** An unsaved plan as it is stored on the device. */
export interface PlanDraft extends PlanState {
  plan: SessionEntityBean;
}

interface WrittenDraft extends PlanDraft {
  /** When it was written; see `nextMoment`. */
  at?: number;
}

/** What the user decides about a draft; "later" keeps it. */
export type DraftAnswer = 'carryOn' | 'discard' | 'later';

/** Never resolves, so that a claim lasts until the tab closes. */
const UNTIL_TAB_CLOSES = new Promise<void>(() => undefined);

/**
 * Keeps unsaved plans on the device, in case the app is reloaded, the battery runs out or another
 * user signs in. Only a successful save or "Discard" removes them.
 */
@Service()
export class PlanDraftsService {
  private readonly storage = inject(StorageService);
  private readonly keys = new WeakMap<SessionEntityBean, string>();
  private readonly claimed = new Set<string>();
  private readonly done = new WeakSet<SessionEntityBean>();

  keep(owner: string, plan: SessionEntityBean, draft: PlanDraft): void {
    if (!owner || this.done.has(plan)) return;
    const key = this.keys.get(plan) ?? keyPrefix(owner, plan) + newUuid();
    this.keys.set(plan, key);
    void this.claim(key);
    this.renew(plan, draft);
  }

  /** Updates the draft of a plan that already has one. */
  renew(plan: SessionEntityBean, draft: PlanDraft): void {
    const key = this.keys.get(plan);
    if (!key || this.done.has(plan)) return;
    void this.storage.setItem(key, { ...draft, at: nextMoment() } satisfies WrittenDraft);
  }

  /**
   * Stores the text being typed on its own, because the draft is too large to be written at every
   * keystroke.
   */
  keepText(plan: SessionEntityBean, edit: FieldEdit): void {
    const key = this.keys.get(plan);
    if (!key || this.done.has(plan)) return;
    draftStorage.write(key, TYPING, JSON.stringify({ edit }));
  }

  /** Removes the draft of a plan that was saved or discarded. */
  async drop(plan: SessionEntityBean): Promise<void> {
    this.done.add(plan);
    const key = this.keys.get(plan);
    if (key) await this.storage.removeItem(key);
  }

  /**
   * Returns the draft of a saved plan, or of any new plan if `stored` is missing, if the user wants
   * to continue with it. Skips the minimised plan and drafts open in another tab.
   */
  async restore(
    owner: string,
    stored: SessionEntityBean | undefined,
    minimised: SessionEntityBean | undefined,
    decide: (draft: PlanDraft) => Promise<DraftAnswer>,
  ): Promise<PlanDraft | undefined> {
    if (!owner) return undefined;
    for (const key of await this.storage.keysFrom(keyPrefix(owner, stored))) {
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

  /** Returns the user's latest draft that isn't open in another tab. */
  async takeLast(owner: string): Promise<PlanDraft | undefined> {
    const all = owner ? await this.storage.keysFrom(ALL) : [];
    const own = all.filter((key) => key.slice(key.indexOf(OF)).startsWith(`${OF}${owner} `));
    const drafts = await Promise.all(
      own.map(async (key) => ({ key, draft: await this.read(key) })),
    );
    drafts.sort((one, other) => (other.draft?.at ?? 0) - (one.draft?.at ?? 0));
    // Read it again, because another tab may have changed it before closing.
    for (const { key } of drafts) if (await this.claim(key)) return this.read(key);
    return undefined;
  }

  private async read(key: string): Promise<WrittenDraft | undefined> {
    const draft = await this.storage.getItem<WrittenDraft>(key);
    if (!draft) return undefined;
    const typing = draftStorage.read(key, TYPING);
    // Older text is already part of the draft, and its field may hold another text by now.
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
    const isOurs = await claim(key, UNTIL_TAB_CLOSES);
    if (!isOurs) this.claimed.delete(key);
    return isOurs;
  }
}

const ALL = unsaved('plan ');
const OF = ' of ';

function keyPrefix(owner: string, plan?: SessionEntityBean): string {
  const id = Number(plan?.sessionEntityId);
  return `${ALL}${id > 0 ? id : 'new'}${OF}${owner} `;
}

const TYPING = 'typing';
