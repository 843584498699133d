/*
 * Presents a practice as title, time and columns, and decides when its controls appear. Focus
 * events, the pointed element and the focused record feed isActive, which editing in place
 * overrides. The row is recognised by its record object, while paths and positions come from its
 * indexes, which change when rows move. Adding a block first stores the text being typed, then
 * opens a dialog, changes the plan and moves on to the new block. An effect has the row's height
 * checked after a change to its record.
 */
import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  signal,
  untracked,
} from '@angular/core';
import { inBold } from '../../../core/ionic/in-bold';
import { pathTo } from '../../../plan/layout/changes';
import { positionKey } from '../../../plan/layout/neighbours';
import { columnAt } from '../../../plan/layout/positions';
import type { PageColumn, PracticeRowBlock } from '../../../plan/layout/render-object';
import { withoutDeleted } from '../../../plan/plan-edits';
import { IconComponent } from '../../../ui/icon/icon.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { SafePipe } from '../../../ui/pipes/safe.pipe';
import { htmlToText } from '../../../ui/texts';
import { AddRow } from '../actions/add-row';
import { DeleteItem } from '../actions/delete-item';
import { LongRow } from '../actions/long-row';
import { NextItem } from '../actions/next-item';
import { AddNewBlockComponent } from '../dialogs/add-new-block.component';
import { PlannerEditingService } from '../editing/planner-editing.service';
import { PlannerTextComponent } from '../editing/planner-text.component';
import { DropListDirective } from '../moving/drop-list.directive';
import { PlannerMoveComponent } from '../moving/planner-move.component';
import { PlanDocument } from '../plan-document';
import { recordKey } from '../record-key';
import { PlannerPracticeNoteComponent } from './planner-practice-note.component';

interface ShownColumn extends PageColumn {
  /** Index of the column in the record; -1 for the time column. */
  column: number;
}

/** One practice of a section: its title, its time and its columns of text blocks. */
@Component({
  selector: 'lib-planner-practice-row',
  imports: [
    DropListDirective,
    IconComponent,
    PlannerMoveComponent,
    PlannerPracticeNoteComponent,
    PlannerTextComponent,
    SafePipe,
  ],
  host: {
    role: 'group',
    '[attr.aria-label]': 'which()',
    'data-item': 'practiceRow',
    '[attr.data-position]': 'positionKey(position())',
    '[class.editing]': 'plan.isEditing()',
    '(click)': 'takeFocus($event)',
    '(focusin)': 'hasKeys.set(true)',
    '(focusout)': 'hasKeys.set(false)',
  },
  templateUrl: './planner-practice-row.component.html',
  styleUrls: ['../controls.scss', './planner-practice-row.component.scss'],
})
export class PlannerPracticeRowComponent {
  readonly theObject = input.required<PracticeRowBlock>();

  protected readonly plan = inject(PlanDocument);
  protected readonly longRow = inject(LongRow);
  protected readonly rows = inject(AddRow);
  private readonly editing = inject(PlannerEditingService);
  private readonly deleting = inject(DeleteItem);
  private readonly next = inject(NextItem);
  private readonly overlays = inject(OverlayService);
  private readonly element: HTMLElement = inject(ElementRef).nativeElement;

