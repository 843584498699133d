import { Component, type ElementRef, input, output, viewChild } from '@angular/core';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';

const OFFERS: [icon: IconName, word: string][] = [
  ['fas-plans', 'PLAN'],
  ['fas-share', 'SHARE'],
  ['fas-paste', 'USE IT'],
  ['fas-thumbs-up', 'LIKE IT'],
];

/** The floating button that opens the interaction menu; it names by turns what can be done there. */
@Component({
  selector: 'app-interaction-button',
  imports: [IconComponent],
  template: `
    @if (tryMe() && !hasDraft() && !hasPlan()) {
      <span class="try">TRY ME</span>
    }
    <button
      #button
      type="button"
      id="interctButton"
      [class]="'interaction-fab-' + drillId()"
      [class.small]="small()"
      aria-label="Use this drill: plan, share, use it, like it"
      aria-haspopup="dialog"
      (click)="pressed.emit($event)"
    >
      @for (offer of offers; track offer[1]) {
        <span class="offer">
          <app-icon [name]="offer[0]" />
          @if (!small()) {
            {{ offer[1] }}
          }
        </span>
      }
      @if (hasDraft()) {
        <span class="dot"></span>
      }
      @if (hasPlan()) {
        <span class="dot plan"></span>
      }
    </button>
  `,
  styleUrl: './interaction-button.component.scss',
})
export class InteractionButtonComponent {
  readonly drillId = input.required<number>();
  /** A disc instead of a pill, while the reader goes on. */
  readonly small = input(false);
  readonly tryMe = input(false);
  /** A question or answer waits for the drill; a plan does. */
  readonly hasDraft = input(false);
  readonly hasPlan = input(false);
  readonly pressed = output<Event>();
  /** What explains itself points at it. */
  readonly button = viewChild.required<ElementRef<HTMLElement>>('button');
  protected readonly offers = OFFERS;
}
