/** What a tool does on the canvas; every class from "player" on places a picture. */
export type ToolClass =
  | 'freeHand'
  | 'line'
  | 'area'
  | 'text'
  | 'group'
  | 'field'
  | 'player'
  | 'marker'
  | 'ball'
  | 'ballRugby'
  | 'ballBasket'
  | 'stumps'
  | 'stumpsAbove'
  | 'singleStump'
  | 'bolaMachine'
  | 'cricketBat'
  | 'goal'
  | 'ladder'
  | 'hurdles'
  | 'strike'
  | 'speechBubble'
  | 'grid';

/** What stands at an end of a line; empty for nothing. Old drawings hold null. */
export type CapType = 'arrow' | 'screen' | '' | null;

/**
 * One tool of the chalkboard. A picture on a drawing keeps a copy of the record that placed it, so
 * these names are part of every stored drawing.
 */
export interface ChalkTool {
  /** Unique within its group only: "single_ball" is the ball of every sport. */
  readonly id: string;
  readonly title: string;
  readonly classCat: ToolClass;
  readonly selected?: boolean;
  /** The picture of its button. */
  readonly icon?: string;
  /** The pointer while it is in use; its hot spot is at 10, 10. */
  readonly cursor?: string;
  /** The drawing that it places. */
  readonly svg?: string | null;
  readonly iconScale?: number;
  readonly iconW?: number;
  readonly iconH?: number;
  readonly subType?: string;
  readonly groupColour?: string;
  readonly corners?: false;
  /** Its picture may be resized. */
  readonly scalable?: true;
  /** An icon of the app in place of a picture. */
  readonly faIcon?: string;
  readonly toolTip?: string;
}

/** What a coach sets on a tool, or finds on an object that it drew. Null is a choice of no colour. */
export interface ToolSettings {
  stroke?: string | null;
  fill?: string | null;
  strokeWidth?: number;
  endCap?: { startType: CapType; endType: CapType };
  angle?: number;
  text?: string;
  fontSize?: number;
  opacity?: number;
}

/** A tool that somebody draws with, or that came with an object that the coach selected. */
export interface ToolInUse {
  readonly tool: ChalkTool;
  readonly settings: Readonly<ToolSettings>;
  readonly origin: 'chosen' | 'selected';
}

export interface ChalkToolGroup {
  readonly title: string;
  readonly toolId: string;
  readonly icon: string;
  /** The first one is the group's default. */
  readonly options: readonly ChalkTool[];
  /** The only sport that sees the group. */
  readonly sport?: string;
  /** The sports that don't see it. */
  readonly notSport?: string;
}

export type ToolSetName = 'freehand' | 'linesShapes' | 'equipment' | 'text';

/** Holds one tool or groups of tools. */
export interface ChalkToolSet {
  readonly toolSet: ToolSetName;
  readonly toolTip: string;
  readonly tool?: ChalkTool;
  readonly subOptions?: readonly ChalkToolGroup[];
}
