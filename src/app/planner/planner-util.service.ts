import { inject, Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { firstSignedInUser } from '../account/user-record';
import { ClipboardService } from '../clipboard/clipboard.service';
import { holdKeptWork } from '../core/device/page-load';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import { StorageService } from '../core/storage.service';
import { sleep } from '../core/timing';
import { FolderUtilsService } from '../folders/folder-utils.service';
import { FoldersService } from '../folders/folders.service';
import type { FolderMedia } from '../folders/session-folder';
import type { InsertTarget } from '../plan/insert-target';
import { treeOf } from '../plan/plan-tree';
import type { PracticeVariantBean } from '../plan/practice-variant';
import type { SessionEntityBean, SessionPracticeBean } from '../plan/session-plan';
import { announce } from '../ui/announce';
import { htmlToText } from '../ui/texts';
import { DuePicturesService } from './due-pictures.service';
import { PlannerEditingService } from './editor/editing/planner-editing.service';
import { DiagramSourcesService } from './insertion/diagram-sources.service';
import { NewPlanService } from './new-plan/new-plan.service';
import { OpenPlan } from './open-plan';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlanLoaderService } from './plan-loader.service';
import { PlanSaveService } from './plan-save.service';
import { PlannerModalService } from './planner-modal.service';
import type { PlanEditor, PlannerParent } from './planner-parent';
import { SavedPlanService } from './saved-plan.service';
import { UnsavedPlansService } from './unsaved-plans.service';

/** How long the user waits for the latest version of a plan that is already open (ms). */
const TIMEOUT_MS = 3000;
/** Delay before the loading overlay appears (ms). */
const OVERLAY_DELAY_MS = 400;

/** Opens plans, and keeps the minimised one. */
@Service()
export class PlannerUtilService implements PlannerParent {
  private readonly account = inject(UserAccountService);
  private readonly editor = inject(PlannerModalService);
  private readonly editing = inject(PlannerEditingService);
  private readonly newPlans = inject(NewPlanService);
  private readonly loader = inject(PlanLoaderService);
  private readonly overlay = inject(LoadingOverlayService);
  private readonly saved = inject(SavedPlanService);
  private readonly sources = inject(DiagramSourcesService);
  private readonly clipboard = inject(ClipboardService);
  private readonly phone = inject(PhoneViewerService);
  private readonly pictures = inject(DuePicturesService);
  private readonly saves = inject(PlanSaveService);
  private readonly unsaved = inject(UnsavedPlansService);

  /**
   * The block in a plan that waits for a drill or a user's own item, if any. Screens that show one
   * then offer to insert it.
   */
  readonly insertTargetSubject = new BehaviorSubject<InsertTarget | undefined>(undefined);
  /** The minimised plan. Only `setMinimised` changes it. */
  readonly minimisedSubject = new BehaviorSubject<SessionEntityBean | undefined>(undefined);
  private minimised: OpenPlan | undefined;
  /** The plans in an editor that is open, or about to appear. */
  private readonly inEditor = new Set<OpenPlan>();
  /** Saved plans whose picture is out of date, by id. */
  private readonly withOldPicture = new Map<number, SessionEntityBean>();
  /**
   * Resolves when the unsaved plan of the last visit has been looked for, so that nothing opens
   * before it.
   */
  private ready = Promise.resolve();
  /** Whether a plan was opened since the app started. */
  private hasOpened = false;

  constructor() {
    this.account.loggedInUser.pipe(firstSignedInUser()).subscribe(() => {
      this.ready = this.restoreUnsavedPlan();
      void this.ready.then(() => this.pictures.makeMissed());
    });
    // On a busy device, the store may answer only after the unsaved plan was looked for.
    inject(StorageService).isBack.subscribe(() => {
      if (!this.hasOpened) this.ready = this.restoreUnsavedPlan();
    });
    inject(FolderUtilsService).deletedPlans.subscribe(({ sessionEntityId }) => {
      const { minimised } = this;
      if (minimised?.plan.sessionEntityId !== sessionEntityId) return;
      void this.unsaved.discard(minimised.plan);
      this.discardMinimised();
    });
    inject(FoldersService).changedMedia.subscribe((item) => this.updateDrawing(item));
    // The browser asks before it closes a window with unsaved changes.
    addEventListener('beforeunload', (event) => {
      if (this.minimised?.isChanged() && !this.minimised.isFromBefore) holdKeptWork(event);
    });
  }

