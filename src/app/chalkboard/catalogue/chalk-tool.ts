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
  id: string;
  title: string;
  classCat: ToolClass;
  selected?: boolean;
  /** The picture of its button. */
  icon?: string;
  /** The pointer while it is in use; its hot spot is at 10, 10. */
  cursor?: string;
  /** The drawing that it places. */
  svg?: string | null;
  iconScale?: number;
  iconW?: number;
  iconH?: number;
  subType?: string;
  groupColour?: string;
  corners?: false;
  /** Its picture may be resized. */
  scalable?: true;
  /** An icon of the app in place of a picture. */
  faIcon?: string;
  toolTip?: string;

  // What the editor notes on the tool in use.
  stroke?: string | null;
  fill?: string | null;
  strokeWidth?: number;
  endCap?: { startType: CapType; endType: CapType };
  angle?: number;
  rotateOption?: boolean;
  /** It came with an object that the coach selected, instead of being chosen. */
  fromSelection?: boolean;
  editing?: boolean;
  text?: string;
  fontSize?: number;
  opacity?: number;
}

export interface ChalkToolGroup {
  title: string;
  toolId: string;
  icon: string;
  /** The first one is the group's default. */
  options: ChalkTool[];
  /** The only sport that sees the group. */
  sport?: string;
  /** The sports that don't see it. */
  notSport?: string;
  /** The group is open in the toolbar. */
  selected?: boolean;
}

export type ToolSetName = 'freehand' | 'linesShapes' | 'equipment' | 'text';

/** Holds one tool or groups of tools. */
export interface ChalkToolSet {
  toolSet: ToolSetName;
  toolTip: string;
  tool?: ChalkTool;
  subOptions?: ChalkToolGroup[];
}
