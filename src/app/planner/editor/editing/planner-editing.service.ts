import { computed, Service, signal } from '@angular/core';
import { Subject } from 'rxjs';
import type { FieldEdit } from '../../../plan/layout/changes';
import { editsInPlace, type TextField } from './text-field';

/** The text that is being edited. */
export interface EditTarget extends TextField {
  isInPlace: boolean;
}

/** What is being edited on the open plan's page, and how large the page is drawn. */
@Service()
export class PlannerEditingService {
  /** The scale at which the page is drawn at this moment. */
  readonly zoom = signal(1);
  private readonly target = signal<EditTarget | undefined>(undefined);
  readonly editing = this.target.asReadonly();
  /** Tells the text as typed so far; nothing while the stored one stands. */
  private readonly typed = signal<(() => string) | undefined>(undefined);
  readonly isTyping = computed(() => !!this.typed());
  /** Texts that are ready for the plan. */
  readonly committed = new Subject<FieldEdit>();
  /** A letter has come or gone. */
  readonly letters = new Subject<void>();
  /** The record of the row whose controls a tap has brought up. */
  readonly focus = signal<object | undefined>(undefined);

  /** Ends the edit in progress, whose text goes to the plan, and starts the next one, if any. */
  updateEditing(next?: TextField): void {
    const text = this.typedText();
    // First, since the plan's answer to a new text may end the edit once more.
    this.target.set(undefined);
    this.typed.set(undefined);
    if (text) this.committed.next(text);
    if (next) {
      if (!next.field.includes('.practices')) this.clearFocus();
      this.target.set({ ...next, isInPlace: editsInPlace(next, this.zoom(), innerWidth) });
    }
  }

  /** The text as it would go to the plan now; nothing while the stored one stands. */
  typedText(): FieldEdit | undefined {
    const target = this.target();
    const read = this.typed();
    return target && read && { value: read(), field: target.field, modified: target.modified };
  }

  /** The user has typed; the text is read when it is wanted, not at every key. */
  type(read: () => string): void {
    if (!this.typed()) this.typed.set(read);
    this.letters.next();
  }

  clearFocus(): void {
    this.focus.set(undefined);
  }
}