  /** Shows a drawing in the minimised plan as the user has just changed it. */
  private updateDrawing(item: FolderMedia): void {
    const { minimised } = this;
    for (const { record } of minimised ? treeOf(minimised.plan).values() : []) {
      const { customPractice: known } = record as Partial<SessionPracticeBean>;
      if (known?.customPracticeId === item.customPracticeId) Object.assign(known, item);
    }
  }

  private setMinimised(openPlan: OpenPlan | undefined): void {
    this.minimised = openPlan;
    this.minimisedSubject.next(openPlan?.plan);
  }

  /** Shows the unsaved plan of the last visit as minimised. */
  private async restoreUnsavedPlan(): Promise<void> {
    const plan = await this.unsaved.last();
    if (!plan || this.minimised) return;
    const openPlan = new OpenPlan(plan);
    openPlan.isFromBefore = true;
    openPlan.isChanged.set(true);
    this.setMinimised(openPlan);
  }

  /** Asks for title and template, and opens the editor on the new plan. */
  async newPlan(sport: Sport, isFenk: boolean): Promise<void> {
    await this.ready;
    if (this.minimised?.isFromBefore) {
      const answer = await this.unsaved.askFor(this.minimised.plan);
      if (answer === 'carryOn') return this.restore();
      if (answer === 'discard') this.discardMinimised();
    }
    const draft = await this.unsaved.offer(undefined, this.minimised?.plan);
    if (draft) return this.open(draft, true, true);
    const plan = await this.newPlans.begin(sport, isFenk);
    if (plan) await this.open(plan as SessionEntityBean, true);
  }

  /** Opens a saved plan. Resolves when the user is done with it. */
  async load(planId: number | undefined, isEditing = false): Promise<void> {
    const plan = await this.loader.load(planId);
    // On a slow line, the user may press again before the editor has appeared.
    const isSame = (openPlan: OpenPlan) => openPlan.plan.sessionEntityId === plan?.sessionEntityId;
    if (!plan || [...this.inEditor].some(isSame)) return;
    this.saves.begin(plan);
    await this.ready;
    if (this.minimised?.plan.sessionEntityId === plan.sessionEntityId) {
      if (!this.mayReplace(this.minimised)) return this.continueMinimised(this.minimised, plan);
      this.discardMinimised();
    }
    const draft = await this.unsaved.offer(plan, this.minimised?.plan);
    await (draft ? this.open(draft, true, true) : this.open(plan, isEditing));
  }

  /**
   * Opens the minimised plan with its unsaved changes, because the user asked for this same plan.
   */
  private continueMinimised(openPlan: OpenPlan, stored: SessionEntityBean): Promise<void> {
    this.saves.resume({ plan: openPlan.plan, ...this.saves.stateOf(openPlan.plan) }, stored);
    return new Promise((finish) => {
      const finishFirst = openPlan.finish;
      openPlan.finish = () => {
        finishFirst();
        finish();
      };
      void this.restore();
    });
  }

  /**
   * Whether a newer version may replace the plan's record. If the user has changed something, the
   * next save merges both instead.
   */
  private mayReplace({ plan, isChanged, hasEmptyRows }: OpenPlan): boolean {
    const isTouched = isChanged() || hasEmptyRows || !!this.editing.editing();
    return plan.sessionEntityId > 0 && !isTouched && !this.insertTargetSubject.value;
  }

  async loadLatest(openPlan: OpenPlan, isCovered = false): Promise<SessionEntityBean | undefined> {
    const { plan, isLatest } = openPlan;
    openPlan.isLatest = false;
    if (isLatest || !this.mayReplace(openPlan)) return undefined;
    const load = openPlan.loadAgain ?? (() => this.loader.find(plan.sessionEntityId));
    const loading = Promise.race([load(), sleep(TIMEOUT_MS)]);
    await Promise.race([loading, sleep(OVERLAY_DELAY_MS)]);
    const latest = await (isCovered ? this.overlay.during(() => loading) : loading);
    // The user may have changed or saved the plan meanwhile.
    if (!latest || latest === 'gone' || openPlan.plan !== plan || !this.mayReplace(openPlan))
      return undefined;
    if (JSON.stringify(latest) === JSON.stringify(this.saves.stateOf(plan).opened))
      return undefined;
    this.saves.begin(latest);
    return latest;
  }

