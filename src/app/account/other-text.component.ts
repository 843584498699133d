import { Component, computed, input } from '@angular/core';
import type { AutoSaveForm } from './auto-save-form';

/**
 * Shows the other version of a text that was also changed elsewhere, and lets the user choose one.
 */
@Component({
  selector: 'app-other-text',
  host: { '[class.to-choose]': '!!text()' },
  template: `
    @if (text(); as text) {
      <p>Not saved yet: this text was changed elsewhere in the meantime. It now says:</p>
      <blockquote [innerHTML]="text"></blockquote>
      <button type="button" class="wide-button" (click)="form().choose(name(), true)">
        Save mine
      </button>
      <button type="button" class="wide-button" (click)="form().choose(name(), false)">
        Use this one
      </button>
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
export class OtherTextComponent {
  readonly form = input.required<Pick<AutoSaveForm<object>, 'others' | 'choose'>>();
  readonly name = input.required<string>();

  protected readonly text = computed(() => this.form().others()[this.name()] as string | undefined);
}
