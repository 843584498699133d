import { endCapOf } from '../board/end-caps';
import type { ChalkTool, ToolSettings } from '../catalogue/chalk-tool';
import { isTurnable } from '../tools/equipment';

/** Colours and thickness for the next object, shared by all tools. */
export interface Pens {
  readonly selectedThickness: number;
  /** Never "no colour", because lines would be invisible. */
  readonly strokeColor: string;
  readonly fillColor: string | null | undefined;
  readonly textColor: string | null | undefined;
}

/**
 * Returns whether the outline is left out. Only a filled area can do without it; anything else
 * would be invisible.
 */
export const hasNoOutline = ({ classCat }: ChalkTool, { fill, stroke }: ToolSettings): boolean =>
  classCat === 'area' && stroke === null && !!fill;

/** Completes a tool's settings with defaults and the current colours. */
export function readySettings(tool: ChalkTool, given: ToolSettings, pens: Pens): ToolSettings {
  const { classCat } = tool;
  const settings = { ...given };
  if (classCat === 'line' || classCat === 'area' || classCat === 'freeHand') {
    settings.strokeWidth ??= pens.selectedThickness;
  }
  if (classCat === 'line') settings.endCap ??= endCapOf('arrow');
  if (isTurnable(tool)) settings.angle ??= 0;
  if (classCat === 'text') {
    settings.fill = settings.stroke = pens.textColor || settings.fill;
    return settings;
  }
  settings.fill = pens.fillColor;
  if (!hasNoOutline(tool, settings)) settings.stroke = pens.strokeColor;
  return settings;
}

/**
 * Returns the settings to remember for a tool. Text, font size and angle belong to a single object.
 * The next area must not be invisible.
 */
export function lastingSettings({
  text: _text,
  fontSize: _fontSize,
  angle: _angle,
  opacity,
  ...lasting
}: ToolSettings): ToolSettings {
  return opacity ? { ...lasting, opacity } : lasting;
}
