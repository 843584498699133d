/*
 * Puts a section's heading and practice rows together and supplies positions for its move, add and
 * delete controls. Everything is derived from the section input: its heading gives the section
 * index, and that index gives the positions and the edit path. The editing service tells when the
 * title is open in place, so that the controls can make way.
 */
import { Component, computed, inject, input } from '@angular/core';
import { pathTo } from '../../../plan/layout/changes';
import { positionKey } from '../../../plan/layout/neighbours';
import type { PageSection } from '../../../plan/layout/render-object';
import { IconComponent } from '../../../ui/icon/icon.component';
import { AddRow } from '../actions/add-row';
import { DeleteItem } from '../actions/delete-item';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { DropListDirective } from '../moving/drop-list.directive';
import { PlannerMoveComponent } from '../moving/planner-move.component';
import { PlanDocument } from '../plan-document';
import { recordKey } from '../record-key';
import { PlannerPracticeRowComponent } from './planner-practice-row.component';
import { PlannerSectionHeaderComponent } from './planner-section-header.component';

/** Shows a section of the plan: heading, rows and buttons. */
@Component({
  selector: 'lib-planner-section',
  imports: [
    DropListDirective,
    IconComponent,
    PlannerMoveComponent,
    PlannerPracticeRowComponent,
    PlannerSectionHeaderComponent,
  ],
  host: { 'data-item': 'section', '[attr.data-position]': 'positionKey(position())' },
  templateUrl: './planner-section.component.html',
  styleUrls: ['../controls.scss', './planner-section.component.scss'],
})
export class PlannerSectionComponent {
  readonly section = input.required<PageSection>();
  readonly sectionsLength = input(0);

  protected readonly plan = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  protected readonly rows = inject(AddRow);
  private readonly deleting = inject(DeleteItem);
  protected readonly sectionIndex = computed(() => this.section().header.heading.sectionIndex);
  protected readonly position = computed(() => ({ sectionIndex: this.sectionIndex() }));
  protected readonly firstRow = computed(() => ({ ...this.position(), practiceRowIndex: 0 }));
  /** Whether the title is being edited on the page. The section's controls would cover it. */
  protected readonly isTitleEdited = computed(() => {
    const target = this.editing.editing();
    // An exact match, unlike the prefix test in the practice rows: editing a row's title inside
    // this section leaves the result false. The path must be built as in the section header, or
    // the controls would stay over the editor.
    return !!target?.isInPlace && target.field === `${pathTo(this.position())}.title`;
  });
  protected readonly key = recordKey;
  protected readonly positionKey = positionKey;

  /** Deletes without asking, because only empty sections have this button. */
  protected delete(): void {
    // Passes the signal rather than its value and gives no question as second argument.
    void this.deleting.delete(this.position);
  }
}
