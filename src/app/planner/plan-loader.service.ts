import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { SETTINGS } from '../core/settings';
import { ToastService } from '../core/toast.service';
import { readSavedPlan } from '../plan/plan-wire';
import type { SessionEntityBean } from '../plan/session-plan';

const GONE = 'This plan was deleted, or is not shared with this account.';

/** Fetches whole plans. */
@Service()
export class PlanLoaderService {
  private readonly alerts = inject(AlertService);
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly samplePlan = inject(SETTINGS).samplePlan;

  /**
   * Loads a saved plan behind the loading overlay. If that fails, it shows a message and returns
   * undefined. Also returns undefined if the user doesn't want to wait any longer.
   */
  async load(planId: number | undefined): Promise<SessionEntityBean | undefined> {
    const id = Number(planId || this.samplePlan);
    const plan = id > 0 ? await this.overlay.duringUnlessLeft(() => this.find(id)) : undefined;
    if (plan === 'left') return undefined;
    if (plan === 'gone') {
      void this.alerts.say(GONE, 'Plan not found');
      return undefined;
    }
    if (!plan) void this.toasts.presentToast('Error loading data');
    return plan;
  }

  /**
   * Returns "gone" if the server has no such plan for this user, and undefined if its answer
   * doesn't say.
   */
  async find(id: number): Promise<SessionEntityBean | 'gone' | undefined> {
    const request = this.api.getKvText('drills/Planner/Open.do', { seId: id });
    try {
      const reply = await firstValueFrom(request);
      return readSavedPlan(reply) ?? (reply.includes('planner error') ? 'gone' : undefined);
    } catch (status) {
      return status === 403 || status === 404 ? 'gone' : undefined;
    }
  }
}
