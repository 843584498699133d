/*
 * Applies each setting twice: to the tool in use, so that the next object gets it, and through the
 * edits service to what is already on the sheet. Settings with a popover wait for the user's
 * choice first and change nothing if there is none. The toolbar's signals say which tool, colour
 * type and selection are current, so they are read again after a wait where the outcome depends on
 * them.
 */
import { inject, Injectable } from '@angular/core';
import { type EndCapChoice, endCapOf } from '../board/end-caps';
import type { ChalkTool } from '../catalogue/chalk-tool';
import { defaultColors } from '../catalogue/colours';
import { strokeKindOf } from '../catalogue/line-tools';
import { chalkToolSets } from '../catalogue/tool-sets';
import { ChalkCanvasService } from './chalk-canvas.service';
import { ObjectEditsService, type Order } from './object-edits.service';
import { ChangeEndCapComponent } from './popovers/change-end-cap.component';
import { LineTypeComponent } from './popovers/line-type.component';
import { ObjectOrderComponent } from './popovers/object-order.component';
import { PickColourComponent } from './popovers/pick-colour.component';
import { ChalkPopoversService } from './popovers/popovers.service';
import { StrokeWidthComponent } from './popovers/stroke-width.component';
import { ToolbarService } from './toolbar.service';

/** Changes the settings of the active tool and of the selected object. */
@Injectable()
export class ToolSettingsService {
  private readonly controller = inject(ChalkCanvasService);
  private readonly toolbar = inject(ToolbarService);
  private readonly edits = inject(ObjectEditsService);
  private readonly popovers = inject(ChalkPopoversService);

  async pickColour(event: Event): Promise<void> {
    event.stopPropagation();
    const inUse = this.toolbar.inUse();
    if (!inUse) return;
    const { stroke, fill } = inUse.settings;
    const isStroke = this.toolbar.colorType() === 'stroke';
    // A missing stroke is shown as the first default colour, a missing fill as null, meaning no
    // colour.
    const current = isStroke ? stroke || defaultColors[0] : fill || null;
    const choice = await this.popovers.ask<string | null>(
      PickColourComponent,
      event,
      { current, colours: defaultColors },
      'chalkColourPicker',
    );
    // Null is a real choice here, no colour, so only undefined counts as no answer.
    if (choice !== undefined) this.setColor(choice);
  }

  setColor(colour: string | null): void {
    const tool = this.toolbar.selectedTool();
    if (!tool) return;
    const isStroke = this.toolbar.colorType() === 'stroke';
    // Only areas can be drawn without a colour.
    if (!colour && tool.classCat !== 'area' && !this.toolbar.currentSelection()) return;
    // Fabric paints texts in their fill colour.
    const isText = tool.classCat === 'text';
    // Both are set for a text, so its visible colour and its stroke setting agree.
    if (isText && isStroke) this.toolbar.changeTool({ stroke: colour, fill: colour });
    else this.toolbar.changeTool(isStroke ? { stroke: colour } : { fill: colour });
    // For a text this passes false even in stroke mode, so that the edit is treated as one of the
    // fill.
    this.edits.setColor(colour, isStroke && !isText);
  }

  async changeStrokeWidth(event: Event): Promise<void> {
    const strokeWidth = await this.popovers.ask<number>(
      StrokeWidthComponent,
      event,
      {},
      'strokeWidthPop',
    );
    // The tool is checked after the wait, as it may have been put away while the popover was open.
    if (!strokeWidth || !this.toolbar.selectedTool()) return;
    this.toolbar.changeTool({ strokeWidth });
    this.edits.setBrushWidth(strokeWidth);
  }

  async changeEndCap(event: Event): Promise<void> {
    const sport = this.toolbar.sportName;
    const choice = await this.popovers.ask<EndCapChoice>(
      ChangeEndCapComponent,
      event,
      { sport },
      'changeEndCapPop',
    );
    if (!choice || !this.toolbar.selectedTool()) return;
    this.toolbar.changeTool({ endCap: endCapOf(choice) });
    this.edits.setEndCap(choice);
  }

  async changeLineType(event: Event): Promise<void> {
    // Relies on the catalogue order: the first group of sub-options holds the straight lines, the
    // second the curved ones.
    const [straight, curved] = chalkToolSets
      .filter(({ toolSet }) => toolSet === 'linesShapes')
      .flatMap(({ subOptions = [] }) => subOptions);
    // Judged by the tool's id; without a tool, the curved options are offered.
    const isStraight = this.toolbar.selectedTool()?.id.includes('straight');
    const choice = await this.popovers.ask<ChalkTool>(
      LineTypeComponent,
      event,
      { lineOptions: (isStraight ? straight : curved).options },
      'changeLineTypePop',
    );
    const inUse = this.toolbar.inUse();
    if (!choice || !inUse) return;
    // A selected line is changed itself. Otherwise the chosen tool replaces the current one and
    // keeps its settings, such as width and colour.
    if (this.toolbar.currentSelection()) this.edits.setLineType(strokeKindOf(choice.id));
    else this.controller.useTool({ ...inUse, tool: choice });
  }

  async order(event: Event): Promise<void> {
    const choice = await this.popovers.ask<Order>(ObjectOrderComponent, event, {
      ...this.toolbar.ordering(),
    });
    if (!choice) return;
    this.edits.setOrder(choice);
    // The move may have changed which further moves are possible, so the ordering is read afresh.
    this.toolbar.ordering.set(this.edits.getOrdering());
  }

  updateOpacity(value: number): void {
    if (!this.toolbar.selectedTool()) return;
    // The slider must follow when the next object has the value that this one had before.
    this.toolbar.opacity.set(value);
    // The slider runs from 0 to 100, the setting from 0 to 1: 35 becomes 0.35.
    this.toolbar.changeTool({ opacity: value / 100 });
    this.edits.setOpacity(value / 100);
  }

  setDirection(angle: number): void {
    const inUse = this.toolbar.inUse();
    // An angle equal to the present one stops here, so it causes no edit.
    if (!inUse || inUse.settings.angle === angle) return;
    this.toolbar.changeTool({ angle });
    this.edits.setDirection(angle);
  }

  typeText(text: string): void {
    this.toolbar.changeTool({ text });
    this.edits.typeText(text);
  }

  endTyping(before: string | undefined): void {
    this.edits.endTyping(before);
  }

  createEditText(text: string): void {
    // The final text is written first, while editing is still on; only then is the tool left.
    this.edits.updateTextSeletion(text);
    this.toolbar.isEditing.set(false);
    this.edits.leaveTool();
  }

  setFontSize(text: string): void {
    // The size arrives as a string, so "24" becomes 24. Undefined takes the place of the text, as
    // only the size is given.
    this.edits.updateTextSeletion(undefined, Number(text));
  }
}
