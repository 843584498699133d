import { computed, Service, signal } from '@angular/core';
import { Subject } from 'rxjs';
import type { FieldEdit } from '../../../plan/layout/changes';
import { editsInPlace, type TextField } from './text-field';

/** The text that is being edited. */
export interface EditTarget extends TextField {
  isInPlace: boolean;
}

/** Keeps which text of the open plan is being edited, and the page's scale. */
@Service()
export class PlannerEditingService {
  /** The page's current scale. */
  readonly zoom = signal(1);
  private readonly target = signal<EditTarget | undefined>(undefined);
  readonly editing = this.target.asReadonly();
  /** Returns the text typed so far; undefined while the text is unchanged. */
  private readonly typed = signal<(() => string) | undefined>(undefined);
  readonly isTyping = computed(() => !!this.typed());
  /** Emits each text when its editing ends. */
  readonly committed = new Subject<FieldEdit>();
  /** Emits whenever the typed text changes. */
  readonly letters = new Subject<void>();
  /** The record of the row that the user has tapped to show its controls. */
  readonly focus = signal<object | undefined>(undefined);

  /**
   * The row under the mouse. Only the whole page notices when the mouse leaves the rows: Safari
   * doesn't tell a row if the button that was pressed in it is gone.
   */
  readonly pointed = signal<Element | null>(null);

  /** Ends editing, adds the text to the plan, and starts editing the next text, if any. */
  updateEditing(next?: TextField): void {
    const text = this.typedText();
    // Reset this first, because adding the text to the plan may call this function again.
    this.target.set(undefined);
    this.typed.set(undefined);
    if (text) this.committed.next(text);
    if (next) {
      if (!next.field.includes('.practices')) this.clearFocus();
      this.target.set({ ...next, isInPlace: editsInPlace(next, this.zoom(), innerWidth) });
    }
  }

  /** Returns the typed text as a change to the plan; undefined if nothing was typed. */
  typedText(): FieldEdit | undefined {
    const target = this.target();
    const read = this.typed();
    return target && read && { value: read(), field: target.field, modified: target.modified };
  }

  /** Notes that the user is typing. The text is read only when needed, not at every keystroke. */
  type(read: () => string): void {
    if (!this.typed()) this.typed.set(read);
    this.letters.next();
  }

  clearFocus(): void {
    this.focus.set(undefined);
  }
}
