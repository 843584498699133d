import { afterNextRender, ElementRef, inject, Injectable, Injector } from '@angular/core';
import { applyMove, type MovedKind, type ReorderRecord } from '../../layout/moves';
import { landedAt, neighbour, placeKey } from '../../layout/neighbours';
import { type Place, rowAt } from '../../layout/positions';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** A drop reported again within this time moves nothing; ms. */
const REPEATED = 1000;

/** Moves sections, rows, blocks and diagrams: by a drop, or by the arrow keys on a handle. */
@Injectable()
export class MoveItems {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;
  private lastReorder = -REPEATED;

  drop(move: ReorderRecord): void {
    const now = performance.now();
    if (now - this.lastReorder < REPEATED || !applyMove(this.document.plan, move)) return;
    this.lastReorder = now;
    this.document.resetDoc();
  }

  /** Moves an item to the next place before or after its own; the keys stay on its handle. */
  step(type: MovedKind, place: Place, step: 1 | -1): void {
    const { plan } = this.document;
    const target = neighbour(plan, type, place, step);
    if (
      !target ||
      !applyMove(plan, { original: { ...place, type }, target: { ...target, type } })
    ) {
      return;
    }
    this.document.resetDoc();
    const landed = landedAt(type, place, target);
    // Only the row that is being worked on has handles.
    this.editing.focus.set(rowAt(plan, landed));
    const key = placeKey(landed);
    const takeHandle = () =>
      this.element.querySelector<HTMLElement>(`planner-move[data-place="${key}"] button`)?.focus();
    afterNextRender(takeHandle, { injector: this.injector });
  }
}
