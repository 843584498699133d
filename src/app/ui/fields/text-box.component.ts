import {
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
import { ToastService } from '../../core/toast.service';
import { isPictureAlone } from '../pasted-picture';
import { FieldMessagesComponent, messagesOf } from './field-messages.component';

let count = 0;

/**
 * Text field of several lines for `[formField]`, which grows with its text. Its content, such as a
 * send button, is placed at the end of the last line.
 */
@Component({
  selector: 'app-text-box',
  imports: [FieldMessagesComponent],
  host: { '[class.wrong]': 'isWrong()' },
  template: `
    @if (showLabel()) {
      <label [for]="id">{{ label() }}</label>
    }
    <div class="box">
      <div class="growing" [attr.data-text]="value() + ' '">
        <textarea
          #box
          [id]="id"
          [rows]="rows()"
          [value]="value()"
          [placeholder]="hint()"
          [attr.aria-label]="showLabel() ? null : label()"
          [attr.aria-invalid]="isWrong()"
          [attr.aria-describedby]="typing() ? null : id + '-messages'"
          autocapitalize="sentences"
          (input)="typing.set(box.matches(':focus')); value.set(box.value)"
          (change)="value.set(box.value)"
          (blur)="typing.set(false); touch.emit()"
          (paste)="explainPicture($event)"
        ></textarea>
      </div>
      <ng-content />
    </div>
    <app-field-messages
      [id]="id + '-messages'"
      [errors]="errors()"
      [used]="touched() || dirty()"
      [typing]="typing()"
    />
  `,
  styleUrls: ['./field-box.scss', './text-box.component.scss'],
})
export class TextBoxComponent implements FormValueControl<string> {
  readonly label = input.required<string>();
  /** If false, only screen readers get the label. */
  readonly showLabel = input(false);
  /**
   * Placeholder of the field. If the input were called `placeholder`, the outer element would have
   * that attribute, too.
   */
  readonly hint = input('');
  /** Message after an attempt to paste a picture. */
  readonly pictureHint = input('Only text can be pasted here');
  /** Minimum number of lines. */
  readonly rows = input(1);

  // Bound by the form.
  readonly value = model('');
  readonly touched = input(false);
  readonly dirty = input(false);
  readonly errors = input<readonly ValidationError.WithOptionalFieldTree[]>([]);
  readonly touch = output<void>();

  protected readonly id = `text-box-${++count}`;
  protected readonly typing = signal(false);
  protected readonly isWrong = computed(
    () => (this.touched() || this.dirty()) && messagesOf(this.errors()).length > 0,
  );
  private readonly toasts = inject(ToastService);
  private readonly box = viewChild.required<ElementRef<HTMLTextAreaElement>>('box');

  /** Browsers ignore a picture that is pasted into a plain field. */
  protected explainPicture({ clipboardData }: ClipboardEvent): void {
    if (isPictureAlone(clipboardData)) void this.toasts.presentToast(this.pictureHint());
  }

  focus(options?: FocusOptions): void {
    this.box().nativeElement.focus(options);
  }
}
