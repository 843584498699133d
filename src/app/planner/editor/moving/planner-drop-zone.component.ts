/*
 * Draws a rectangle for each zone in the drag service's `shown` signal and stretches the one that
 * is also `hovered`. The service updates both signals as the pointer moves and clears them when
 * the drag ends, so nothing is drawn between drags. The host ignores pointer events, so the
 * overlay does not cover the page for the mouse.
 */
import { Component, computed, inject } from '@angular/core';
import { PlannerDragDropService } from './planner-drag-drop.service';

/**
 * Shows where a dragged item can be dropped. It is drawn above the page, so that nothing shifts.
 */
@Component({
  selector: 'planner-drop-zone',
  template: `
    @for (zone of drags.shown(); track zone) {
      <div
        [class.hover]="zone === hovered()"
        [style.left.px]="zone.box.left"
        [style.top.px]="zone.box.top"
        [style.width.px]="zone.box.right - zone.box.left"
        [style.height.px]="zone.box.bottom - zone.box.top"
      ></div>
    }
  `,
  styles: `
    :host {
      position: absolute;
      z-index: 3;
      inset: 0;
      pointer-events: none;
    }

    div {
      position: absolute;
      box-sizing: border-box;
      border: 1px solid var(--brand);
      border-radius: var(--space-1);
      background: rgba(var(--ion-color-secondary-rgb), 50%);
      transition: transform var(--quick);
    }

    .hover {
      border-width: 2px;
      background: rgba(var(--ion-color-secondary-rgb), 90%);
      transform: scaleY(2.25);
    }
  `,
})
export class PlannerDropZoneComponent {
  protected readonly drags = inject(PlannerDragDropService);
  /**
   * Compared by identity in the template, so `hovered` has to hold one of the objects in `shown`.
   */
  protected readonly hovered = computed(() => this.drags.hovered());
}
