import { inject, Service } from '@angular/core';
import { BehaviorSubject, firstValueFrom } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { ClipboardService } from './clipboard.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { InsertTarget } from './insert-target';
import { readSavedPlan } from './plan-wire';
import { PlannerModalService } from './planner-modal.service';
import type { PlanEditor, PlannerParent } from './planner-parent';
import type { PracticeVariantBean } from './practice-variant';
import { RecentPlansService } from './recent-plans.service';
import type { SessionEntityBean } from './session-plan';

/** Opens plans, and keeps the one that is being edited while its editor is closed. */
@Service()
export class PlannerUtilService implements PlannerParent {
  private readonly api = inject(ApiService);
  private readonly account = inject(UserAccountService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly toasts = inject(ToastService);
  private readonly modals = inject(PlannerModalService);
  private readonly recents = inject(RecentPlansService);
  private readonly clipboard = inject(ClipboardService);

  /** The pending insertion, if any: screens that show a drill or sketch then offer to insert it. */
  readonly insertTargetSubject = new BehaviorSubject<InsertTarget | undefined>(undefined);
  readonly minimisedSubject = new BehaviorSubject<SessionEntityBean | undefined>(undefined);
  editing = false;
  hasChanges = false;
  sessionEntityBean: SessionEntityBean | undefined;
  private isOwner = false;

  constructor() {
    this.account.signingOut.subscribe(() => this.discardMinimised());
  }

  /** Opens a saved plan; false when it can't be. */
  async load(planId: number, isOwner = false, isEditing = false): Promise<boolean> {
    const request = this.api.getKvText('drills/Planner/Open.do', `dec=none&seId=${planId}`, -1);
    const reply = await this.overlay.during(() => firstValueFrom(request).catch(() => undefined));
    const plan = readSavedPlan(reply);
    if (!plan) {
      void this.toasts.presentToast('Error loading data');
      return false;
    }
    this.isOwner = isOwner;
    this.editing = isEditing;
    this.hasChanges = false;
    await this.openPlanner(plan);
    return true;
  }

  private async openPlanner(plan: SessionEntityBean): Promise<void> {
    const isStaff = !!this.account.currentUser().user?.superAdmin;
    const { data } = await this.modals.open(plan, plan.template, isStaff, this.isOwner, this);
    if (data) this.recents.loadPlans();
    else if (this.editing && !this.minimisedSubject.value) {
      this.minimisedSubject.next(this.sessionEntityBean);
    }
  }

  async restore(): Promise<void> {
    const plan = this.minimisedSubject.value;
    if (!plan) return;
    this.minimisedSubject.next(undefined);
    this.editing = true;
    await this.openPlanner(plan);
  }

  discardMinimised(): void {
    this.insertTargetSubject.next(undefined);
    this.minimisedSubject.next(undefined);
  }

  async minSaved(): Promise<void> {
    this.discardMinimised();
    this.recents.loadPlans();
  }

  checkClipboard(planId: number): void {
    this.clipboard.ifEditedInPlannerClear(planId);
  }

  /** Leaves the editor for as long as the user looks for a drill or an item. */
  async startInsert(target: InsertTarget, editor: PlanEditor): Promise<void> {
    if (editor.hasChanges && !(await editor.save(false, undefined, true))) return;
    await editor.minimise();
    this.insertTargetSubject.next(target);
  }

  /** Hands the picked item to the plan that waits for it. */
  doInsert(attachment: PracticeVariantBean | CustomPracticeBean): void {
    const target = this.insertTargetSubject.value;
    if (!target) return;
    this.insertTargetSubject.next({ ...target, attachment });
    void this.restore();
  }
}
