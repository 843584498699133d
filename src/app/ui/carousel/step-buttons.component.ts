import { Component, input, output } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/** Back and on through what is shown one by one; on wide screens each stands at its own side. */
@Component({
  selector: 'app-step-buttons',
  host: { 'data-repeat': '' },
  imports: [IconComponent],
  template: `
    <button
      type="button"
      class="bare-button"
      aria-label="Previous"
      [disabled]="isBeginning()"
      (click)="pressed.emit(-1)"
    >
      <app-icon name="fas-chevron-left" />
    </button>
    <button
      type="button"
      class="bare-button"
      aria-label="Next"
      [disabled]="isEnd()"
      (click)="pressed.emit(1)"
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

        &:disabled {
          visibility: hidden;
        }
      }
    }
  `,
})
export class StepButtonsComponent {
  readonly isBeginning = input(false);
  readonly isEnd = input(false);
  readonly pressed = output<1 | -1>();
}
