import { inject, Injectable } from '@angular/core';
import {
  columnChoice,
  insertRow,
  type LayoutName,
  newRowColumns,
} from '../../../plan/layout/new-row';
import { templateFor } from '../../../plan/layout/page-layout';
import { addSection, withoutDeleted } from '../../../plan/plan-edits';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { ChooseColumnsComponent } from '../dialogs/choose-columns.component';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlanDocument } from '../plan-document';
import { LongRow } from './long-row';
import { NextItem } from './next-item';

/** Adds sections and rows. Empty ones don't count as unsaved changes. */
@Injectable()
export class AddRow {
  private readonly overlays = inject(OverlayService);
  private readonly planDocument = inject(PlanDocument);
  private readonly editing = inject(PlannerEditingService);
  private readonly longRow = inject(LongRow);
  private readonly next = inject(NextItem);

  async addSection(): Promise<void> {
    this.editing.updateEditing();
    const { plan } = this.planDocument;
    addSection(plan);
    this.planDocument.openPlan().hasEmptyRows = true;
    this.planDocument.layOut();
    await this.addPracticeRow(withoutDeleted(plan.sections).length - 1);
  }

  /**
   * Adds a row at the end of a section, or at `position`, directly below a row that is too long.
   */
  async addPracticeRow(
    sectionIndex: number,
    useFirstLayout = false,
    position?: number,
  ): Promise<void> {
    this.editing.updateEditing();
    const { plan } = this.planDocument;
    const template = templateFor(plan);
    const choice = useFirstLayout ? undefined : columnChoice(template);
    const chosen = choice && (await this.chooseColumns(choice));
    if (choice && !chosen) return;
    const columns = newRowColumns(template, chosen);
    const section = withoutDeleted(plan.sections)[sectionIndex];
    if (!columns || !section) return;
    insertRow(section, columns, position);
    if (!useFirstLayout) this.planDocument.openPlan().hasEmptyRows = true;
    const practiceRowIndex = position ?? withoutDeleted(section.practices).length - 1;
    if (position === undefined) {
      this.planDocument.layOut();
    } else {
      this.longRow.clear();
      this.planDocument.resetDoc();
    }
    if (!useFirstLayout) this.next.goTo({ sectionIndex, practiceRowIndex }, 'text');
  }

  /** Adds an empty row if the first section has none. */
  async fillFirstSection(): Promise<void> {
    const [first] = this.planDocument.page()?.sections ?? [];
    if (first && !first.practiceRows.length) await this.addPracticeRow(0, true);
  }

  private async chooseColumns(layout: object): Promise<LayoutName | undefined> {
    const { data } = await this.overlays.open<LayoutName>({
      component: ChooseColumnsComponent,
      componentProps: { layout },
      cssClass: 'addNewBlock',
    });
    return data;
  }
}
