/*
 * Shows a dialog with three buttons, one for each place a diagram can come from, and reports the
 * choice to the code that opened it. Each button passes its source as a fixed string to the same
 * close function, while the bar at the top passes nothing, so the opener must treat a missing
 * value as a cancelled choice. Nothing is searched, uploaded or inserted here.
 */
import { Component } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { ModalBarComponent } from '../../ui/modal/modal-bar.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** Where to look for a plan's diagram. */
export type DiagramSource = 'drills' | 'media' | 'search';

/** Asks where to look for a new diagram. */
@Component({
  selector: 'app-insert-diagram',
  imports: [IconComponent, ModalBarComponent, TranslatePipe],
  template: `
    <app-modal-bar heading="Insert Diagram" (closed)="close()" />
    <button type="button" (click)="close('drills')">
      <app-icon name="fas-whistle" />
      <span>
        <strong>{{ 'answer.browse' | translate }}</strong>
        {{ 'answer.browseText' | translate }}
      </span>
    </button>
    <button type="button" (click)="close('media')">
      <app-icon name="far-photo-video" />
      <span>
        <strong>Media</strong>
        Insert your files, draw in chalkboard or upload an image/video from device
      </span>
    </button>
    <button type="button" (click)="close('search')">
      <app-icon name="fas-search" />
      <span>
        <strong>Search</strong>
        Search the extensive drill library
      </span>
    </button>
  `,
  styleUrl: '../small-dialog.scss',
  styles: `
    :host {
      display: block;
      height: 100%;
      overflow-y: auto;
      background: var(--card);
    }

    app-modal-bar + button {
      border-top: 0;
    }

    :host > button {
      display: flex;
      width: 100%;
      align-items: center;
      gap: var(--space-4);
      padding: var(--space-4);
      border: 0;
      border-top: 1px solid var(--line);
      background: none;
      color: var(--ink-quiet);
      font: inherit;
      text-align: start;
      cursor: pointer;

      &:hover {
        background: var(--brand-soft);
      }
    }

    app-icon {
      flex: none;
      color: var(--brand);
      font-size: 32px;
    }

    strong {
      display: block;
      color: var(--ink);
      font-size: var(--text-m);
    }
  `,
})
export class InsertDiagramComponent {
  /**
   * The type argument names the values the dialog may return. A new source needs a member in that
   * union and a button that passes it, and the opener has to handle it as well. It is set in a
   * field initialiser, so it runs in Angular's injection context.
   */
  protected readonly close = injectClose<DiagramSource>();
}
