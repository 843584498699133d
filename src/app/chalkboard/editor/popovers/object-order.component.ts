/*
 * Offers four moves in the stacking order and closes with the name of the pressed one; the
 * reordering itself is left to the opener. Two flags from the opener disable the rows in pairs,
 * forward and backward.
 */
import { Component, input } from '@angular/core';
import { IconComponent } from '../../../ui/icon/icon.component';
import { injectClose } from '../../../ui/modal/own-overlay';

@Component({
  selector: 'lib-object-order',
  imports: [IconComponent],
  host: { style: '--row-height: 36px' },
  template: `
    <button type="button" [disabled]="!canGoForward()" (click)="choose($event, 'bringForward')">
      <app-icon name="fal-bring-forward" /> Bring forward
    </button>
    <button type="button" [disabled]="!canGoForward()" (click)="choose($event, 'bringToFront')">
      <app-icon name="fal-bring-front" /> Bring to front
    </button>
    <button type="button" [disabled]="!canGoBack()" (click)="choose($event, 'sendBackward')">
      <app-icon name="fal-send-backward" /> Send Backward
    </button>
    <button type="button" [disabled]="!canGoBack()" (click)="choose($event, 'sendToBack')">
      <app-icon name="fal-send-back" /> Send to back
    </button>
  `,
  styleUrl: './menu-rows.scss',
})
export class ObjectOrderComponent {
  /**
   * Typed as a plain string, so the compiler does not notice when a word in the template differs
   * from what the opener expects.
   */
  private readonly answer = injectClose<string>();
  readonly canGoForward = input(true);
  readonly canGoBack = input(true);

  protected choose(event: Event, order: string): void {
    event.stopImmediatePropagation();
    void this.answer(order);
  }
}
