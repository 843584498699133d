import type { FabricObject } from 'fabric/es';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { ChalkShapeService, LineSource } from '../board/chalk-shape.service';
import type { XY } from '../board/points';
import type { ChalkTool, ToolInUse } from '../catalogue/chalk-tool';

/** What a tool needs when the pointer is pressed on the sheet. */
export interface ToolContext {
  canvas: ChalkCanvas;
  shapes: ChalkShapeService;
  inUse: ToolInUse;
  look: LineSource;
  press: XY;
}

/** An object being drawn. */
export interface Stroke {
  /** The object as it follows the pointer. */
  readonly live: FabricObject;
  move(to: XY): void;
  /** Returns the finished object, or nothing if none was drawn. */
  finish(): FabricObject | undefined;
}

/**
 * Returns where a shape of a default length ends, which a mere tap has drawn. It extends the other
 * way if it would leave the sheet, whose size is `room`.
 */
export function endOfTap(start: number, length: number, room: number): number {
  const end = start + length;
  return end < 0 || end > room ? start - length : end;
}

/** Settings that the options bar can show for a tool or for an object it drew. */
export type Setting =
  'strokeWidth' | 'endCap' | 'lineKind' | 'opacity' | 'text' | 'align' | 'picture';

/** A kind of tool, used by toolbar, keyboard and sheet alike. */
export interface DrawingTool {
  /** Returns whether this handles a tool of the catalogue. */
  serves(tool: ChalkTool): boolean;
  readonly settings: readonly Setting[];
  /** Begins to draw at the pointer's position. */
  begin?(context: ToolContext): Stroke;
  /** Creates an object after a press and release, for tools that don't draw strokes. */
  place?(context: ToolContext): Promise<FabricObject>;
}
