import type { FabricObject } from 'fabric/es';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { ChalkShapeService, LineSource } from '../board/chalk-shape.service';
import type { XY } from '../board/points';
import type { ChalkTool, ToolInUse } from '../catalogue/chalk-tool';

/** What a tool finds when the pointer comes down on the sheet. */
export interface Easel {
  canvas: ChalkCanvas;
  shapes: ChalkShapeService;
  inUse: ToolInUse;
  look: LineSource;
  press: XY;
}

/** A drawing in progress. */
export interface Stroke {
  /** What follows the pointer. */
  readonly live: FabricObject;
  move(to: XY): void;
  /** What stays on the sheet; nothing for a press that drew nothing. */
  finish(): FabricObject | undefined;
}

/** The settings that the options bar offers for a tool or for the object that it drew. */
export type Setting =
  'strokeWidth' | 'endCap' | 'lineKind' | 'opacity' | 'text' | 'align' | 'picture';

/** One kind of tool: toolbar, keyboard and sheet ask the same list of them. */
export interface DrawingTool {
  /** Whether it works for a record of the catalogue. */
  serves(tool: ChalkTool): boolean;
  readonly settings: readonly Setting[];
  /** Begins to draw where the pointer came down. */
  begin?(easel: Easel): Stroke;
  /** Makes what stands on the sheet after a press and release, without a stroke. */
  place?(easel: Easel): Promise<FabricObject>;
}
