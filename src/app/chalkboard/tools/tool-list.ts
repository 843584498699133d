import type { ChalkTool } from '../catalogue/chalk-tool';
import { curvedLine } from './curved-line';
import type { DrawingTool } from './drawing-tool';
import { ellipse } from './ellipse';
import { equipment } from './equipment';
import { freehand } from './freehand';
import { group } from './group';
import { rectangle } from './rectangle';
import { straightLine } from './straight-line';
import { text } from './text';

/** All kinds of tools; the first one that handles a catalogue tool is used. */
const drawingTools: readonly DrawingTool[] = [
  freehand,
  straightLine,
  curvedLine,
  rectangle,
  ellipse,
  text,
  group,
  equipment,
];

/** Returns the kind of tool that handles a tool of the catalogue. */
export function drawingToolOf(tool: ChalkTool | undefined): DrawingTool | undefined {
  return tool && drawingTools.find((candidate) => candidate.serves(tool));
}
