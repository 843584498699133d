/** What a tool does on the canvas. Every class from "player" on places a picture. */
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

/** The shape at an end of a line; empty for none. Older drawings contain null. */
export type CapType = 'arrow' | 'screen' | '' | null;

/**
 * A tool of the chalkboard. Drawings store a copy of it with each picture that it placed, so its
 * property names must not change.
 */
export interface ChalkTool {
  /** Unique only within its group: "single_ball" is the ball of every sport. */
  readonly id: string;
  readonly title: string;
  readonly classCat: ToolClass;
  readonly selected?: boolean;
  /** Image on its button. */
  readonly icon?: string;
  /** Image of the mouse pointer; its hot spot is at 10, 10. */
  readonly cursor?: string;
  /** The picture that it places. */
  readonly svg?: string | null;
  readonly iconScale?: number;
  readonly iconW?: number;
  readonly iconH?: number;
  readonly subType?: string;
  readonly groupColour?: string;
  readonly corners?: false;
  /** Whether the placed picture can be resized. */
  readonly scalable?: true;
  /** Name of an icon of the app, used instead of an image. */
  readonly faIcon?: string;
  readonly toolTip?: string;
}

/** Settings of a tool, or of the object it drew. A colour of null means "no colour". */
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

/** The active tool: either chosen in the toolbar, or the tool of the selected object. */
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
  /** If set, only this sport has the group. */
  readonly sport?: string;
  /** Sports that don't have the group. */
  readonly notSport?: string;
}

export type ToolSetName = 'freehand' | 'linesShapes' | 'equipment' | 'text';

/** Contains either one tool or groups of tools. */
export interface ChalkToolSet {
  readonly toolSet: ToolSetName;
  readonly toolTip: string;
  readonly tool?: ChalkTool;
  readonly subOptions?: readonly ChalkToolGroup[];
}
