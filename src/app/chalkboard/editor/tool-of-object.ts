import { Ellipse, type FabricObject, FabricText, Rect } from 'fabric/es';
import { LinePath } from '../board/line-path';
import type { ChalkTool } from '../catalogue/chalk-tool';
import { lineToolId } from '../catalogue/line-tools';
import { chalkToolSets, toolGroupsForSport } from '../catalogue/tool-sets';

/** The tool that draws such an object, with the object's own settings noted on it. */
export function toolOfObject(object: FabricObject, sportName: string): ChalkTool | undefined {
  const id = toolIdOf(object);
  const tool = chalkToolSets
    .flatMap((set) => [
      ...(set.tool ? [set.tool] : []),
      ...toolGroupsForSport(set, sportName).flatMap(({ options }) => options),
    ])
    .find((candidate) => candidate.id === id);
  if (!tool) return undefined;
  const { strokeWidth, opacity } = object;
  const stroke = object.stroke as string | null;
  if (object instanceof FabricText) {
    const { fontSize, text } = object;
    return Object.assign(tool, { fontSize, text });
  }
  if (object instanceof LinePath) {
    const { startType, endType } = object.endCap ?? {};
    const endCap = { startType: startType ?? '', endType: endType ?? '' };
    return Object.assign(tool, { strokeWidth }, object.lineType && { endCap });
  }
  return tool.classCat === 'area' ? Object.assign(tool, { strokeWidth, opacity, stroke }) : tool;
}

function toolIdOf(object: FabricObject): string | undefined {
  if (object instanceof Ellipse) return 'circle_area';
  if (object instanceof Rect) return 'rectangle_area';
  if (object instanceof FabricText) return 'text';
  if (object instanceof LinePath) {
    const { lineType, strokeType = '' } = object;
    return lineType ? lineToolId(lineType, strokeType) : 'freeHand';
  }
  return (object as FabricObject & { svgOptions?: ChalkTool }).svgOptions?.id;
}
