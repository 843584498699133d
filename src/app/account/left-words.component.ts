/*
 * Offers a text from an earlier visit next to the field it was written in, and leaves the choice
 * to the user. The text is looked up in the form's offers by the field's name. Either button drops
 * the offer from the form; the first one emits the text beforehand.
 */
import { Component, computed, input, output } from '@angular/core';
import { SanitiseTextPipe } from '../ui/pipes/sanitise-text.pipe';
import type { KeptForm } from './kept-form';

/** Stands beside a field: words of an earlier visit that are not to replace its text unasked. */
@Component({
  selector: 'app-left-words',
  imports: [SanitiseTextPipe],
  template: `
    @if (words(); as words) {
      <p>You wrote this here earlier, and it was not saved:</p>
      <blockquote [innerHTML]="words | sanitiseText"></blockquote>
      <button type="button" class="wide-button" (click)="taken.emit(words); drop()">Use it</button>
      <button type="button" class="wide-button" (click)="drop()">Throw it away</button>
    }
  `,
  styles: `
    :host:not(:empty) {
      display: block;
      margin: var(--space-2) 0;
    }

    p {
      color: var(--ink-quiet);
      font-size: var(--text-s);
    }

    blockquote {
      margin: var(--space-2) 0;
      padding-left: var(--space-3);
      border-left: 3px solid var(--action);
      overflow-wrap: anywhere;
    }

    button {
      display: inline-flex;
      width: auto;
      min-height: var(--target);
      margin-right: var(--space-2);
      padding: 0 var(--space-4);
    }
  `,
})
export class LeftWordsComponent {
  readonly form = input.required<Pick<KeptForm<object>, 'offered' | 'drop'>>();
  readonly name = input.required<string>();
  /**
   * The parent has to put the text into the field itself, as nothing here writes to it.
   */
  readonly taken = output<string>();

  /**
   * Undefined or empty if nothing is offered for this field, and then the template shows nothing.
   */
  protected readonly words = computed(
    () => (this.form().offered() as Record<string, string>)[this.name()],
  );

  protected drop(): void {
    this.form().drop(this.name());
  }
}
