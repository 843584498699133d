import { afterNextRender, ElementRef, inject, Injectable, Injector } from '@angular/core';
import { FREE_FOCUS, openDialogs } from '../../../core/toolkit/layers';
import { placeKey } from '../../../plan/layout/neighbours';
import { type Place, rowAt } from '../../../plan/layout/positions';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** Where the keys go on when what had them has moved or gone. */
@Injectable()
export class NextItem {
  private readonly document = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /** To the item's handle, or else to its first text; "as it lies" leaves the page where it is. */
  goTo(place: Place | undefined, part: 'handle' | 'text' | 'as it lies' = 'handle'): void {
    if (!place) return;
    const preventScroll = part === 'as it lies';
    // Only the row that is being worked on has handles.
    if (!preventScroll) this.editing.focus.set(rowAt(this.document.plan, place));
    const key = `[data-place="${placeKey(place)}"]`;
    const find = (what: string) => this.element.querySelector<HTMLElement>(what);
    const take = () => {
      const handle = part === 'handle' && find(`planner-move${key} button:enabled`);
      // Its handle alone could be all that is seen of it.
      if (!preventScroll) find(`[data-item]${key}`)?.scrollIntoView({ block: 'nearest' });
      const next = handle || find(`[data-item]${key} .pencil`);
      // The buttons that move it may lie over the page; what is leaving holds nobody.
      const [top] = openDialogs().filter((one) => !one.matches(`.${FREE_FOCUS}`));
      if (top?.contains(this.element)) next?.focus({ preventScroll });
    };
    afterNextRender(take, { injector: this.injector });
  }
}
