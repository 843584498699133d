import { Component, computed, input } from '@angular/core';
import type { ValidationError } from '@angular/forms/signals';

/**
 * Error messages below a field. They appear while the user is typing, but screen readers read them
 * out only when the user has left the field.
 */
@Component({
  selector: 'app-field-messages',
  host: { 'aria-live': 'polite' },
  template: `
    @if (typing()) {
      @for (text of texts(); track text) {
        <span aria-live="off">{{ text }}</span>
      }
    } @else {
      @for (text of texts(); track text) {
        <span>{{ text }}</span>
      }
    }
  `,
  styles: `
    /* Always one line high, so that nothing moves when a message appears. */
    :host {
      display: block;
      min-height: calc(var(--text-xs) * var(--leading));
      margin: 2px 0 var(--space-2);
      color: var(--bad);
      font-size: var(--text-xs);
    }

    span {
      display: block;
    }
  `,
})
export class FieldMessagesComponent {
  readonly errors = input.required<readonly ValidationError.WithOptionalFieldTree[]>();
  /** Whether the user has changed or left the field. */
  readonly used = input.required<boolean>();
  /** Whether the user has changed the field and is still in it. */
  readonly typing = input(false);

  protected readonly texts = computed(() => (this.used() ? messagesOf(this.errors()) : []));
}

export function messagesOf(errors: readonly { message?: string }[]): string[] {
  return errors.flatMap(({ message }) => message ?? []);
}
