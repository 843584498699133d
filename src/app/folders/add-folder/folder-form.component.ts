import { Component, effect, input, output, signal, untracked, viewChild } from '@angular/core';
import { form, FormField, maxLength } from '@angular/forms/signals';
import { BusyTextComponent } from '../../ui/fields/busy-text.component';
import { TextFieldComponent } from '../../ui/fields/text-field.component';

export interface FolderTexts {
  name: string;
  description: string;
}

/** Fields for a folder's name and description, limited to what the server can store. */
@Component({
  selector: 'app-folder-form',
  imports: [FormField, BusyTextComponent, TextFieldComponent],
  template: `
    <form novalidate (submit)="submit($event)">
      <app-text-field
        #name
        autocapitalize="sentences"
        [label]="nameLabel()"
        [formField]="folderForm.name"
      />
      <app-text-field
        autocapitalize="sentences"
        [label]="descriptionLabel()"
        [formField]="folderForm.description"
      />
      @if (problem()) {
        <p role="alert">{{ problem() }}</p>
      }
      <button type="submit" class="wide-button main" [disabled]="!canSubmit()">
        <app-busy-text [busy]="busy()">{{ button() }}</app-busy-text>
      </button>
    </form>
  `,
  styles: `
    p {
      margin-bottom: var(--space-3);
      color: var(--bad);
      font-size: var(--text-s);
    }
  `,
})
export class FolderFormComponent {
  readonly nameLabel = input('FOLDER NAME');
  readonly descriptionLabel = input('DESCRIPTION (optional)');
  readonly button = input.required<string>();
  /** Initial texts of the fields. */
  readonly texts = input<FolderTexts>();
  readonly busy = input(false);
  readonly problem = input('');
  readonly sent = output<FolderTexts>();

  private readonly nameField = viewChild.required<TextFieldComponent>('name');
  private readonly typed = signal<FolderTexts>({ name: '', description: '' });
  protected readonly folderForm = form(this.typed, (fields) => {
    maxLength(fields.name, 25, { message: 'Folder name cant be longer than 25 characters' });
    maxLength(fields.description, 50, {
      message: 'Folder description cant be longer than 50 characters',
    });
  });

  constructor() {
    effect(() => {
      const texts = this.texts();
      if (texts) untracked(() => this.typed.set({ ...texts }));
    });
  }

  focus(): void {
    this.nameField().focus();
  }

  protected canSubmit(): boolean {
    return this.folderForm().valid() && this.folderForm().dirty() && !!this.typed().name.trim();
  }

  protected submit(event: Event): void {
    event.preventDefault();
    if (this.canSubmit() && !this.busy()) this.sent.emit(this.typed());
  }
}
