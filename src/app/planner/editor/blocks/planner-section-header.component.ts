/*
 * Draws a section's title bar and, if the block brings them, the column titles beneath it. A
 * section without a title shows a placeholder while the plan is being edited; otherwise it gets a
 * heading for screen readers alone, so the outline of the page keeps its level. What is shown
 * comes from the layout block, while what is edited comes from the separate title input.
 */
import { Component, computed, inject, input } from '@angular/core';
import { pathTo } from '../../../plan/layout/changes';
import type { SectionHeadingBlock } from '../../../plan/layout/render-object';
import { SafePipe } from '../../../ui/pipes/safe.pipe';
import { PlannerTextComponent } from '../editing/planner-text.component';
import type { TextField } from '../editing/text-field';
import { PlanDocument } from '../plan-document';

/** Shows a section's title, and above the first section the titles of the columns. */
@Component({
  selector: 'lib-planner-section-header',
  imports: [PlannerTextComponent, SafePipe],
  template: `
    @let block = theObject();
    @if (block.heading.title || plan.isEditing()) {
      <planner-text
        class="bar"
        [text]="text()"
        [style.width.px]="block.heading.width"
        [style.min-height.px]="block.heading.height"
      >
        @if (block.heading.title) {
          <h2 [innerHTML]="block.heading.title | safe: 'html'"></h2>
        } @else {
          <h2 class="missing">Section Header</h2>
        }
      </planner-text>
    } @else {
      <h2 class="visually-hidden">Practices</h2>
    }
    @if (block.columnHeaders; as headers) {
      <div class="columns">
        @for (column of headers.columns; track $index) {
          <div [style.width.px]="column.width" [style.min-height.px]="headers.height">
            {{ column.title }}
          </div>
        }
      </div>
    }
  `,
  styleUrl: './planner-section-header.component.scss',
})
export class PlannerSectionHeaderComponent {
  readonly theObject = input.required<SectionHeadingBlock>();
  /** The title as stored. */
  readonly title = input('');

  protected readonly plan = inject(PlanDocument);
  protected readonly text = computed((): TextField => {
    // The path comes from the section index in the heading. It has to match the path that the
    // surrounding section compares with to notice that its title is being edited.
    const section = pathTo({ sectionIndex: this.theObject().heading.sectionIndex });
    return {
      field: `${section}.title`,
      modified: section,
      name: 'Section Header',
      text: this.title(),
      fontSize: 12,
    };
  });
}
