import { inject, Injectable } from '@angular/core';
import { applyMove, type MovedKind, type ReorderRecord } from '../../../plan/layout/moves';
import { landedAt, neighbour } from '../../../plan/layout/neighbours';
import type { Place } from '../../../plan/layout/positions';
import { announce } from '../../../ui/announce';
import { spokenPlace } from '../moving/spoken-place';
import { PlanDocument } from '../plan-document';
import { AddRow } from './add-row';
import { NextItem } from './next-item';

/** A drop reported again within this time moves nothing; ms. */
const REPEATED = 1000;

/** Moves sections, rows, blocks and diagrams: by a drop, or by the arrow keys on a handle. */
@Injectable()
export class MoveItems {
  private readonly document = inject(PlanDocument);
  private readonly next = inject(NextItem);
  private readonly rows = inject(AddRow);
  private lastReorder = -REPEATED;

  drop(move: ReorderRecord): void {
    const now = performance.now();
    if (now - this.lastReorder < REPEATED || !applyMove(this.document.plan, move)) return;
    this.lastReorder = now;
    this.document.resetDoc();
    void this.rows.fillFirstSection();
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
    void this.rows.fillFirstSection();
    const landed = landedAt(type, place, target);
    this.next.goTo(landed);
    announce(spokenPlace(plan, type, landed));
  }
}
