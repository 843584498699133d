import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';
import type { MovedKind } from '../../../plan/layout/moves';
import type { PlanPosition } from '../../../plan/layout/positions';
import { PlannerDragDropService } from './planner-drag-drop.service';

/**
 * Marks a list on the page that items can be dropped into. Each item is an element with
 * `data-item`.
 */
@Directive({ selector: '[plannerDropList]' })
export class DropListDirective {
  readonly plannerDropList = input.required<MovedKind>();
  /** The position of the list's first item. */
  readonly plannerDropFirst = input.required<PlanPosition>();
  readonly element: HTMLElement = inject(ElementRef).nativeElement;

  constructor() {
    const { lists } = inject(PlannerDragDropService);
    lists.add(this);
    inject(DestroyRef).onDestroy(() => lists.delete(this));
  }
}
