/*
 * Lets the user type a text for the sheet and confirm it with a button. Each change of the box
 * goes through the settings service to the tool in use, whose text setting comes back as the value
 * shown. The button hands over the whole text instead, which also ends editing.
 */
import { afterNextRender, Component, DestroyRef, inject, viewChild } from '@angular/core';
import { TextBoxComponent } from '../../ui/fields/text-box.component';
import { IconComponent } from '../../ui/icon/icon.component';
import { ChalkCanvasService } from './chalk-canvas.service';
import { ToolSettingsService } from './tool-settings.service';
import { ToolbarService } from './toolbar.service';

/** The field for typing a text of the sheet. */
@Component({
  selector: 'lib-text-entry',
  imports: [IconComponent, TextBoxComponent],
  template: `
    <app-text-box
      #field
      label="Text"
      hint="Type your text..."
      [value]="toolbar.inUse()?.settings.text ?? ''"
      (focusin)="toolbar.toolTip.set('')"
      (valueChange)="toolbar.toolTip.set(''); settings.typeText($event)"
    />
    <button
      type="button"
      class="bare-button"
      aria-label="Confirm the text"
      (click)="settings.createEditText(field.value())"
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
      padding: var(--space-2) 0;
    }

    app-text-box {
      --text-box-height: 120px;

      flex: 1;
      /* There are no error messages below the field. */
      margin-bottom: calc(-2px - var(--text-xs) * var(--leading) - var(--space-2));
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
  /**
   * Reading a required view child before the view exists throws, so the field is touched in the
   * render callback and not in the constructor body.
   */
  private readonly field = viewChild.required(TextBoxComponent);

  constructor() {
    // Focus the field only for an existing text: for a new one, the focus would hide the tip.
    afterNextRender(() => {
      // While the canvas itself is being typed on, the focus stays where it is.
      const isTypedOnSheet = this.controller.canvas?.isTyping;
      const isEdited = this.toolbar.isEditing();
      if (isEdited && !isTypedOnSheet) this.field().focus();
    });
    // Read at creation, because each typed change overwrites this setting; read on destruction, it
    // would already be the new text.
    const before = this.toolbar.inUse()?.settings.text;
    inject(DestroyRef).onDestroy(() => this.settings.endTyping(before));
  }
}