  /** Opens the clipboard as a plan in the editor. */
  async editFromClipboard(planId: number): Promise<void> {
    await this.load(planId, true);
  }

  /** Opens the editor on a complete plan. Resolves like `load`. */
  open(
    plan: SessionEntityBean,
    isEditing = false,
    isChanged = false,
    loadAgain?: OpenPlan['loadAgain'],
  ): Promise<void> {
    return new Promise((finish) => {
      const openPlan = new OpenPlan(plan, finish);
      Object.assign(openPlan, { isLatest: isEditing, loadAgain });
      openPlan.isEditing.set(isEditing);
      openPlan.isChanged.set(isChanged);
      void this.openPlanner(openPlan);
    });
  }

  private async openPlanner(openPlan: OpenPlan): Promise<void> {
    this.hasOpened = true;
    const isStaff = !!this.account.currentUser().user?.superAdmin;
    this.inEditor.add(openPlan);
    const end = await this.editor
      .open(openPlan, isStaff, this)
      .finally(() => this.inEditor.delete(openPlan));
    const refresh = ({ sessionEntityId }: SessionEntityBean) =>
      this.saved.refreshLists(sessionEntityId);
    if (end === 'minimised' && !this.minimised) {
      // Their pictures are made once the user is done with the minimised plan.
      for (const plan of this.withOldPicture.values()) void refresh(plan);
      announce(`“${htmlToText(openPlan.plan.title) || 'Untitled'}” waits at “Back to your plan”`);
      return this.setMinimised(openPlan);
    }
    // An insertion for this plan must not end up in the next one.
    if (!this.minimised) this.insertTargetSubject.next(undefined);
    const plans = [...this.withOldPicture.values()];
    this.withOldPicture.clear();
    const records = await Promise.all(plans.map(refresh));
    openPlan.finish();
    for (const plan of plans.filter((_, index) => records[index])) await this.pictures.make(plan);
  }

  /** Whether this is the minimised plan, and it has unsaved changes or waits for a drill. */
  async isUnfinished(planId: number): Promise<boolean> {
    await this.ready;
    const { minimised } = this;
    return minimised?.plan.sessionEntityId === planId && !this.mayReplace(minimised);
  }

  async restore(): Promise<void> {
    const { minimised } = this;
    if (!minimised) return;
    this.setMinimised(undefined);
    // The user has returned without an item, so the search for one is over.
    if (!this.insertTargetSubject.value?.attachment) this.insertTargetSubject.next(undefined);
    minimised.isFromBefore = false;
    minimised.isSaved = false;
    minimised.isEditing.set(true);
    // A plan that was never saved consists of unsaved changes.
    if (!(minimised.plan.sessionEntityId > 0)) minimised.isChanged.set(true);
    await this.openPlanner(minimised);
  }

  hasMinimisedChanges(): boolean {
    const { minimised } = this;
    return !!minimised && (minimised.isChanged() || !(minimised.plan.sessionEntityId > 0));
  }

  discardMinimised(): void {
    this.minimised?.finish();
    this.insertTargetSubject.next(undefined);
    this.setMinimised(undefined);
  }

  noteSaved(plan: SessionEntityBean): void {
    this.withOldPicture.set(plan.sessionEntityId, plan);
    this.pictures.note(plan.sessionEntityId);
    this.clipboard.ifEditedInPlannerClear(plan.sessionEntityId);
  }

  async mobilePreview(session: SessionEntityBean): Promise<void> {
    await this.phone.open({ session });
  }

  /** Minimises the editor while the user looks for something to insert. */
  async startInsert(target: InsertTarget, editor: PlanEditor): Promise<void> {
    const source = await this.sources.choose();
    if (!source) return;
    // If this fails, the next item must not go where the user wanted an earlier one.
    this.insertTargetSubject.next(undefined);
    // Records without an id from the server could be saved twice.
    if (editor.hasChanges && !(await editor.save())) return;
    await editor.minimise();
    this.insertTargetSubject.next(target);
    await this.sources.goTo(source);
    announce('Choose what goes into your plan: the button to use it adds it');
  }

  /** Opens the minimised plan again to insert the picked item. */
  doInsert(attachment: PracticeVariantBean | CustomPracticeBean): void {
    const target = this.insertTargetSubject.value;
    if (!target) return;
    this.insertTargetSubject.next({ ...target, attachment });
    void this.restore();
  }
}
