import { inject, Service } from '@angular/core';
import { claim } from '../core/device/tabs';
import { StorageService, unsaved } from '../core/storage.service';
import { newUuid } from '../core/uuid';
import type { SessionEntityBean } from '../plan/session-plan';

/** A plan as it stood when its editor was last seen. */
export interface PlanDraft {
  plan: SessionEntityBean;
  /** What the server had before; nothing for a new plan. */
  opened?: SessionEntityBean;
  /** What was sent without an answer. */
  sent?: SessionEntityBean;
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
    void this.storage.setItem(key, draft);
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
      const draft = await this.storage.getItem<PlanDraft>(key);
      const answer = draft && (await decide(draft));
      if (answer === 'later') return undefined;
      if (answer === 'discard') await this.storage.removeItem(key);
      if (answer !== 'carryOn') continue;
      this.keys.set(draft!.plan, key);
      return draft;
    }
    return undefined;
  }

  private async claim(key: string): Promise<boolean> {
    if (this.claimed.has(key)) return true;
    this.claimed.add(key);
    const isOurs = await claim(key, WITH_THE_TAB);
    if (!isOurs) this.claimed.delete(key);
    return isOurs;
  }
}

function startOf(owner: string, plan?: SessionEntityBean): string {
  const id = Number(plan?.sessionEntityId);
  return unsaved(`plan ${id > 0 ? id : 'new'} of ${owner} `);
}
