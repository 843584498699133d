import type { ChalkTool, ToolSettings } from '../catalogue/chalk-tool';
import { endCapOf } from '../board/end-caps';
import { isTurnable } from '../tools/equipment';

/** What the next drawing is drawn with, whatever the tool. */
export interface Pens {
  readonly selectedThickness: number;
  /** It must be seen. */
  readonly strokeColor: string;
  readonly fillColor: string | null | undefined;
  readonly textColor: string | null | undefined;
}

/** A filled area can do without its outline; of anything else nothing would be left. */
export const hasNoOutline = ({ classCat }: ChalkTool, { fill, stroke }: ToolSettings): boolean =>
  classCat === 'area' && stroke === null && !!fill;

/** Gives a tool that is taken up what it lacks, and the colours in use. */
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

/** What a tool keeps for the next time: the words and the direction are those of one object. */
export function lastingSettings({
  text: _text,
  fontSize: _fontSize,
  angle: _angle,
  ...lasting
}: ToolSettings): ToolSettings {
  return lasting;
}
