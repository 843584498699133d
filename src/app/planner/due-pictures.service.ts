import { inject, Service } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import { nextMoment } from '../core/draft-storage';
import { StorageService, unsaved } from '../core/storage.service';
import { sleep, unhurried } from '../core/timing';
import type { FolderPlan } from '../folders/session-folder';
import type { SessionEntityBean } from '../plan/session-plan';
import { PlanLoaderService } from './plan-loader.service';
import { SavedPlanService } from './saved-plan.service';

/** Time for what the user wants to do first after a start (ms). */
const START_DELAY_MS = 5000;

/**
 * Makes new pictures of saved plans. If the app is closed before the user is done with a plan, its
 * picture is made after the next start.
 */
@Service()
export class DuePicturesService {
  private readonly account = inject(UserAccountService);
  private readonly loader = inject(PlanLoaderService);
  private readonly saved = inject(SavedPlanService);
  private readonly storage = inject(StorageService);

  /** Starts with the owner, because several pupils or accounts may use the device. */
  private get keyPrefix(): string {
    return unsaved(`picture of ${ownerOf(this.account.currentUser())} `);
  }

  /** Notes that a plan needs a new picture. */
  note(planId: number): void {
    void this.storage.setItem(this.keyPrefix + planId, nextMoment());
  }

  /**
   * Makes a plan's picture if it is due, and shows it in the lists. Resolves to the plan's record
   * with the new picture.
   */
  async make(plan: SessionEntityBean): Promise<FolderPlan | undefined> {
    const { sessionEntityId } = plan;
    const key = this.keyPrefix + sessionEntityId;
    const since = await this.storage.getItem(key);
    if (!since) return undefined;
    const isStored = await this.saved.newThumbnail(plan);
    // If it failed, it is tried again after the next start. The plan may have been saved again
    // meanwhile.
    if (isStored && (await this.storage.getItem(key)) === since) await this.storage.removeItem(key);
    return this.saved.refreshLists(sessionEntityId);
  }

  /** Makes the pictures that are missing since the app was last closed. */
  async makeMissed(): Promise<void> {
    const { keyPrefix, storage } = this;
    const missed = (await storage.keysFrom(keyPrefix)).map(
      async (key) => [key, await storage.getItem(key)] as const,
    );
    const entries = await Promise.all(missed);
    if (entries.length) await sleep(START_DELAY_MS);
    for (const [key, since] of entries) {
      await unhurried();
      // A plan that was saved again gets its picture when the user is done with it.
      if ((await storage.getItem(key)) !== since) continue;
      const plan = await this.loader.find(Number(key.slice(keyPrefix.length)));
      if (plan === 'gone') await this.storage.removeItem(key);
      else if (plan) await this.make(plan);
    }
  }
}
