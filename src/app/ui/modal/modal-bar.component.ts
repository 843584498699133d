import { Component, input, output } from '@angular/core';
import { IconComponent } from '../icon/icon.component';

/** The top bar of a dialog: its title, as an input or as content, and a close button. */
@Component({
  selector: 'app-modal-bar',
  imports: [IconComponent],
  template: `
    <h1 class="few-lines">{{ heading() }}<ng-content /></h1>
    @if (canClose()) {
      <button type="button" class="bare-button" aria-label="Close" (click)="closed.emit()">
        <app-icon name="far-times" />
      </button>
    }
  `,
  styles: `
    :host {
      position: relative;
      flex: none;
      display: flex;
      align-items: center;
      justify-content: center;
      min-height: 56px;
      padding: env(safe-area-inset-top) var(--target) 0;
      background: var(--bar);
      color: var(--ink-inverse);
    }

    h1 {
      font-size: var(--text-m);
      overflow-wrap: anywhere;
      text-align: center;
    }

    button {
      position: absolute;
      right: var(--space-1);
      font-size: var(--text-l);
    }
  `,
})
export class ModalBarComponent {
  readonly heading = input('');
  readonly canClose = input(true);
  readonly closed = output<void>();
}
