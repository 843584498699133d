import {
  ApplicationRef,
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import type { FormValueControl, ValidationError } from '@angular/forms/signals';
import { IconComponent } from '../icon/icon.component';
import { FieldMessagesComponent, messagesOf } from './field-messages.component';

let count = 0;

/**
 * Text field of one line for `[formField]`, with its label above and its messages below. Messages
 * appear once the user has changed or left the field. Passwords get a button that shows them.
 */
@Component({
  selector: 'app-text-field',
  imports: [FieldMessagesComponent, IconComponent],
  host: { '[class.wrong]': 'isWrong()' },
  template: `
    <label [for]="id">{{ label() }}</label>
    <div class="box">
      <input
        #box
        [id]="id"
        [attr.name]="plainName()"
        [type]="shown() || type() === 'secret' ? 'text' : type()"
        [class.masked]="type() === 'secret' && !shown()"
        [value]="value()"
        [placeholder]="hint()"
        [attr.autocomplete]="autocomplete()"
        [attr.autocapitalize]="autocapitalize()"
        [attr.autocorrect]="secret() ? 'off' : null"
        [attr.aria-invalid]="isWrong()"
        [attr.aria-required]="required()"
        [attr.aria-describedby]="typing() ? null : id + '-messages'"
        spellcheck="false"
        (input)="typing.set(box.matches(':focus')); value.set(box.value)"
        (change)="value.set(box.value)"
        (keydown.enter)="typing.set(false); app.tick()"
        (blur)="typing.set(false); touch.emit()"
      />
      <ng-content />
      @if (clearing() && value()) {
        <button
          type="button"
          class="bare-button"
          [attr.aria-label]="clearing()"
          (click)="value.set(''); box.focus()"
        >
          <app-icon name="far-times" />
        </button>
      }
      @if (secret(); as secret) {
        <button
          type="button"
          class="bare-button"
          [attr.aria-label]="(shown() ? 'Hide ' : 'Show ') + secret"
          [attr.aria-controls]="id"
          (click)="shown.set(!shown())"
        >
          <app-icon [name]="shown() ? 'far-eye-slash' : 'far-eye'" />
        </button>
      }
    </div>
    <app-field-messages
      [id]="id + '-messages'"
      [errors]="errors()"
      [used]="touched() || dirty()"
      [typing]="typing()"
    />
  `,
  styleUrls: ['./field-box.scss', './text-field.component.scss'],
})
export class TextFieldComponent implements FormValueControl<string> {
  readonly label = input.required<string>();
  /** Placeholder of the field. */
  readonly hint = input('');
  /** A "secret" is hidden like a password, but browsers don't offer the account's password there. */
  readonly type = input<'text' | 'email' | 'password' | 'tel' | 'secret'>('text');
  readonly autocomplete = input('off');
  readonly autocapitalize = input('none');
  /** Name of the button that clears the field; without it there is no button. */
  readonly clearing = input('');

  // Bound by the form.
  readonly value = model('');
  readonly name = input('');
  readonly required = input(false);
  readonly touched = input(false);
  readonly dirty = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touch = output<void>();

  /**
   * Updates the page when Enter is pressed: a form is only sent if its button is enabled, and the
   * last letter may just have made the form valid.
   */
  protected readonly app = inject(ApplicationRef);
  protected readonly id = `text-field-${++count}`;
  protected readonly shown = signal(false);
  /** What the button with the eye shows; empty for fields without one. */
  protected readonly secret = computed(
    () => ({ password: 'password', secret: 'text' })[this.type() as string],
  );
  protected readonly typing = signal(false);
  protected readonly isWrong = computed(
    () => (this.touched() || this.dirty()) && messagesOf(this.errors()).length > 0,
  );
  /** Name of the field without the form's prefix, as password managers expect it. */
  protected readonly plainName = computed(() => this.name().split('.').at(-1) || null);
  private readonly box = viewChild.required<ElementRef<HTMLInputElement>>('box');

  focus(options?: FocusOptions): void {
    this.box().nativeElement.focus(options);
  }
}
