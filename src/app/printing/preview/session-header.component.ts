/*
 * Draws rows of cells at the widths given by the plan's layout, and reports the resulting height
 * once through the host directive so that the preview can place the block on a page. A cell shows
 * its picture if it has one, otherwise a label with its value, otherwise plain text. Layout
 * heights are minimums, so long text makes a row higher.
 */
import { Component, inject, input } from '@angular/core';
import { SETTINGS } from '../../core/settings';
import type { CellsBlock } from '../../plan/layout/render-object';
import { ORGANISATION_PICTURES } from '../../plan/templates/template-cells';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { RenderedHeightDirective } from './rendered-height.directive';

/** The header or footer of a plan: rows of cells above or below its practices. */
@Component({
  selector: 'app-session-header',
  imports: [SafePipe],
  hostDirectives: [{ directive: RenderedHeightDirective, outputs: ['renderedHeight'] }],
  template: `
    @for (row of theObject().rows; track row) {
      <div class="row">
        @for (cell of row.columns; track cell) {
          <div
            class="cell"
            [class.borders]="cell.borders"
            [style.width.px]="cell.pdfLayout.width"
            [style.min-height.px]="cell.pdfLayout.height"
            [style.padding.px]="padding()"
            [style.font-size.px]="cell.fontSize || 10"
            [style.text-align]="cell.textAlign || null"
          >
            @if (cell.image) {
              <img alt="" [src]="addressOf(cell.image)" [style.width.px]="cell.imageWidth" />
            } @else if (cell.pdfLayout.label) {
              <div class="label" [innerHTML]="cell.pdfLayout.label | safe: 'html'"></div>
              <div class="value" dir="auto" [innerHTML]="cell.htmlText | safe: 'html'"></div>
            } @else {
              <div
                dir="auto"
                [style.font-weight]="cell.fontWeight || null"
                [innerHTML]="cell.htmlText | safe: 'html'"
              ></div>
            }
          </div>
        }
      </div>
    }
  `,
  styleUrl: './paper.scss',
})
export class SessionHeaderComponent {
  /**
   * Rows and cells are tracked by identity, so replacing their objects creates their elements
   * anew.
   */
  readonly theObject = input.required<CellsBlock>();
  /**
   * Space in px inside each cell, whatever its content.
   */
  readonly padding = input(4);

  private readonly chatProduct = inject(SETTINGS).chatProduct;

  /**
   * Puts the configured prefix before a picture address that starts with the organisation path;
   * any other address is used unchanged.
   */
  protected addressOf(image: string): string {
    return image.startsWith(ORGANISATION_PICTURES) ? this.chatProduct + image : image;
  }
}
