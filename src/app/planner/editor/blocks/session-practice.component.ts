import { Component, computed, inject, input, signal } from '@angular/core';
import type { IDrill } from '../../../core/records/drill';
import { diagramTitle, shownItem } from '../../../plan/diagram-picture';
import { positionKey } from '../../../plan/layout/neighbours';
import { type PlanPosition, rowAt } from '../../../plan/layout/positions';
import type { PdfSessionPractice } from '../../../plan/layout-model';
import { DrillThumbComponent } from '../../../ui/cards/drill-thumb.component';
import { SketchThumbComponent } from '../../../ui/cards/sketch-thumb.component';
import { IconComponent } from '../../../ui/icon/icon.component';
import { DisplayPracticeComponent } from '../../../viewer/player/display-practice.component';
import { DeleteItem } from '../actions/delete-item';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlannerDragDropService } from '../moving/planner-drag-drop.service';
import { PlannerMoveComponent } from '../moving/planner-move.component';
import { PlanDocument } from '../plan-document';

/**
 * Shows a diagram of a block: a drill, a user's own item or a video, in the size set by the layout.
 */
@Component({
  selector: 'lib-session-practice',
  imports: [
    DisplayPracticeComponent,
    DrillThumbComponent,
    IconComponent,
    PlannerMoveComponent,
    SketchThumbComponent,
  ],
  host: { 'data-item': 'sessionPractice', '[attr.data-position]': 'positionKey(position())' },
  templateUrl: './session-practice.component.html',
  styleUrls: ['../controls.scss', './session-practice.component.scss'],
})
export class SessionPracticeComponent {
  readonly diagram = input.required<PdfSessionPractice>();
  readonly position = input.required<PlanPosition>();
  /** Whether the user is working on the diagram's row. */
  readonly isActive = input(false);

  protected readonly positionKey = positionKey;
  protected readonly plan = inject(PlanDocument);
  private readonly drags = inject(PlannerDragDropService);
  private readonly deleting = inject(DeleteItem);
  private readonly editing = inject(PlannerEditingService);

  /** Whether the user has played it. Otherwise it already shows a still picture. */
  protected readonly isPlayed = signal(false);
  protected readonly isStill = computed(() => this.isPlayed() && this.drags.dragging());
  protected readonly drill = computed(
    () => this.diagram().sessp?.practiceVariant?.practice as IDrill | undefined,
  );
  protected readonly item = computed(() => shownItem(this.diagram().sessp ?? {}));
  protected readonly video = computed(() => {
    const entry = this.diagram().sessp;
    return entry?.externalFileType === 'youtube' ? (entry.externalFile ?? undefined) : undefined;
  });

  /** The diagram and its title, for the buttons' names. */
  protected readonly name = computed(() => {
    const title = diagramTitle(this.diagram().sessp ?? {});
    return title ? `diagram “${title}”` : 'diagram';
  });

  /** Does what a tap on the row does, because the player keeps its taps from the row. */
  protected showControls(): void {
    this.editing.focus.set(rowAt(this.plan.plan, this.position()));
  }

  protected deleteSp(): void {
    void this.deleting.delete(this.position, {
      header: 'Delete practice diagram?',
      message: 'Are you sure you want to delete this practice diagram?',
    });
  }
}
