/*
 * Draws an icon above a text on a card fixed in the middle of the window. Pointer events pass
 * through it to the page below. It has no timer: whoever creates it also removes it.
 */
import { Component, input } from '@angular/core';
import type { IconName } from './icon/icon-name';
import { IconComponent } from './icon/icon.component';

@Component({
  selector: 'app-notice',
  imports: [IconComponent],
  template: `<app-icon [name]="icon()" /> {{ text() }}`,
  styles: `
    :host {
      position: fixed;
      z-index: 30000;
      top: 50%;
      left: 50%;
      display: flex;
      flex-direction: column;
      align-items: center;
      gap: var(--space-2);
      min-width: 120px;
      padding: var(--space-4);
      border-radius: var(--corner);
      background: var(--card);
      box-shadow: var(--shadow);
      color: var(--ink);
      font-weight: 700;
      transform: translate(-50%, -50%);
      pointer-events: none;
      animation: notice var(--motion) var(--ease);
    }

    app-icon {
      font-size: 40px;
      color: var(--brand);
    }

    @keyframes notice {
      from {
        opacity: 0;
        transform: translate(-50%, -50%) scale(0.9);
      }
    }
  `,
})
export class NoticeComponent {
  /**
   * Both inputs are required, so `NoticeService` sets them before it attaches the view.
   */
  readonly icon = input.required<IconName>();
  /**
   * Shown as it is; `NoticeService` passes text that is already translated.
   */
  readonly text = input.required<string>();
}
