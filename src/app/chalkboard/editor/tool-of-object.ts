/*
 * Works backwards from an object on the sheet to the catalogue tool for it. The object's class, or
 * the options stored on it, gives a tool id; the id is looked up among the tools offered for the
 * sport, and the settings are then read off the object.
 */
import { Ellipse, type FabricObject, FabricText, Rect } from 'fabric/es';
import { LinePath } from '../board/line-path';
import type { ChalkTool, ToolInUse, ToolSettings } from '../catalogue/chalk-tool';
import { lineToolId } from '../catalogue/line-tools';
import { chalkToolSets, toolGroupsForSport } from '../catalogue/tool-sets';

/** Returns the tool that draws such objects, with the object's settings. */
export function toolOfObject(
  object: FabricObject,
  sportName: string,
): Omit<ToolInUse, 'origin'> | undefined {
  const id = toolIdOf(object);
  // A set's own tool comes before the options of its groups, and the first match wins. An id that
  // the sport doesn't offer gives undefined.
  const tool = chalkToolSets
    .flatMap((set) => [
      ...(set.tool ? [set.tool] : []),
      ...toolGroupsForSport(set, sportName).flatMap(({ options }) => options),
    ])
    .find((candidate) => candidate.id === id);
  return tool && { tool, settings: settingsOf(object, tool) };
}

function settingsOf(object: FabricObject, { classCat }: ChalkTool): ToolSettings {
  const { strokeWidth, opacity, angle } = object;
  if (object instanceof FabricText) return { fontSize: object.fontSize, text: object.text };
  if (object instanceof LinePath) {
    const { startType, endType } = object.endCap ?? {};
    const endCap = { startType: startType ?? '', endType: endType ?? '' };
    // A path without a line type is freehand; spreading undefined then adds no endCap key at all.
    return { strokeWidth, ...(object.lineType && { endCap }) };
  }
  if (classCat === 'area') {
    return { strokeWidth, opacity, stroke: object.stroke as string | null };
  }
  return { angle };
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
