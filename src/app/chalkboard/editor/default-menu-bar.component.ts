import {
  afterRenderEffect,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  output,
} from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import type { ChalkTool } from '../catalogue/chalk-tool';
import { isTurnable } from '../tools/equipment';
import { drawingToolOf } from '../tools/tool-list';
import { ColourBarComponent } from './colour-bar.component';
import { HistoryService } from './history.service';
import { LatePictureDirective } from './late-picture.directive';
import { ObjectEditsService } from './object-edits.service';
import { OptionsBarComponent } from './options-bar.component';
import { RotatePadComponent } from './rotate-pad.component';
import { latinLetterOf } from './sheet-keys';
import { TipBubbleComponent } from './tip-bubble.component';
import { ToolSettingsService } from './tool-settings.service';
import { ToolStripComponent } from './tool-strip.component';
import { ToolbarService } from './toolbar.service';

/** The editor's toolbar: tool sets, their groups and tools, and the settings of the active tool. */
@Component({
  selector: 'lib-default-menu-bar',
  imports: [
    LatePictureDirective,
    ColourBarComponent,
    IconComponent,
    OptionsBarComponent,
    RotatePadComponent,
    TipBubbleComponent,
    ToolStripComponent,
  ],
  providers: [ToolbarService, ToolSettingsService],
  host: {
    '[class.panning]': 'toolbar.canPan()',
    '(document:keydown.backspace)': 'backspace($event)',
    '(document:keydown.delete)': 'backspace($event)',
    '(document:keydown)': 'goBack($event)',
    '(document:focusin)': 'noteUse($event)',
    // In Safari, a pressed button doesn't take the focus.
    '(document:click)': 'noteUse($event)',
  },
  templateUrl: './default-menu-bar.component.html',
  styleUrl: './default-menu-bar.component.scss',
})
export class DefaultMenuBarComponent {
  protected readonly toolbar = inject(ToolbarService);
  protected readonly history = inject(HistoryService);
  private readonly edits = inject(ObjectEditsService);
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  readonly sportName = input('');
  /** Emits when a tool was chosen by keyboard, so that the editor can focus the sheet. */
  readonly toolTaken = output();
  /** Whether the user has pressed or focused something in the toolbar last. */
  private isUsed = false;

  protected readonly sets = [
    { key: 'freehand', label: 'Free Hand' },
    { key: 'linesShapes', label: 'Lines/Shapes', icon: 'fal-sort-shapes-up-alt' },
    { key: 'equipment', label: 'Equipment', icon: 'fal-cubes' },
    { key: 'text', label: 'Text', icon: 'fal-font-case' },
  ] as const;
  /** Whether to show "Done", which leads from a tool chosen here back to the tool sets. */
  protected readonly isDoneShown = computed(() => {
    const set = this.toolbar.toolSet();
    return (
      this.toolbar.inUse()?.origin === 'chosen' && (set === 'linesShapes' || set === 'equipment')
    );
  });

  protected readonly canTurn = computed(() => {
    const tool = this.toolbar.selectedTool();
    return !!tool && isTurnable(tool);
  });

  /** The tools of the open group, as long as none of them is chosen. */
  protected readonly openOptions = computed(() =>
    this.toolbar.selectedTool() ? undefined : this.toolbar.openGroup()?.options,
  );

  constructor() {
    effect(() => (this.toolbar.sportName = this.sportName()));
    afterRenderEffect(() => {
      const tool = this.toolbar.selectedTool();
      const isFocusFree = document.activeElement?.contains(this.host);
      if (tool && this.isUsed && isFocusFree) this.handFocusOn(tool);
    });
  }

  protected noteUse({ target }: Event): void {
    this.isUsed = this.host.contains(target as Node);
  }

  /** Moves the focus to the sheet, or to the text field, because the pressed button is gone. */
  private handFocusOn(tool: ChalkTool): void {
    if (drawingToolOf(tool)?.settings.includes('text') === false) {
      this.toolTaken.emit();
      return;
    }
    const tip = this.toolbar.toolTip();
    this.host.querySelector('textarea')?.focus({ preventScroll: true });
    // Focusing the field hides the tip. Show it again, since the user hasn't read it yet.
    this.toolbar.toolTip.set(tip);
  }

  protected backspace(event: Event): void {
    if (isMeantElsewhere(event) || this.toolbar.selectedTool()?.id === 'text') return;
    this.edits.deleteSeletion();
  }

  /** Handles Ctrl+Z for undo, and Ctrl+Shift+Z or Ctrl+Y for redo. */
  protected goBack(event: KeyboardEvent): void {
    const key = latinLetterOf(event);
    if (!(event.ctrlKey || event.metaKey) || !['z', 'y'].includes(key) || isMeantElsewhere(event))
      return;
    event.preventDefault();
    if (this.toolbar.canPan()) return;
    if (key === 'y' || event.shiftKey) this.history.redo();
    else this.history.undo();
  }
}

/** Returns whether a key belongs to a text field, or to an overlay such as a question. */
const isMeantElsewhere = (event: Event): boolean =>
  !!(event.target as Element).closest(
    'input:not([type=range]), textarea, [contenteditable], ion-alert, ion-loading, ion-popover',
  );
