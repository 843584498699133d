import { Component, input, signal } from '@angular/core';
import { announce } from '../announce';
import { IconComponent } from '../icon/icon.component';
import { injectClose } from '../modal/own-overlay';

/** Moves one item step by step. */
export interface Mover {
  /** Returns the item's new place as text; nothing if it can't move further. */
  step(step: 1 | -1): string | undefined;
  /** Called when the buttons are closed. */
  end?(): void;
}

/** Buttons that move an item up and down, for users who can't drag it. */
@Component({
  selector: 'app-move-menu',
  imports: [IconComponent],
  template: `
    <h2 class="one-line">{{ heading() }}</h2>
    <div data-repeat>
      <button type="button" (click)="go(-1)"><app-icon name="far-chevron-up" /> Up</button>
      <button type="button" (click)="go(1)"><app-icon name="far-chevron-down" /> Down</button>
    </div>
    <p>{{ position() }}</p>
    <button type="button" class="wide-button main" (click)="close()">Done</button>
  `,
  styles: `
    :host {
      display: grid;
      gap: var(--space-3);
      padding: var(--space-4);
    }

    h2 {
      font-size: var(--text-s);
    }

    div {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--space-2);
    }

    div button {
      min-height: 56px;
      border: 1px solid var(--line-strong);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--brand-text);
      font-weight: 700;

      &:active {
        background: var(--page);
      }
    }

    p {
      min-height: 1.4em;
      color: var(--ink-quiet);
      font-size: var(--text-xs);
      text-align: center;
    }
  `,
})
export class MoveMenuComponent {
  readonly heading = input.required<string>();
  readonly mover = input.required<Mover>();

  protected readonly position = signal('');
  protected readonly close = injectClose();

  protected go(step: 1 | -1): void {
    const position = this.mover().step(step) ?? `No further ${step > 0 ? 'down' : 'up'}`;
    this.position.set(position);
    announce(position);
  }
}
