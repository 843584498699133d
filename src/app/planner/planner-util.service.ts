import { inject, Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { ownerOf } from '../account/user-record';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { Sport } from '../core/sports/sport-definition';
import type { FolderPlan } from '../folders/session-folder';
import { ClipboardService } from '../clipboard/clipboard.service';
import type { InsertTarget } from '../plan/insert-target';
import { DiagramSourcesService } from './insertion/diagram-sources.service';
import { NewPlanService } from './new-plan/new-plan.service';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlanLoaderService } from './plan-loader.service';
import { PlannerModalService } from './planner-modal.service';
import type { PlanEditor, PlannerParent } from './planner-parent';
import type { PracticeVariantBean } from '../plan/practice-variant';
import { SavedPlanService } from './saved-plan.service';
import type { SessionEntityBean } from '../plan/session-plan';
import { UnsavedPlansService } from './unsaved-plans.service';

/** What belongs to a plan for as long as it is open or minimised. */
interface Opening {
  isOwner: boolean;
  /** Tells whoever opened the plan what became of it; nothing for one that was not saved. */
  finish(plan?: FolderPlan): void;
}

/** Opens plans, and keeps the one that is being edited while its editor is closed. */
@Service()
export class PlannerUtilService implements PlannerParent {
  private readonly account = inject(UserAccountService);
  private readonly editor = inject(PlannerModalService);
  private readonly newPlans = inject(NewPlanService);
  private readonly loader = inject(PlanLoaderService);
  private readonly saved = inject(SavedPlanService);
  private readonly sources = inject(DiagramSourcesService);
  private readonly clipboard = inject(ClipboardService);
  private readonly phone = inject(PhoneViewerService);
  private readonly unsaved = inject(UnsavedPlansService);

  /** The pending insertion, if any: screens that show a drill or sketch then offer to insert it. */
  readonly insertTargetSubject = new BehaviorSubject<InsertTarget | undefined>(undefined);
  readonly minimisedSubject = new BehaviorSubject<SessionEntityBean | undefined>(undefined);
  editing = false;
  hasChanges = false;
  sessionEntityBean: SessionEntityBean | undefined;
  private opening: Opening = { isOwner: false, finish: () => undefined };
  private minimised: (Opening & { hasChanges: boolean; isLeft?: boolean }) | undefined;
  private owner = '';
  /** Until it is known what was left, nothing new may take its place. */
  private ready = Promise.resolve();

  constructor() {
    this.account.loggedInUser.subscribe((user) => {
      const owner = ownerOf(user);
      if (!owner || owner === this.owner) return;
      if (this.owner) this.leave();
      this.owner = owner;
      this.ready = this.bringBack();
    });
    this.account.signingOut.subscribe(() => this.leave());
    // The browser asks before it closes a window with changes that no save has sent.
    addEventListener('beforeunload', (event) => {
      if (this.minimised?.hasChanges && !this.minimised.isLeft) event.preventDefault();
    });
  }

  /** An editor that is still open closes for good: the next person must not find its plan. */
  private leave(): void {
    this.editing = false;
    this.owner = '';
    this.discardMinimised();
  }

  /** What was unsaved when the app was last gone waits at the edge of the page. */
  private async bringBack(): Promise<void> {
    const { owner } = this;
    const plan = await this.unsaved.last();
    if (!plan || owner !== this.owner || this.minimisedSubject.value) return;
    const isOwner = plan.ownerId === Number(this.account.currentUser().user?.userAccountId);
    this.minimised = { isOwner, finish: () => undefined, hasChanges: true, isLeft: true };
    this.minimisedSubject.next(plan);
  }

  /** Asks for title and template, and opens the editor on the new plan. */
  async newPlan(sport: Sport, isFenk: boolean): Promise<void> {
    await this.ready;
    const waiting = this.minimisedSubject.value;
    if (waiting && this.minimised?.isLeft) {
      const answer = await this.unsaved.askFor(waiting);
      if (answer === 'carryOn') return this.restore();
      if (answer === 'discard') this.discardMinimised();
    }
    const left = await this.unsaved.offer(undefined, this.minimisedSubject.value);
    if (left) return void (await this.open(left, true, true, true));
    const plan = await this.newPlans.begin(sport, isFenk);
    if (plan) await this.open(plan as SessionEntityBean, true, true);
  }

