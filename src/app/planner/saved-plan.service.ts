import { inject, Service } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderPlan } from '../folders/session-folder';
import { PlanRecordService } from '../plans/plan-record.service';
import { PlanPrintingService } from '../printing/plan-printing.service';
import { RecentPlansService } from './recent-plans.service';
import type { SessionEntityBean } from '../plan/session-plan';

/** Brings the rest of the app up to date with a plan that was saved. */
@Service()
export class SavedPlanService {
  private readonly api = inject(ApiService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly folders = inject(FoldersService);
  private readonly printing = inject(PlanPrintingService);
  private readonly records = inject(PlanRecordService);
  private readonly recents = inject(RecentPlansService);

  private readonly saved = new Subject<FolderPlan>();
  /** Each plan as it is after a save, and again when its picture is made. */
  readonly savedPlan = this.saved.asObservable();

  /** Shows the plan as it is now in the folders and recent plans; its record as lists hold it. */
  async refreshLists(planId: number): Promise<FolderPlan | undefined> {
    const plan = await this.records.read(planId);
    this.recents.loadPlans();
    if (!plan) return undefined;
    this.folders.updateSession(plan);
    this.saved.next(plan);
    return plan;
  }

  /** Makes the picture of the plan's first page, and has the copies of the old one dropped. */
  async newThumbnail(plan: SessionEntityBean): Promise<void> {
    await this.printing.makePicture(plan);
    if (plan.directory) await this.dropCopies(`/thumbnail${plan.directory}/*`);
  }

  /** Has the delivery network fetch pictures anew. */
  async dropCopies(paths: string): Promise<void> {
    const query = { invalidationList: `${paths},` };
    const request = this.api.getKvText('adminapp/CloudFront/InvalidateCloudFrontObject.do', query);
    await this.overlay.during(() => firstValueFrom(request).catch(() => undefined), {
      cssClass: 'glimpse',
      keyboardClose: false,
    });
  }
}
