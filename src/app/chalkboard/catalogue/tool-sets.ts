/*
 * Assembles the four tool sets of the chalkboard and picks the groups that a sport may use. The
 * freehand and text sets hold a single tool, the other two hold groups: lines and areas are built
 * here, equipment is imported complete. `toolGroupsForSport` filters on each call but returns the
 * catalogue's own group objects, so a tool stays the same object from call to call.
 */
import type { ChalkTool, ChalkToolGroup, ChalkToolSet } from './chalk-tool';
import { equipment } from './equipment';
import { sportKey } from './sport-key';

const gfx = (name: string): string => `assets/gfx/${name}.png`;

/**
 * The id must be a shape, an underscore and a kind, because `strokeKindOf` and `lineToolId` read
 * and build it that way. Each of the two groups of lines has one tool with `selected` set.
 */
function line(id: string, title: string, picture: string, selected = false): ChalkTool {
  return { id, title, classCat: 'line', icon: gfx(picture), iconW: 30, iconH: 30, selected };
}

/**
 * Unlike the lines, both areas have `selected` set, so the flag doesn't single one out here.
 */
function area(id: string, title: string, picture: string): ChalkTool {
  return {
    id,
    title,
    classCat: 'area',
    icon: gfx(picture),
    svg: null,
    iconScale: 100,
    iconW: 30,
    iconH: 30,
    subType: 'area',
    groupColour: 'area',
    selected: true,
  };
}

/**
 * Straight lines must come first and curved lines second, because changing a line's kind relies on
 * it.
 */
const linesAndShapes: ChalkToolGroup[] = [
  {
    title: 'Straight Lines',
    toolId: 'stLines',
    icon: gfx('strLine'),
    options: [
      line('straight_solid', 'Straight Line', 'strLine', true),
      line('straight_dashed', 'Dashed Line', 'dashLine'),
      line('straight_dribble', 'Dribble Line', 'dribLine'),
      line('straight_shot', 'Shot Line', 'strkLine'),
    ],
  },
  {
    title: 'Curved Lines',
    toolId: 'crLines',
    icon: gfx('strCur'),
    options: [
      line('curved_solid', 'Curved Line', 'strCur'),
      line('curved_dashed', 'Curved Dashed Line', 'dashCur'),
      line('curved_dribble', 'Curved Dribble Line', 'dribCur', true),
    ],
  },
  {
    title: 'Areas',
    toolId: 'area',
    icon: gfx('rectangleOutline'),
    options: [
      area('rectangle_area', 'Rectangle Area', 'rectangleOutline'),
      area('circle_area', 'Circle Area', 'circleOutline'),
    ],
  },
];

/** All tools of the chalkboard. */
export const chalkToolSets: readonly ChalkToolSet[] = [
  {
    toolSet: 'freehand',
    toolTip: 'Choose your shape, select the style, draw & edit',
    tool: {
      id: 'freeHand',
      title: 'Freehand Line',
      classCat: 'freeHand',
      icon: gfx('freeHandLine'),
      selected: true,
      toolTip: 'Choose colour & line weight - or draw your shape & edit after',
    },
  },
  {
    toolSet: 'linesShapes',
    toolTip: 'Choose your shape/line and click & drag to draw',
    subOptions: linesAndShapes,
  },
  {
    toolSet: 'equipment',
    toolTip: 'Choose your player, equipment or grid & select colour',
    subOptions: equipment,
  },
  {
    toolSet: 'text',
    toolTip: 'Type your text and tap the tick to confirm',
    tool: {
      id: 'text',
      title: 'Text',
      classCat: 'text',
      faIcon: 'font-case',
      selected: true,
      toolTip: 'Type your text and tap the tick to confirm',
    },
  },
];

/** The tool for several objects selected together. */
export const groupTool: ChalkTool = {
  id: 'objectGroup',
  title: 'Group',
  classCat: 'group',
  faIcon: 'object-group',
  selected: true,
};

/** Returns the tool groups of a set that are available for a sport. */
export function toolGroupsForSport(set: ChalkToolSet, sportName: string): ChalkToolGroup[] {
  // "Rugby-League" becomes "Rugby League" before the comparison. `sport` must be equal to the key,
  // so Rugby doesn't get the groups of Rugby League. `notSport` is searched for the key as a
  // substring: "Hockey" loses the `ladder` group, while "Ice Hockey" keeps it, as the longer name
  // isn't contained in the shorter.
  const key = sportKey(sportName);
  return (set.subOptions ?? []).filter(({ sport, notSport }) =>
    sport ? sport === key : !notSport?.includes(key),
  );
}
