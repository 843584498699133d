import {
  afterNextRender,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  viewChild,
} from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { ChalkCanvasService } from './chalk-canvas.service';
import { ToolSettingsService } from './tool-settings.service';
import { ToolbarService } from './toolbar.service';

/** The field for typing a text of the sheet. */
@Component({
  selector: 'lib-text-entry',
  imports: [IconComponent],
  template: `
    <textarea
      #field
      rows="1"
      placeholder="Type your text..."
      aria-label="Text"
      autocapitalize="sentences"
      autocorrect="on"
      spellcheck="true"
      [value]="toolbar.inUse()?.settings.text ?? ''"
      (focus)="toolbar.toolTip.set('')"
      (input)="toolbar.toolTip.set(''); settings.typeText(field.value)"
    ></textarea>
    <button
      type="button"
      class="bare-button"
      aria-label="Confirm the text"
      (click)="settings.createEditText(field.value)"
    >
      <app-icon name="fal-check" />
    </button>
  `,
  styles: `
    :host {
      display: flex;
      min-width: 0;
      flex: 1;
      align-items: center;
      gap: var(--space-2);
    }

    textarea {
      flex: 1;
      min-width: 0;
      max-height: 120px;
      padding: var(--space-2) var(--space-3);
      border: 1px solid var(--line-strong);
      border-radius: var(--corner);
      background: var(--card);
      color: var(--ink);
      overflow-wrap: anywhere;
      field-sizing: content;
      resize: none;
    }

    app-icon {
      color: var(--brand-text);
      font-size: 28px;
    }
  `,
})
export class TextEntryComponent {
  protected readonly toolbar = inject(ToolbarService);
  protected readonly settings = inject(ToolSettingsService);
  private readonly controller = inject(ChalkCanvasService);
  private readonly field = viewChild.required<ElementRef<HTMLTextAreaElement>>('field');

  constructor() {
    // Focus the field only for an existing text: for a new one, the focus would hide the tip.
    afterNextRender(() => {
      const isTypedOnSheet = this.controller.canvas?.isTyping;
      const isEdited = this.toolbar.isEditing();
      if (isEdited && !isTypedOnSheet) this.field().nativeElement.focus();
    });
    const before = this.toolbar.inUse()?.settings.text;
    inject(DestroyRef).onDestroy(() => this.settings.endTyping(before));
  }
}
