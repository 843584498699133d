/*
 * Shows a hint centred above its container, with a small arrow pointing down.
 */
import { Component, input } from '@angular/core';

/** A hint in a speech bubble above the bar. */
@Component({
  selector: 'lib-tip-bubble',
  host: { role: 'status' },
  template: `@if (tip(); as tip) {
    <p [innerHTML]="tip"></p>
  }`,
  styles: `
    p {
      position: absolute;
      z-index: 2;
      right: var(--space-4);
      bottom: calc(100% + var(--space-3));
      left: var(--space-4);
      width: fit-content;
      max-width: 340px;
      padding: var(--space-3) var(--space-4);
      margin: 0 auto;
      border-radius: var(--corner);
      background: var(--panel);
      box-shadow: var(--shadow);
      color: var(--ink-inverse);
      font-size: var(--text-s);
      pointer-events: none;
      text-align: center;

      &::after {
        position: absolute;
        top: 100%;
        left: calc(50% - 8px);
        border: 8px solid transparent;
        border-top-color: var(--panel);
        content: '';
      }
    }
  `,
})
export class TipBubbleComponent {
  /**
   * An empty tip is falsy, so no bubble is drawn, but the host with its status role stays in the
   * page. The tip is bound as HTML, so markup in it takes effect.
   */
  readonly tip = input('');
}
