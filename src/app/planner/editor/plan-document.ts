import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { ToastService } from '../../core/toast.service';
import { diagramPicture } from '../../plan/diagram-picture';
import {
  applyChange,
  type Deletion,
  type FieldEdit,
  type NewBlock,
  rowOf,
} from '../../plan/layout/changes';
import { layoutPlan, type PlanPage } from '../../plan/layout/page-layout';
import { PlanInWork } from '../plan-in-work';
import type { PlannerParent } from '../planner-parent';
import {
  type SectionPracticeBean,
  SessionEntityBean,
  type SessionPracticeBean,
} from '../../plan/session-plan';
import { PlannerEditingService } from './editing/planner-editing.service';

/**
 * The plan in the editor. Its record takes every change at once and is what a save sends; the page
 * is laid out from it anew each time.
 */
@Injectable()
export class PlanDocument {
  private readonly settings = inject(SETTINGS);
  private readonly thumbnails = inject(ThumbnailService);
  private readonly toasts = inject(ToastService);
  private readonly editing = inject(PlannerEditingService);

  /** Whoever opened the editor; a look at the empty editor has nobody. */
  parent: PlannerParent | undefined;
  private readonly inWork = signal(new PlanInWork(new SessionEntityBean()));
  readonly work = this.inWork.asReadonly();
  private readonly laidOut = signal<PlanPage | undefined>(undefined);
  readonly page = this.laidOut.asReadonly();
  readonly title = signal('');
  readonly isEditing = computed(() => this.work().isEditing());
  /** Something in the plan, or being typed, is in no save yet. */
  readonly hasChanges = computed(() => this.work().isChanged() || this.editing.isTyping());
  private readonly changed = signal<SectionPracticeBean | undefined>(undefined, {
    equal: () => false, // each change counts
  });
  /** The row in which something was last written or added. */
  readonly changedRow = this.changed.asReadonly();

  constructor() {
    const texts = this.editing.committed.subscribe((edit) => this.updated(edit));
    inject(DestroyRef).onDestroy(() => {
      this.editing.updateEditing();
      this.editing.clearFocus();
      texts.unsubscribe();
    });
  }

  get plan(): SessionEntityBean {
    return this.work().plan;
  }

  /** Takes up the plan that the editor is opened on. */
  take(work: PlanInWork): void {
    this.inWork.set(work);
    this.layOut();
  }

  /** Shows another record: the server's reply to a save, or a copy. */
  show(plan: SessionEntityBean, isChanged: boolean): void {
    this.work().plan = plan;
    this.work().isChanged.set(isChanged);
    this.layOut();
  }

  layOut(): void {
    const { plan, settings, thumbnails } = this;
    const picture = (entry: SessionPracticeBean) =>
      diagramPicture(entry, settings, (drill) => thumbnails.buildImageUrl(drill));
    this.laidOut.set(layoutPlan(plan, picture));
    this.title.set(plan.title ?? '');
  }

  /** Lays the page out after things have found other places, and says that editing goes on. */
  resetDoc(): void {
    this.editing.updateEditing();
    this.layOut();
    if (!this.isEditing()) return;
    // At the top of a phone it would cover "Save".
    void this.toasts.presentToast('Edit Mode', undefined, 'bottom');
    this.changes();
  }

  /** Applies what the user has changed on the page. */
  updated(change: FieldEdit | Deletion | NewBlock): void {
    if (!('field' in change)) this.editing.updateEditing();
    if (!applyChange(this.plan, change)) void this.toasts.presentToast('Error updating');
    this.changed.set(rowOf(this.plan, change));
    this.changes();
    this.layOut();
  }

  /** Notes that the plan is no longer what the server holds. */
  changes(): void {
    this.work().isChanged.set(true);
  }

  /** Somebody has made something that the server lacks; the name of a new plan is enough. */
  isUnsent(): boolean {
    const { sessionEntityId, title } = this.plan;
    return this.hasChanges() || (!(sessionEntityId > 0) && !!title);
  }
}
