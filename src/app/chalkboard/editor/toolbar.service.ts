/*
 * Holds what the toolbar shows and keeps it in step with the canvas service. Choices in the bar go
 * from set to group to tool and are passed on to the canvas service; its subjects report back
 * tools, mouse presses and selections, which update the signals here. The tool in use lives in the
 * canvas service alone and is only exposed here. Tips are shared state too: a press on the sheet
 * clears them, and a tip appears once per toolbar.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type {
  ChalkTool,
  ChalkToolGroup,
  ToolInUse,
  ToolSetName,
  ToolSettings,
} from '../catalogue/chalk-tool';
import { chalkToolSets, toolGroupsForSport } from '../catalogue/tool-sets';
import type { Setting } from '../tools/drawing-tool';
import { drawingToolOf } from '../tools/tool-list';
import { ChalkCanvasService, type ChalkObject } from './chalk-canvas.service';
import { ObjectEditsService, type Ordering } from './object-edits.service';

/** The state of the toolbar: the open set, group and tool. Each editor has its own. */
@Injectable()
export class ToolbarService {
  private readonly controller = inject(ChalkCanvasService);
  private readonly edits = inject(ObjectEditsService);

  sportName = '';
  readonly toolSet = signal<ToolSetName | ''>('');
  /** Tool groups of the open set. */
  readonly lineSetOptions = signal<readonly ChalkToolGroup[]>([]);
  readonly openGroup = signal<ChalkToolGroup | undefined>(undefined);
  readonly inUse = this.controller.inUse;
  readonly selectedTool = computed(() => this.inUse()?.tool);
  /** Whether the selected text is being edited. */
  readonly isEditing = signal(false);
  readonly currentSelection = signal<ChalkObject | undefined>(undefined);
  readonly ordering = signal<Ordering | undefined>(undefined);
  readonly toolTip = signal('');
  readonly showColours = signal(false);
  readonly colorType = signal<'stroke' | 'fill'>('stroke');
  readonly canPan = this.controller.canPan.asReadonly();
  /** Position of the opacity slider, 0 to 100. */
  readonly opacity = signal(100);
  /**
   * Belongs to this instance, so a new editor shows its tips again.
   */
  private readonly shownTips = new Set<string>();

  constructor() {
    // Starts from the closed state, which also clears the tool set, tool and selected object of
    // the canvas service.
    this.done();
    const { controller } = this;
    controller.selectedToolSubject
      .pipe(takeUntilDestroyed())
      .subscribe((tool) => this.followTool(tool));
    // The presses of a double click end editing here first; the double click that follows then
    // turns it on.
    controller.mouseDownSubject.pipe(takeUntilDestroyed()).subscribe(() => {
      this.toolTip.set('');
      this.isEditing.set(false);
    });
    controller.mouseDoubleClickSubject.pipe(takeUntilDestroyed()).subscribe((press) => {
      // Compares the tool's title, not its id, so a changed title in the catalogue would stop
      // texts from being edited.
      if (press && this.selectedTool()?.title === 'Text') this.isEditing.set(true);
    });
    controller.selectedObjectSubject.pipe(takeUntilDestroyed()).subscribe((object) => {
      // Skipped when the selection is cleared, so the last ordering stays until another object is
      // selected.
      if (object) this.ordering.set(this.edits.getOrdering(object));
      this.currentSelection.set(object);
    });
  }

  private followTool(inUse: ToolInUse | undefined): void {
    // Without a tool, nothing is selected either, so disable the buttons for objects.
    if (!inUse) {
      this.currentSelection.set(undefined);
      this.isEditing.set(false);
    }
    const hasTip = !!this.toolTip();
    const classCat = inUse?.tool.classCat;
    // Turns 0.4 into 40. An opacity of 0 is kept; only an absent one counts as 1 and puts the
    // slider at 100.
    this.opacity.set(100 * (inUse?.settings.opacity ?? 1));
    // For an area, the colours stay hidden if a tip is showing when the tool arrives. Clearing the
    // tip later doesn't by itself bring them up.
    const isColoured =
      classCat === 'line' ||
      classCat === 'freeHand' ||
      classCat === 'text' ||
      (classCat === 'area' && !hasTip);
    this.showColours.set(isColoured);
    // Each coloured tool starts with its stroke colour. When the tool is put away, the text and
    // freehand sets close with it, while other sets stay open.
    if (isColoured) this.colorType.set('stroke');
    else if (!inUse && ['text', 'freehand'].includes(this.toolSet())) this.toolSet.set('');
  }

  changeTool(settings: ToolSettings): void {
    this.controller.changeTool(settings);
  }

  /** Returns whether the active tool has a setting. */
  has(setting: Setting): boolean {
    return !!drawingToolOf(this.selectedTool())?.settings.includes(setting);
  }

  setToolSet(key: ToolSetName): void {
    this.controller.toolSet = key;
    this.toolSet.set(key);
    const set = chalkToolSets.find(({ toolSet }) => toolSet === key);
    if (!set) return;
    if (set.tool) {
      this.selectTool(set.tool);
      // Comes after the selection, because a set with a tool of its own needs no tool held ready.
      this.controller.probableTool = undefined;
      return;
    }
    const groups = toolGroupsForSport(set, this.sportName);
    this.lineSetOptions.set(groups);
    this.toolTip.set('');
    this.checkToolTip(set.toolTip);
    // Holds the first line tool ready before the user has picked one; this needs a first group
    // with at least one option.
    this.controller.probableTool = key === 'linesShapes' ? groups[0].options[0] : undefined;
  }

  showSubOptions(group: ChalkToolGroup): void {
    this.toolTip.set('');
    this.openGroup.set(group);
    const [first, ...others] = group.options;
    this.controller.probableTool = first;
    // A group with a single tool offers no choice, so that tool is selected at once.
    if (!others.length) this.selectTool(first);
  }

  selectTool(tool: ChalkTool): void {
    // The old selection goes before the new tool is set, so the tool doesn't start with an object
    // still selected.
    this.controller.clearSelection();
    this.controller.selectedTool = tool;
    if (tool.toolTip) this.checkToolTip(tool.toolTip);
  }

  /** Shows a tip, unless it was shown before. */
  private checkToolTip(tip: string): void {
    if (this.shownTips.has(tip)) return;
    this.shownTips.add(tip);
    this.toolTip.set(tip);
  }

  /** Closes the open tool, group and set. */
  done(): void {
    this.lineSetOptions.set([]);
    this.openGroup.set(undefined);
    this.toolSet.set('');
    this.toolTip.set('');
    this.controller.toolSet = '';
    this.controller.selectedTool = undefined;
    this.controller.selectedObject = undefined;
  }

  /** Switches between drawing and panning. */
  changeMouse(): void {
    this.controller.changeMouse();
  }
}