  protected readonly key = recordKey;
  protected readonly positionKey = positionKey;
  /**
   * Moving between two controls inside the row fires focusout and then focusin, so the value ends
   * as true. It becomes false for good when the focus goes elsewhere.
   */
  protected readonly hasKeys = signal(false);
  /** Whether a text of this row is being edited on the page. */
  private readonly isEditedInPlace = computed(() => {
    const target = this.editing.editing();
    // The closing dot makes the prefix end at a whole path part. Without it, a row whose path ends
    // in 1 would also match a path that goes on as 10.
    return !!target?.isInPlace && target.field.startsWith(`${pathTo(this.position())}.`);
  });
  /**
   * Only the active row has controls, because a long plan would be slow with all of them. They are
   * hidden while a text is edited in place, because they would cover the editor.
   */
  protected readonly isActive = computed(
    () =>
      this.plan.isEditing() &&
      !this.isEditedInPlace() &&
      (this.hasKeys() ||
        this.editing.pointed() === this.element ||
        this.editing.focus() === this.theObject().record),
  );
  /**
   * Compares record objects, not indexes, so the mark stays with its row when rows above are added
   * or removed.
   */
  protected readonly isLong = computed(() => this.longRow.row() === this.theObject().record);
  /**
   * The block calls the index practiceIndex, while positions call it practiceRowIndex. The rest of
   * the class builds on this converted form.
   */
  protected readonly position = computed(() => {
    const { sectionIndex, practiceIndex } = this.theObject();
    return { sectionIndex, practiceRowIndex: practiceIndex };
  });
  /**
   * Deleted rows count until the plan is saved, so a user who has deleted all others can delete the
   * last one too.
   */
  protected readonly isOneOfSeveral = computed(() => {
    const { sections = [] } = this.plan.plan;
    const { record } = this.theObject();
    // Looks the section up by the record it contains. If none is found, the count falls back to 0,
    // and only a second section can make the result true.
    const own = sections.find(({ practices }) => practices?.includes(record));
    return sections.length > 1 || (own?.practices?.length ?? 0) > 1;
  });
  protected readonly columns = computed((): ShownColumn[] => {
    const { columns } = this.theObject();
    // With a time column in front, page columns 0, 1 and 2 become -1, 0 and 1. Without one, the
    // page index is the record index. Writing to the plan with the unshifted index would hit the
    // wrong column.
    const shift = columns[0]?.isTime ? 1 : 0;
    return columns.map((column, index) => ({
      ...column,
      column: index - shift,
    }));
  });
  protected readonly titleText = computed(() => this.text('title', 'Practice Title', 11));
  protected readonly timeText = computed(() => this.text('duration', 'Time', 26));

  constructor() {
    effect(() => {
      const changed = this.plan.changedRow();
      // The block is read untracked, so this read doesn't make the effect run again for each new
      // layout of the same row. The comparison lets only the row that owns the changed record
      // measure its element.
      if (changed && changed === untracked(this.theObject).record) {
        this.longRow.checkHeight(changed, this.element);
      }
    });
  }

  /**
   * The field path must begin with the row's path and a dot, because isEditedInPlace recognises
   * this row's texts by that prefix. A missing title or duration is edited as an empty string.
   */
  private text(field: 'title' | 'duration', name: string, fontSize: number) {
    const row = pathTo(this.position());
    const text = this.theObject().record[field] ?? '';
    return { field: `${row}.${field}`, modified: row, name, hasLabel: true, text, fontSize };
  }

  protected firstBlock(column: number) {
    return { ...this.position(), column, noteIndex: 0 };
  }

  /**
   * A tap shows the row's controls, and the next tap hides them. With a mouse, hovering is enough.
   */
  protected takeFocus(event: Event): void {
    // Keeps the click from handlers further out, which would otherwise also react to a tap meant
    // for this row.
    event.stopPropagation();
    const { record } = this.theObject();
    const isOnButton = (event.target as Element).closest('button');
    // A tap on a button never counts as the second tap, so using a control of the focused row
    // doesn't hide the controls. Tapping a button in a row without focus gives it the focus.
    const isAgain = this.editing.focus() === record && !isOnButton;
    this.editing.focus.set(isAgain ? undefined : record);
  }

  protected async newBlock(column: number): Promise<void> {
    // Stores the typed text before the dialog takes the focus and before the plan changes.
    this.editing.updateEditing();
    const { data } = await this.overlays.open<{ heading: string }>({
      component: AddNewBlockComponent,
      cssClass: 'addNewBlock',
    });
    if (!data) return;
    // The position is read after the dialog has closed, so it is the one that holds at the time of
    // the change.
    const target = { ...this.position(), column };
    this.plan.apply({ newPracticeNote: true, target, heading: data.heading });
    // Must follow apply, since it counts the new block too. If the column then has three blocks
    // that aren't deleted, the new one is taken to be the last, at index 2.
    const noteIndex = withoutDeleted(columnAt(this.plan.plan, target)?.notes).length - 1;
    this.next.goTo({ ...target, noteIndex }, 'text');
  }

  /**
   * Returns a phrase that fits into a longer sentence. The row's label uses the default quotes,
   * and the delete question passes inBold instead. A title whose markup leaves no text counts as
   * missing and gives "this practice".
   */
  protected which(stress = (title: string) => `“${title}”`): string {
    const title = htmlToText(this.theObject().record.title);
    return title ? `the practice ${stress(title)}` : 'this practice';
  }

  protected delete(): void {
    void this.deleting.delete(this.position, {
      header: 'Delete Practice?',
      message: `Are you sure you want to delete ${this.which(inBold)}?`,
    });
  }
}
