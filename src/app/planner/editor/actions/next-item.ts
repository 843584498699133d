import { afterNextRender, ElementRef, inject, Injectable, Injector } from '@angular/core';
import { FREE_FOCUS, openDialogs } from '../../../core/toolkit/layers';
import { placeKey } from '../../../plan/layout/neighbours';
import { type Place, rowAt } from '../../../plan/layout/positions';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** Moves the focus after an item was added, moved or deleted. */
@Injectable()
export class NextItem {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /**
   * Focuses the item's handle, or its first text if there is no handle. "as it lies" focuses the
   * text without scrolling.
   */
  goTo(place: Place | undefined, part: 'handle' | 'text' | 'as it lies' = 'handle'): void {
    if (!place) return;
    const preventScroll = part === 'as it lies';
    // Only the active row has handles.
    if (!preventScroll) this.editing.focus.set(rowAt(this.document.plan, place));
    const key = `[data-place="${placeKey(place)}"]`;
    const find = (what: string) => this.element.querySelector<HTMLElement>(what);
    const take = () => {
      const handle = part === 'handle' && find(`planner-move${key} button:enabled`);
      // Scroll to the whole item, because focusing would show only the handle.
      if (!preventScroll) find(`[data-item]${key}`)?.scrollIntoView({ block: 'nearest' });
      const next = handle || find(`[data-item]${key} .pencil`);
      // Leave the focus in a dialog above the page, such as the one with the move buttons. Dialogs
      // that are closing don't count.
      const [top] = openDialogs().filter((one) => !one.matches(`.${FREE_FOCUS}`));
      if (top?.contains(this.element)) next?.focus({ preventScroll });
    };
    afterNextRender(take, { injector: this.injector });
  }
}