  /**
   * Opens a saved plan. Resolves when it is left for good: with its record as lists hold it when it
   * was saved; false when it could not be opened.
   */
  async load(
    planId: number | undefined,
    isOwner = false,
    isEditing = false,
  ): Promise<FolderPlan | undefined | false> {
    const plan = await this.loader.load(planId);
    if (!plan) return false;
    await this.ready;
    if (this.minimisedSubject.value?.sessionEntityId === plan.sessionEntityId) {
      return this.goOn(plan);
    }
    const left = await this.unsaved.offer(plan, this.minimisedSubject.value);
    return left ? this.open(left, isOwner, true, true) : this.open(plan, isOwner, isEditing);
  }

  /** The plan that is asked for is the one that waits minimised, with what it has unsaved. */
  private goOn(stored: SessionEntityBean): Promise<FolderPlan | undefined> {
    const { minimised } = this;
    const waiting = this.minimisedSubject.value;
    if (waiting) this.unsaved.catchUp(waiting, stored);
    return new Promise((finish) => {
      if (minimised) {
        const { finish: finishFirst } = minimised;
        minimised.finish = (plan) => {
          finishFirst(plan);
          finish(plan);
        };
      }
      void this.restore();
    });
  }

  /** Goes on with the clipboard as a plan. */
  async editFromClipboard(planId: number): Promise<void> {
    await this.load(planId, true, true);
  }

  private open(
    plan: SessionEntityBean,
    isOwner: boolean,
    isEditing: boolean,
    hasChanges = false,
  ): Promise<FolderPlan | undefined> {
    return new Promise((finish) => {
      this.opening = { isOwner, finish };
      this.editing = isEditing;
      this.hasChanges = hasChanges;
      void this.openPlanner(plan);
    });
  }

  private async openPlanner(plan: SessionEntityBean): Promise<void> {
    const { opening } = this;
    const isStaff = !!this.account.currentUser().user?.superAdmin;
    const { data } = await this.editor.open(plan, plan.template, isStaff, opening.isOwner, this);
    if (data) {
      this.editing = false;
      opening.finish(await this.saved.refreshLists(data.sessionEntityId));
      await this.saved.newThumbnail(data);
      await this.saved.refreshLists(data.sessionEntityId);
    } else if (this.editing && !this.minimisedSubject.value && this.sessionEntityBean) {
      this.setMinimised(this.sessionEntityBean);
    } else opening.finish();
  }

  setMinimised(plan: SessionEntityBean): void {
    this.minimised = { ...this.opening, hasChanges: this.hasChanges, isLeft: false };
    this.minimisedSubject.next(plan);
  }

  async restore(): Promise<void> {
    const { minimised } = this;
    const plan = this.minimisedSubject.value;
    if (!plan || !minimised) return;
    this.minimised = undefined;
    this.minimisedSubject.next(undefined);
    this.opening = minimised;
    // A plan that the server has never seen is all changes.
    this.hasChanges = minimised.hasChanges || !(plan.sessionEntityId > 0);
    this.editing = true;
    await this.openPlanner(plan);
  }

  discardMinimised(): void {
    this.minimised?.finish();
    this.minimised = undefined;
    this.insertTargetSubject.next(undefined);
    this.minimisedSubject.next(undefined);
  }

  async minSaved({ sessionEntityId }: SessionEntityBean): Promise<void> {
    const { minimised } = this;
    this.minimised = undefined;
    this.discardMinimised();
    void this.saved.refreshLists(sessionEntityId).then((plan) => minimised?.finish(plan));
  }

  checkClipboard(planId: number): void {
    this.clipboard.ifEditedInPlannerClear(planId);
  }

  async mobilePreview(session: SessionEntityBean): Promise<void> {
    await this.phone.open({ session });
  }

  /** Leaves the editor for as long as the user looks for a drill or an item. */
  async startInsert(target: InsertTarget, editor: PlanEditor): Promise<void> {
    const source = await this.sources.choose();
    if (!source) return;
    // What the server has not numbered yet would be saved a second time.
    if (editor.hasChanges && !(await editor.save(false, undefined, true))) return;
    await editor.minimise();
    this.insertTargetSubject.next(target);
    await this.sources.goTo(source);
  }

  /** Hands the picked item to the plan that waits for it. */
  doInsert(attachment: PracticeVariantBean | CustomPracticeBean): void {
    const target = this.insertTargetSubject.value;
    if (!target) return;
    this.insertTargetSubject.next({ ...target, attachment });
    void this.restore();
  }
}
