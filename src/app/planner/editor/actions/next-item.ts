import { afterNextRender, ElementRef, inject, Injectable, Injector } from '@angular/core';
import { FREE_FOCUS, openDialogs } from '../../../core/ionic/layers';
import { positionKey } from '../../../plan/layout/neighbours';
import { type PlanPosition, rowAt } from '../../../plan/layout/positions';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';

/** Moves the focus after an item was added, moved or deleted. */
@Injectable()
export class NextItem {
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly injector = inject(Injector);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  /**
   * Scrolls to the item, and focuses its handle, or its first text if there is no handle. "picked"
   * is for a diagram that the user has picked elsewhere.
   */
  goTo(position: PlanPosition | undefined, part: 'handle' | 'text' | 'picked' = 'handle'): void {
    if (!position) return;
    this.planDocument.drawUpTo(position);
    if (part === 'picked') return this.showPicked(position);
    // Only the active row has handles.
    this.editing.focus.set(rowAt(this.planDocument.plan, position));
    const focusItem = () => {
      const item = this.find(`[data-item]${positionSelector(position)}`);
      const handle =
        part === 'handle' && this.find(`planner-move${positionSelector(position)} button:enabled`);
      const scroller = this.find('.scroller')!;
      const { scrollLeft } = scroller;
      // Scroll to the whole item, because focusing would show only the handle.
      item?.scrollIntoView({ block: 'nearest' });
      this.focus(handle || item?.querySelector<HTMLElement>('.pencil'));
      // Sections and rows are wider than a phone's screen, so both would also scroll sideways.
      if (position.column === undefined) scroller.scrollLeft = scrollLeft;
    };
    afterNextRender(focusItem, { injector: this.injector });
  }

  /** Shows the diagram in the middle, and focuses its practice's first text. */
  private showPicked(position: PlanPosition): void {
    const focusItem = () => {
      const diagram = this.find(`[data-item]${positionSelector(position)}`);
      if (!diagram) return;
      // While the editor is still hidden, nothing has a size, and it can't be scrolled.
      const sizes = new ResizeObserver(() => {
        if (!diagram.offsetHeight) return;
        sizes.disconnect();
        diagram.scrollIntoView({ block: 'center' });
        const row = diagram.closest('[data-item="practiceRow"]');
        this.focus(row?.querySelector<HTMLElement>('.pencil'), true);
      });
      sizes.observe(diagram);
    };
    afterNextRender(focusItem, { injector: this.injector });
  }

  private find(what: string): HTMLElement | null {
    return this.element.querySelector<HTMLElement>(what);
  }

  /**
   * Leaves the focus in a dialog above the page, such as the one with the move buttons. Dialogs that
   * are closing don't count.
   */
  private focus(next: HTMLElement | null | undefined, preventScroll = false): void {
    const [top] = openDialogs().filter((one) => !one.matches(`.${FREE_FOCUS}`));
    if (top?.contains(this.element)) next?.focus({ preventScroll });
  }
}

const positionSelector = (position: PlanPosition): string =>
  `[data-position="${positionKey(position)}"]`;
