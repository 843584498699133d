import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { SETTINGS } from '../core/settings';
import { ToastService } from '../core/toast.service';
import { readSavedPlan } from '../plan/plan-wire';
import type { SessionEntityBean } from '../plan/session-plan';

/** Fetches whole plans. */
@Service()
export class PlanLoaderService {
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly samplePlan = inject(SETTINGS).samplePlan;

  /** A saved plan, for which the page waits; nothing when it can't be had, which the user is told. */
  async load(planId: number | undefined): Promise<SessionEntityBean | undefined> {
    const id = Number(planId || this.samplePlan);
    const plan = id > 0 ? await this.overlay.during(() => this.read(id)) : undefined;
    if (!plan) void this.toasts.presentToast('Error loading data');
    return plan;
  }

  /** The same without a word. */
  async read(id: number): Promise<SessionEntityBean | undefined> {
    const found = await this.find(id);
    return found === 'gone' ? undefined : found;
  }

  /** "gone" when the server has no such plan for this user; nothing when its answer tells neither. */
  async find(id: number): Promise<SessionEntityBean | 'gone' | undefined> {
    const request = this.api.getKvText('drills/Planner/Open.do', { seId: id });
    try {
      const reply = await firstValueFrom(request);
      return readSavedPlan(reply) ?? (reply.includes('planner error') ? 'gone' : undefined);
    } catch (error) {
      const { status } = (error ?? {}) as { status?: number };
      return status === 403 || status === 404 ? 'gone' : undefined;
    }
  }
}
