/*
 * Derives what the options bar shows from the state of the toolbar service. The computed signals
 * follow the tool in use, its settings and the current selection, so the bar holds no state of its
 * own to keep in step.
 */
import { Component, computed, inject } from '@angular/core';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';
import { pictureOfEndCap } from './end-cap-pictures';
import { LatePictureDirective } from './late-picture.directive';
import { ObjectEditsService } from './object-edits.service';
import { TextEntryComponent } from './text-entry.component';
import { ToolSettingsService } from './tool-settings.service';
import { ToolbarService } from './toolbar.service';

/** Settings of the active tool, and actions for the selected object. */
@Component({
  selector: 'lib-options-bar',
  imports: [LatePictureDirective, IconComponent, TextEntryComponent],
  templateUrl: './options-bar.component.html',
  styleUrl: './options-bar.component.scss',
})
export class OptionsBarComponent {
  protected readonly toolbar = inject(ToolbarService);
  protected readonly settings = inject(ToolSettingsService);
  protected readonly edits = inject(ObjectEditsService);

  protected readonly tool = this.toolbar.selectedTool;
  protected readonly set = computed(() => this.toolbar.inUse()?.settings);
  /**
   * A chosen text tool is enough, but with any other origin, such as a selected text, editing must
   * have begun. `isText` is true only if `inUse` exists, which makes reading its origin safe.
   */
  protected readonly isTyping = computed(() => {
    const inUse = this.toolbar.inUse();
    const isText = inUse?.tool.classCat === 'text';
    return isText && (inUse.origin === 'chosen' || this.toolbar.isEditing());
  });
  protected readonly endCap = computed(() => pictureOfEndCap(this.set()?.endCap));
  protected readonly hasSelection = computed(() => !!this.toolbar.currentSelection());
  /**
   * One possible direction is enough; an object that can go neither forward nor back can't be
   * reordered.
   */
  protected readonly canOrder = computed(() => {
    const ordering = this.toolbar.ordering();
    return this.hasSelection() && !!(ordering?.canGoForward || ordering?.canGoBack);
  });

  /**
   * The cast bypasses the type check, so a misspelt name still compiles.
   */
  protected iconOf(name: string): IconName {
    return `fal-${name}` as IconName;
  }
}
