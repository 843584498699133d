import { computed, DestroyRef, inject, Injectable, signal } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import { ThumbnailService } from '../../core/thumbnail.service';
import { ToastService } from '../../core/toast.service';
import { diagramPicture } from '../../plan/diagram-picture';
import { keepBlockKeys } from '../../plan/layout/block-key';
import {
  applyChange,
  type Deletion,
  type FieldEdit,
  type NewBlock,
  rowOf,
} from '../../plan/layout/changes';
import { layoutPlan, type PlanPage } from '../../plan/layout/page-layout';
import type { PlanPosition } from '../../plan/layout/positions';
import {
  type SectionPracticeBean,
  SessionEntityBean,
  type SessionPracticeBean,
} from '../../plan/session-plan';
import { OpenPlan } from '../open-plan';
import type { PlannerParent } from '../planner-parent';
import { PlannerEditingService } from './editing/planner-editing.service';
import { countRows } from './first-rows';

const ROWS_AT_ONCE = 6;

/**
 * The plan in the editor. Its record has all changes and is what a save sends; the page is laid out
 * again after each change.
 */
@Injectable()
export class PlanDocument {
  private readonly settings = inject(SETTINGS);
  private readonly thumbnails = inject(ThumbnailService);
  private readonly toasts = inject(ToastService);
  private readonly editing = inject(PlannerEditingService);

  /** The service that opened the editor; missing if the editor was opened without a plan. */
  parent: PlannerParent | undefined;
  private readonly current = signal(new OpenPlan(new SessionEntityBean()));
  readonly openPlan = this.current.asReadonly();
  private readonly laidOut = signal<PlanPage | undefined>(undefined);
  readonly page = this.laidOut.asReadonly();
  /** A long plan is drawn a few rows at a time, so that its beginning shows at once. */
  private readonly limit = signal(ROWS_AT_ONCE);
  readonly drawnRows = this.limit.asReadonly();
  readonly title = signal('');
  readonly isEditing = computed(() => this.openPlan().isEditing());
  /** Whether there are unsaved changes, including the text being typed. */
  readonly hasChanges = computed(() => this.openPlan().isChanged() || this.editing.isTyping());
  private readonly changed = signal<SectionPracticeBean | undefined>(undefined, {
    equal: () => false, // each change counts
  });
  /** The row that was last edited or added. */
  readonly changedRow = this.changed.asReadonly();

  constructor() {
    const texts = this.editing.committed.subscribe((edit) => this.apply(edit));
    inject(DestroyRef).onDestroy(() => {
      this.editing.updateEditing();
      this.editing.clearFocus();
      texts.unsubscribe();
    });
  }

  get plan(): SessionEntityBean {
    return this.openPlan().plan;
  }

  /** Opens a plan in the editor. */
  open(openPlan: OpenPlan): void {
    this.current.set(openPlan);
    this.layOut();
  }

  /** Replaces the plan's record by the server's reply to a save, or by a copy. */
  show(plan: SessionEntityBean, isChanged: boolean): void {
    // The user may still be looking for a diagram for one of them.
    keepBlockKeys(this.plan, plan);
    this.openPlan().plan = plan;
    this.openPlan().isChanged.set(isChanged);
    this.openPlan().hasEmptyRows = false;
    this.layOut();
  }

  layOut(): void {
    const { plan, settings, thumbnails } = this;
    const picture = (entry: SessionPracticeBean) =>
      diagramPicture(entry, settings, (drill) => thumbnails.buildImageUrl(drill));
    this.laidOut.set(layoutPlan(plan, picture));
    this.title.set(plan.title ?? '');
  }

  drawMore(): void {
    this.limit.update((rows) => rows + ROWS_AT_ONCE);
  }

  /** Draws the page at least up to a row with the next update. */
  drawUpTo({ sectionIndex, practiceRowIndex = 0 }: PlanPosition): void {
    const above = countRows(this.page()?.sections.slice(0, sectionIndex) ?? []);
    this.limit.update((rows) => Math.max(rows, above + practiceRowIndex + 1));
  }

  /**
   * Updates the page after items were added or moved, and marks the plan as changed in edit mode.
   */
  resetDoc(): void {
    this.editing.updateEditing();
    this.layOut();
    if (!this.isEditing()) return;
    // At the top of a phone's screen, it would cover "Save".
    void this.toasts.presentToast('Edit Mode', undefined, 'bottom');
    this.markChanged();
  }

  /** Applies a change that the user made on the page. */
  apply(change: FieldEdit | Deletion | NewBlock): void {
    if (!('field' in change)) this.editing.updateEditing();
    if (!applyChange(this.plan, change)) void this.toasts.presentToast('Error updating');
    this.changed.set(rowOf(this.plan, change));
    this.markChanged();
    this.layOut();
  }

  /** Marks the plan as changed. */
  markChanged(): void {
    this.openPlan().isChanged.set(true);
  }

  /** Whether there is anything to save. For a new plan, a title is enough. */
  isUnsent(): boolean {
    const { sessionEntityId, title } = this.plan;
    return this.hasChanges() || (!(sessionEntityId > 0) && !!title);
  }
}
