/*
 * Offers the ways to share a plan as a list of large buttons and hands the tapped one to whoever
 * opened the dialog. The template draws one button per entry of rows, and each button closes the
 * dialog with that entry's way. Nothing is shared here.
 */
import { Component } from '@angular/core';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';

/**
 * Doubles as the dialog's result type and the key of each row.
 */
export type ShareWay = 'mail' | 'web';

/** Asks how to share a plan; closes with the user's choice. */
@Component({
  selector: 'app-share-session-modal',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar heading="Share Options" (closed)="close()" />
    @for (row of rows; track row.way) {
      <button type="button" (click)="close(row.way)">
        <app-icon [name]="row.icon" />
        <span>
          <strong>{{ row.title }}</strong>
          {{ row.text }}
        </span>
      </button>
    }
  `,
  styleUrl: './share-dialog.scss',
  styles: `
    :host {
      display: block;
    }

    button {
      display: flex;
      width: 100%;
      min-height: 88px;
      align-items: center;
      gap: var(--space-4);
      padding: var(--space-3) var(--space-4);
      border-top: 1px solid var(--line);
      color: var(--ink);
      font-size: var(--text-s);
      text-align: start;

      &:active {
        background: var(--brand-soft);
      }
    }

    app-icon {
      flex: none;
      color: var(--brand-text);
      font-size: 32px;
    }

    strong {
      display: block;
      font-size: var(--text-m);
    }
  `,
})
export class ShareSessionModalComponent {
  /**
   * The bar calls it without a value, so the opener must also expect a close without a choice.
   */
  protected readonly close = injectClose<ShareWay>();

  /**
   * Buttons appear in this order. The template tracks rows by way, so each way may occur only
   * once. A new one needs an entry here and a member in ShareWay; the template stays as it is.
   */
  protected readonly rows: { way: ShareWay; icon: IconName; title: string; text: string }[] = [
    {
      way: 'mail',
      icon: 'fal-envelope',
      title: 'Send via Email',
      text: 'Send this session plan straight to another coaches inbox.',
    },
    {
      way: 'web',
      icon: 'fal-link',
      title: 'Share Web Link',
      text: 'Create a custom link for this session to share with anyone.',
    },
  ];
}
