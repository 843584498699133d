import { inject, Injectable } from '@angular/core';
import { applyMove, type MovedKind, type ReorderRecord } from '../../../plan/layout/moves';
import { positionAfterMove, neighbour } from '../../../plan/layout/neighbours';
import type { PlanPosition } from '../../../plan/layout/positions';
import type { Mover } from '../../../ui/moving/move-menu.component';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { spokenPosition } from '../moving/spoken-position';
import { PlanDocument } from '../plan-document';
import { NextItem } from './next-item';

/** A second drop within this time is ignored (ms). */
const REPEATED_DROP_MS = 1000;

/**
 * Moves sections, rows, blocks and diagrams, by drag and drop or with the buttons and keys of a
 * handle.
 */
@Injectable()
export class MoveItems {
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly next = inject(NextItem);
  private lastReorder = -REPEATED_DROP_MS;

  drop(move: ReorderRecord): void {
    const now = performance.now();
    if (now - this.lastReorder < REPEATED_DROP_MS || !applyMove(this.planDocument.plan, move))
      return;
    this.lastReorder = now;
    this.planDocument.resetDoc();
  }

  /**
   * Returns what a handle's buttons and keys need to move its item step by step. The focus stays on
   * the handle.
   */
  moverOf(type: MovedKind, from: PlanPosition): Mover {
    const { plan } = this.planDocument;
    let position = from;
    return {
      step: (step) => {
        // An open text belongs to a position, where another item may be after the move.
        this.editing.updateEditing();
        const target = neighbour(plan, type, position, step);
        const move = target && { original: { ...position, type }, target: { ...target, type } };
        if (!move || !applyMove(plan, move)) return undefined;
        this.planDocument.resetDoc();
        position = positionAfterMove(type, position, target);
        this.next.goTo(position);
        return spokenPosition(plan, type, position);
      },
      end: () => this.next.goTo(position),
    };
  }
}
