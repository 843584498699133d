import { Component, input, output } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/**
 * Buttons for the previous and the next item; on wide screens, one at each side. At an end, the
 * button is only marked as disabled, so that it doesn't lose the focus.
 */
@Component({
  selector: 'app-step-buttons',
  host: { 'data-repeat': '', '[class.needless]': 'isBeginning() && isEnd()' },
  imports: [IconComponent],
  template: `
    <button
      type="button"
      class="bare-button"
      aria-label="Previous"
      [attr.aria-disabled]="isBeginning()"
      (click)="isBeginning() || pressed.emit(-1)"
    >
      <app-icon name="fas-chevron-left" />
    </button>
    <button
      type="button"
      class="bare-button"
      aria-label="Next"
      [attr.aria-disabled]="isEnd()"
      (click)="isEnd() || pressed.emit(1)"
    >
      <app-icon name="fas-chevron-right" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      color: var(--brand-text);
    }

    @media (width >= 768px) {
      :host {
        justify-content: space-between;
        pointer-events: none;
      }

      button {
        border-radius: 50%;
        background: var(--card);
        box-shadow: var(--shadow);
        pointer-events: auto;

        &[aria-disabled='true']:not(:focus-visible) {
          opacity: var(--opacity-at-end, 0.4);
          pointer-events: none;
        }
      }

      :host(.needless) {
        visibility: hidden;
      }
    }
  `,
})
export class StepButtonsComponent {
  readonly isBeginning = input(false);
  readonly isEnd = input(false);
  readonly pressed = output<1 | -1>();
}
