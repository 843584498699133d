/*
 * Shows one text block and prepares its heading and notes for editing, its diagrams for placing,
 * and its buttons for inserting and deleting. The inputs for row, column and index are merged into
 * one position, from which the edit paths, the diagrams' positions and the delete request are
 * built. The layout choices follow from the column's width less the widest diagram. Changes to the
 * plan go through the injected actions and the editing service; the component holds no copy of the
 * record.
 */
import { Component, computed, inject, input } from '@angular/core';
import { pathTo } from '../../../plan/layout/changes';
import { hasTimeColumn } from '../../../plan/layout/column-widths';
import { positionKey } from '../../../plan/layout/neighbours';
import { TEXT_WIDTH } from '../../../plan/layout/page-sizes';
import type { PlanPosition } from '../../../plan/layout/positions';
import type { PdfPracticeNote, PdfSessionPractice } from '../../../plan/layout-model';
import { withoutDeleted } from '../../../plan/plan-edits';
import { noteStyleOf } from '../../../plan/plan-styles';
import { IconComponent } from '../../../ui/icon/icon.component';
import { SafePipe } from '../../../ui/pipes/safe.pipe';
import { DeleteItem } from '../actions/delete-item';
import { InsertDiagram } from '../actions/insert-diagram';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlannerTextComponent } from '../editing/planner-text.component';
import type { TextField } from '../editing/text-field';
import { DropListDirective } from '../moving/drop-list.directive';
import { PlannerMoveComponent } from '../moving/planner-move.component';
import { PlanDocument } from '../plan-document';
import { recordKey } from '../record-key';
import { SessionPracticeComponent } from './session-practice.component';

/** If there is less room beside the diagrams (px), the text is edited below the page. */
const EDITOR_WIDTH = 240;

/** A text block in a column: heading, text, and diagrams on the right. */
@Component({
  selector: 'lib-planner-practice-note',
  imports: [
    DropListDirective,
    IconComponent,
    PlannerMoveComponent,
    PlannerTextComponent,
    SafePipe,
    SessionPracticeComponent,
  ],
  host: {
    'data-item': 'practiceNote',
    '[attr.data-position]': 'positionKey(position())',
    '[class.with-text]': 'plan.isEditing() && !!note().notes',
  },
  templateUrl: './planner-practice-note.component.html',
  styleUrls: ['../controls.scss', './planner-practice-note.component.scss'],
})
export class PlannerPracticeNoteComponent {
  readonly note = input.required<PdfPracticeNote>();
  readonly row = input.required<PlanPosition>();
  readonly column = input.required<number>();
  readonly noteIndex = input.required<number>();
  readonly colWidth = input.required<number>();
  /** Whether the user is working on the block's row. */
  readonly isActive = input(false);

  protected readonly plan = inject(PlanDocument);
  private readonly insertion = inject(InsertDiagram);
  private readonly deleting = inject(DeleteItem);
  private readonly editing = inject(PlannerEditingService);

  protected readonly key = recordKey;
  protected readonly positionKey = positionKey;
  /**
   * The row's position comes first in the spread, so column and noteIndex of this block win over
   * any that the row might carry.
   */
  protected readonly position = computed(() => ({
    ...this.row(),
    column: this.column(),
    noteIndex: this.noteIndex(),
  }));
  /**
   * Index 0 is valid even for a block that has no diagram yet, as the place where a first one
   * would go.
   */
  protected readonly firstDiagram = computed(() => ({ ...this.position(), spIndex: 0 }));
  /** Colour and icon of a heading such as "Rules"; undefined for the user's own headings. */
  protected readonly style = computed(() => noteStyleOf(this.note().heading));
  /**
   * Reuses the field built by text() and only adds hasLabel, so path and font size are set in one
   * place.
   */
  protected readonly headingText = computed(() => ({
    ...this.text('heading', 'Note Heading', 11),
    hasLabel: true,
  }));
  private readonly diagramWidth = computed(() => {
    const widths = this.note().pdfSessionPractices.map(({ imageWidth }) => imageWidth);
    // The 0 covers a block without diagrams: Math.max of nothing is -Infinity, which would make
    // the text width infinite.
    return Math.max(0, ...widths);
  });
  /** Width beside the diagrams. */
  private readonly textWidth = computed(() => this.colWidth() - this.diagramWidth());
  protected readonly isTextBelow = computed(() => this.textWidth() < TEXT_WIDTH);
  /**
   * Text below the diagrams gives up no width to them, so this is 0 then. Otherwise it is the
   * width of the widest diagram.
   */
  protected readonly beside = computed(() => (this.isTextBelow() ? 0 : this.diagramWidth()));
  protected readonly notesText = computed((): TextField => {
    // A column of 500 with a diagram of 300 leaves 200, which is under 240, so the text is edited
    // in the footer. With a diagram of 200, 300 remain and this flag is false.
    const editInFooter = this.textWidth() < EDITOR_WIDTH;
    return { ...this.text('notes', 'Text', 10), isRich: true, editInFooter };
  });

  /**
   * Builds the edit target from the current position, so the path changes when the block moves.
   * The field path is the block's path plus the field name, and modified names the block as the
   * part that an edit touches. A block without a record or text gives an empty string.
   */
  private text(field: 'heading' | 'notes', name: string, fontSize: number): TextField {
    const block = pathTo(this.position());
    const text = this.note().record?.[field] ?? '';
    return { field: `${block}.${field}`, modified: block, name, text, fontSize };
  }

  /** Returns a diagram's position in its block. Diagrams that can't be shown are counted too. */
  protected positionOf({ sessp }: PdfSessionPractice): PlanPosition {
    // Finds the entry by identity, not by content, so two equal diagrams keep separate positions.
    // Deleted entries are skipped: in a list of A, deleted B and C, C has index 1. An entry that
    // isn't in the list gives -1.
    const spIndex = withoutDeleted(this.note().record?.sessionPractices).findIndex(
      (one) => one === sessp,
    );
    return { ...this.position(), spIndex };
  }

  protected addPractice(): void {
    const { sectionIndex, practiceRowIndex = 0 } = this.row();
    const page = this.plan.page();
    // The page counts the time column, but the record doesn't. With a time column, record column 0
    // is page column 1, so colIndex is 1 while targetColIndex stays 0.
    const colIndex = this.column() + (page && hasTimeColumn(page.template) ? 1 : 0);
    void this.insertion.choose({
      sectionIndex,
      practiceRowIndex,
      colIndex,
      targetColIndex: this.column(),
      noteIndex: this.noteIndex(),
    });
  }

  /** Asks first if the block has text or diagrams. */
  protected deleteNote(): void {
    // The text that is being typed counts, too.
    this.editing.updateEditing();
    // Read after updateEditing, because text typed a moment ago may be the block's only content
    // and must lead to the question.
    const { record } = this.note();
    const hasContent = !!record?.notes || withoutDeleted(record?.sessionPractices).length > 0;
    const question = {
      header: 'Delete Text Block?',
      message: 'Are you sure you want to delete this text block?',
    };
    // Hands over the position signal itself, not its value, so the action can read the position
    // that is current when it needs it. Undefined in place of the question stands for a block
    // without content.
    void this.deleting.delete(this.position, hasContent ? question : undefined);
  }
}
