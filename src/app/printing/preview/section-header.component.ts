/*
 * Draws a section's title and, if the block has them, its column names; either part may be absent.
 * The host directive reports the height after the first rendering, from which the preview decides
 * where pages break. Heights from the layout are only minimums, so a long title can make the block
 * taller than planned.
 */
import { Component, input } from '@angular/core';
import type { SectionHeadingBlock } from '../../plan/layout/render-object';
import { SafePipe } from '../../ui/pipes/safe.pipe';
import { RenderedHeightDirective } from './rendered-height.directive';

/** A section's title. The first section also shows the column names. */
@Component({
  selector: 'app-section-header',
  imports: [SafePipe],
  hostDirectives: [{ directive: RenderedHeightDirective, outputs: ['renderedHeight'] }],
  template: `
    @let block = theObject();
    @if (block.heading.title) {
      <h2
        class="section"
        [style.width.px]="block.heading.width"
        [style.min-height.px]="block.heading.height"
        [innerHTML]="block.heading.title | safe: 'html'"
      ></h2>
    }
    @if (block.columnHeaders; as headers) {
      <div class="row">
        @for (column of headers.columns; track $index) {
          <div
            class="cell borders column-name"
            [style.width.px]="column.width"
            [style.min-height.px]="headers.height"
            [style.padding.px]="padding()"
          >
            {{ column.title }}
          </div>
        }
      </div>
    }
  `,
  styleUrl: './paper.scss',
})
export class SectionHeaderComponent {
  readonly theObject = input.required<SectionHeadingBlock>();
  /**
   * Space in px inside each column name's cell; the title doesn't use it.
   */
  readonly padding = input(4);
}
