import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../core/api.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderPlan } from '../folders/session-folder';
import type { SessionEntityBean } from '../plan/session-plan';
import { PlanRecordService } from '../plans/plan-record.service';
import { PlanPrintingService } from '../printing/plan-printing.service';
import { RecentPlansService } from './recent-plans.service';

/** Updates the rest of the app after a plan was saved. */
@Service()
export class SavedPlanService {
  private readonly api = inject(ApiService);
  private readonly folders = inject(FoldersService);
  private readonly printing = inject(PlanPrintingService);
  private readonly records = inject(PlanRecordService);
  private readonly recents = inject(RecentPlansService);

  /** Updates the plan in the folders and recent plans. Returns its record for lists. */
  async refreshLists(planId: number): Promise<FolderPlan | undefined> {
    const plan = await this.records.read(planId);
    this.recents.loadPlans();
    if (!plan) return undefined;
    this.folders.updateSession(plan);
    return plan;
  }

  /**
   * Makes a new picture of the plan's first page, and removes the old one from the CDN's cache. The
   * user goes on working meanwhile. Resolves to whether the server has stored the picture.
   */
  async newThumbnail(plan: SessionEntityBean): Promise<boolean> {
    const isStored = await this.printing.makePicture(plan);
    if (plan.directory) await this.dropCopies(`/thumbnail${plan.directory}/*`);
    return isStored;
  }

  /** Removes pictures from the CDN's cache. */
  async dropCopies(paths: string): Promise<void> {
    const query = { invalidationList: `${paths},` };
    const request = this.api.getKvText('adminapp/CloudFront/InvalidateCloudFrontObject.do', query);
    await firstValueFrom(request).catch(() => undefined);
  }
}
