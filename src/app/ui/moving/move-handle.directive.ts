import { DestroyRef, Directive, ElementRef, inject, input } from '@angular/core';
import { shareRunningCall } from '../../core/share-running-call';
import { announce } from '../announce';
import { anchorAt } from '../modal/anchor';
import { OverlayService } from '../modal/overlay.service';
import type { Mover } from './move-menu.component';

/** A pointer that moves this far (px) has dragged; otherwise it has tapped. */
export const TAP = 8;

/**
 * Lets users move an item without dragging it: by arrow keys on its drag handle, or by buttons that
 * open when the handle is pressed.
 */
@Directive({
  selector: '[appMoveHandle]',
  host: {
    '[attr.aria-label]': '"Move " + name()',
    '(pointerdown)': 'start = $event',
    '(pointerup)': 'isTap($event) && open($event)',
    '(keydown.arrowup)': 'step($event, -1)',
    '(keydown.arrowleft)': 'step($event, -1)',
    '(keydown.arrowdown)': 'step($event, 1)',
    '(keydown.arrowright)': 'step($event, 1)',
    '(keydown.enter)': 'open($event)',
    '(keydown.space)': 'open($event)',
  },
})
export class MoveHandleDirective<T> {
  readonly appMoveHandle = input.required<(item: T) => Mover>();
  readonly item = input.required<T>();
  readonly name = input.required<string>();

  private readonly overlays = inject(OverlayService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected start: PointerEvent | undefined;

  constructor() {
    // Screen readers click without a pointer. Ionic's handle stops clicks, so they are caught
    // on the way to it.
    const press = (event: MouseEvent) => {
      if (!event.detail && this.host.contains(event.target as Node)) this.open(event);
    };
    document.addEventListener('click', press, { capture: true });
    inject(DestroyRef).onDestroy(() =>
      document.removeEventListener('click', press, { capture: true }),
    );
  }

  protected isTap({ button, clientX, clientY }: PointerEvent): boolean {
    const { start } = this;
    return !!start && !button && Math.hypot(clientX - start.clientX, clientY - start.clientY) < TAP;
  }

  protected open(event: Event): void {
    event.preventDefault();
    void this.showButtons();
  }

  private readonly showButtons = shareRunningCall(async () => {
    // A finger doesn't give it the focus, which returns here when the buttons close.
    this.host.focus({ preventScroll: true });
    const mover = this.appMoveHandle()(this.item());
    const { MoveMenuComponent } = await import('./move-menu.component');
    const componentProps = { heading: `Move ${this.name()}`, mover };
    const menu = { component: MoveMenuComponent, componentProps, cssClass: 'moving' };
    await this.overlays.open(menu, anchorAt(this.host));
    mover.end?.();
  });

  protected step(event: Event, step: 1 | -1): void {
    event.preventDefault();
    const position = this.appMoveHandle()(this.item()).step(step);
    if (position) announce(position);
  }
}
