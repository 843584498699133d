/*
 * Shows a row of sample strokes and closes with the width of the pressed one as a number.
 */
import { Component } from '@angular/core';
import { injectClose } from '../../../ui/modal/own-overlay';

@Component({
  selector: 'lib-stroke-width',
  template: `
    <div>
      @for (width of strokeOptions; track width) {
        <button type="button" [attr.aria-label]="'Width ' + width" (click)="answer(width)">
          <span [style.width.px]="width"></span>
        </button>
      }
    </div>
  `,
  styles: `
    div {
      display: flex;
    }

    button {
      display: grid;
      flex: 1;
      min-width: 0;
      height: var(--target);
      place-items: center;
      padding: 0;
    }

    span {
      height: 20px;
      border-radius: 4px;
      background: var(--ink);
    }
  `,
})
export class StrokeWidthComponent {
  protected readonly answer = injectClose<number>();
  /**
   * Each value serves as label, as sample width in CSS pixels and as answer: 0.5 gives "Width 0.5"
   * and a half-pixel bar. Values must be unique, because the template tracks by them.
   */
  protected readonly strokeOptions = [0.5, 1, 2, 3, 4, 5, 6, 7, 8];
}
