/*
 * Builds the equipment part of the toolbar as plain data while the module loads. `piece` makes one
 * tool from image stems and sizes, `group` wraps tools into a toolbar group, and `ball` does both
 * for a sport with a single ball. The array at the end puts the groups in order and ties them to
 * sports. Tools that go into more than one group come from functions instead of constants, so that
 * each call builds new objects and no two groups share one.
 */
import type { ChalkTool, ChalkToolGroup, ToolClass } from './chalk-tool';

/**
 * A string serves when all three images have the same name. The object form is for names that
 * differ, as with `rugbyBall`, whose button is `tb_r_ball` but whose pointer and picture are
 * `r_ball`.
 */
type Stems = string | { icon: string; cursor: string; svg: string };

/**
 * Returns the images of a piece of equipment: its button, its mouse pointer, and the picture it
 * places.
 */
function pictures(stems: Stems): Pick<ChalkTool, 'icon' | 'cursor' | 'svg'> {
  const { icon, cursor, svg } =
    typeof stems === 'string' ? { icon: stems, cursor: stems, svg: stems } : stems;
  const folder = 'assets/gfx/chalkBoard';
  return {
    icon: `${folder}/objectIcons/${icon}.png`,
    cursor: `${folder}/objectCursor/${cursor}.png`,
    svg: `${folder}/objectSVG/${svg}.svg`,
  };
}

/**
 * A piece has no subtype or group colour unless `more` brings them, usually through `tags`. The
 * BOLA machine and the cricket bat have neither.
 */
function piece(
  id: string,
  title: string,
  classCat: ToolClass,
  iconScale: number,
  stems: Stems,
  more: Partial<ChalkTool> = {},
): ChalkTool {
  // The order of the spreads matters: `more` comes last, so it can replace defaults as well as add
  // properties. The ladder passes `iconW: 15` and gets a button of 15 by 30 instead of 30 by 30.
  return { id, title, classCat, iconScale, iconW: 30, iconH: 30, ...pictures(stems), ...more };
}

/**
 * Returns a fragment to spread into `more`. The group colour need not be a colour: balls have
 * `ball` and the ladder has `ladder`.
 */
const tags = (subType: string, groupColour: string): Partial<ChalkTool> => ({
  subType,
  groupColour,
});

/**
 * The first tool also supplies the group's icon, so reordering `options` changes the button as
 * well as the default tool. The list must not be empty, or reading `options[0].icon` throws.
 * Without `seenBy` the group is for all sports; names in it must be spelled as `sportKey` returns
 * them, so "Football" and not "Soccer".
 */
function group(
  toolId: string,
  title: string,
  options: ChalkTool[],
  seenBy: Pick<ChalkToolGroup, 'sport' | 'notSport'> = {},
): ChalkToolGroup {
  return { title, toolId, icon: options[0].icon ?? '', ...seenBy, options };
}

/**
 * Black comes first and thereby becomes the default and the group icon of the arrow players,
 * keepers, markers and overhead players.
 */
const colours = ['black', 'blue', 'green', 'red', 'orange', 'white', 'yellow'];
const teams = ['blue', 'red', 'white', 'yellow'];
const capital = (word: string): string => word[0].toUpperCase() + word.slice(1);

/**
 * Seven dots, one for each colour, then two colours times three roles: 13 tools.
 */
const arrowPlayers = [
  ...colours.map((colour) =>
    piece(`dot_${colour}`, `${capital(colour)} Arrow Player`, 'player', 80, `dot_${colour}`, {
      ...tags('dot', colour),
    }),
  ),
  ...['blue', 'red'].flatMap((colour) =>
    ['Attacker', 'Defender', 'Feeder'].map((role) => {
      // The role's first letter goes into the id, so a blue Attacker is `letterA_blue`. Roles must
      // therefore differ in their first letter. The group colour is `yellow` for the red and blue
      // letters alike.
      const id = `letter${role[0]}_${colour}`;
      return piece(id, role, 'player', 80, id, tags('letter', 'yellow'));
    }),
  ),
];

/**
 * Keepers share the subtype `g` with the goal; only `classCat` and the id tell them apart.
 */
const keepers = colours.map((colour) =>
  piece(`g_${colour}`, `${capital(colour)} Keeper`, 'player', 75, `g_${colour}`, tags('g', colour)),
);

const markers = colours.map((colour) => {
  const stem = `marker_${colour}`;
  // The red marker's pointer has a name of its own, while its button and picture follow the
  // pattern of the other colours.
  const cursor = colour === 'red' ? 'redCone' : stem;
  return piece(
    stem,
    `${capital(colour)} Marker`,
    'marker',
    80,
    { icon: stem, cursor, svg: stem },
    { ...tags('marker', colour), corners: false },
  );
});

/**
 * Used for both Cricket and Agility. The single stump's images are called `stump`, unlike its id.
 */
const stumps = (): ChalkTool[] => [
  piece('stumps', 'Stumps', 'stumps', 50, 'stumps', tags('stumps', 'stumps')),
  piece(
    'stumpsAbove',
    'Stumps Above',
    'stumpsAbove',
    30,
    'stumpsAbove',
    tags('stumpsAbove', 'stumpsAbove'),
  ),
  piece('singleStump', 'Single Stump', 'singleStump', 30, 'stump', {
    ...tags('singleStump', 'singleStump'),
    corners: false,
  }),
];

/**
 * The ball must stay first to remain the default and the picture on the group's button.
 */
const cricket = [
  piece('single_ball', 'Single Ball', 'ball', 35, 'cricket_ball', {
    ...tags('h', 'ball'),
    corners: false,
  }),
  ...stumps(),
  piece('bolaMachine', 'BOLA Machine', 'bolaMachine', 100, 'cricketBolaMachine'),
  piece('cricketBat', 'Cricket Bat', 'cricketBat', 25, 'cricketBat'),
];

/**
 * Used for Tennis and, with the pointers removed, for Agility.
 */
const tennis = (): ChalkTool[] => [
  piece('single_ball', 'Single Ball', 'ball', 30, 'tennisBall', {
    ...tags('h', 'ball'),
    corners: false,
  }),
  piece('ballBasket', 'Ball Basket', 'ballBasket', 70, 'tennisBallBasket', { corners: false }),
];

/**
 * Returns a copy and leaves the given tool as it was. The `cursor` key is gone from the copy, not
 * merely undefined.
 */
const withoutPointer = (tool: ChalkTool): ChalkTool => {
  const { cursor: _cursor, ...rest } = tool;
  return rest;
};

const rugbyBall: Stems = { icon: 'tb_r_ball', cursor: 'r_ball', svg: 'r_ball' };
/**
 * The same pictures serve two subtypes: `n` for netball, handball and volleyball, `s` for korfball
 * and the second GAA ball.
 */
const lightBall: Stems = { icon: 'tb_n_ball', cursor: 'tb_n_ball', svg: 'n_ball' };
const football: Stems = { icon: 'tb_s_ball', cursor: 'tb_s_ball', svg: 's_ball' };

/** Returns the tool group with the ball of a sport. */
function ball(
  sport: string,
  iconScale: number,
  stems: Stems,
  subType: string,
  names: { group?: string; id?: string; title?: string; colour?: string } = {},
): ChalkToolGroup {
  // Only the subtype `r` gets a class of its own. Basketballs are a plain `ball`, because
  // `ballBasket` is the class of the tennis basket.
  const classCat = subType === 'r' ? 'ballRugby' : 'ball';
  // For other balls the property is left out, since `ChalkTool` allows false or nothing, but not
  // true.
  const flat = ['h', 'rounders', 'ih'].includes(subType) ? { corners: false as const } : {};
  const { id = 'single_ball', title = 'Single Ball', colour = 'ball' } = names;
  const tool = piece(id, title, classCat, iconScale, stems, { ...tags(subType, colour), ...flat });
  return group('ball', names.group ?? 'Ball', [tool], { sport });
}

/**
 * Each entry becomes a group with one tool and the `toolId` "ball". Cricket, Tennis and Agility
 * aren't listed, because their groups hold several tools and are made in `equipment`.
 */
const balls = [
  ball('Hockey', 50, 'h_ball', 'h'),
  ball('Tee Ball', 35, 'h_ball', 'h'),
  ball('GAA', 35, 'h_ball', 'h'),
  ball('Squash', 35, 'h_ball', 'h'),
  ball('Badminton', 30, 'h_ball', 'h', { title: 'Shuttlecock' }),
  ball('Ultimate', 50, 'h_ball', 'h', { group: 'Disc', title: 'Disc' }),
  ball('Table Tennis', 35, 'h_ball', 'h'),
  ball('Rounders', 35, 'rounders_ball', 'rounders'),
  ball('Ice Hockey', 35, 'ih_puck', 'ih', {
    group: 'Puck',
    id: 'single_puck',
    title: 'Single Puck',
    colour: 'puck',
  }),
  ball('Basketball', 40, 'b_ball', 'b'),
  ball('Wheelchair Basketball', 40, 'b_ball', 'b'),
  ball('Rugby', 50, rugbyBall, 'r'),
  ball('Rugby League', 50, rugbyBall, 'r'),
  ball('Australian Football', 50, rugbyBall, 'r'),
  ball('Korfball', 50, lightBall, 's'),
  ball('Netball', 50, lightBall, 'n'),
  ball('Handball', 40, lightBall, 'n'),
  ball('Volleyball', 50, lightBall, 'n'),
  ball('Football', 50, football, 's'),
];

/**
 * GAA's second ball, next to the one in `balls`. Both its id and its group's `toolId` differ from
 * the first one's, so that the two can be told apart within the sport.
 */
const gaelicFootball = piece('single_ballf', 'Single Ball', 'ball', 50, lightBall, {
  ...tags('s', 'ball'),
});

/**
 * Black, blue and white have the subtype `p`; green, red, orange and yellow have `dot`, like the
 * arrow players.
 */
const overhead = colours.map((colour) =>
  piece(`p_${colour}`, `${capital(colour)} Overhead Player`, 'player', 60, `p_${colour}`, {
    iconW: 15,
    ...tags(['black', 'blue', 'white'].includes(colour) ? 'p' : 'dot', colour),
  }),
);

/**
 * Blue gives the id `tb_blue`, the button and pointer `tb_rugbyBlue`, and the picture `rugbyBlue`.
 */
const overheadTeams = teams.map((colour) => {
  const stem = `rugby${capital(colour)}`;
  const stems = { icon: `tb_${stem}`, cursor: `tb_${stem}`, svg: stem };
  const more = { iconW: 18, ...tags('tb', colour) };
  return piece(`tb_${colour}`, `Overhead ${capital(colour)}`, 'player', 50, stems, more);
});

/**
 * Called once for Rugby and once for Rugby League, as `shields` is. A shared constant would put
 * the same tool objects into both groups, and a tool could no longer keep settings of its own.
 */
const presenting = (): ChalkTool[] =>
  teams.map((colour) =>
    piece(
      `tb_${colour}_pres`,
      `${capital(colour)} Rugby Presenting`,
      'player',
      140,
      `presentingBall_${colour}`,
      { iconH: 20, ...tags('tb', colour) },
    ),
  );

const shields = (): ChalkTool[] =>
  ['blue', 'white'].map((colour) => {
    const stem = `rugby${capital(colour)}Shield`;
    const stems = { icon: `tb_${stem}`, cursor: `tb_${stem}`, svg: stem };
    const more = { iconW: 23, ...tags('rs', colour) };
    return piece(`rs_${colour}`, `${capital(colour)} Shield`, 'player', 65, stems, more);
  });

/**
 * Makes seven tools with the centre first, so that it is the team's default. Only `C` is written
 * out in the title: `net_blackC` is "Black Center", but `net_blackGD` is "Black GD".
 */
const netballTeam = (colour: string, subType: string): ChalkTool[] =>
  ['C', 'GD', 'GA', 'GK', 'GS', 'WA', 'WD'].map((position) => {
    const stem = `dot_${colour}${position}`;
    const stems = { icon: `tb_p_${stem}`, cursor: `tb_p_${stem}`, svg: stem };
    const title = `${capital(colour)} ${position === 'C' ? 'Center' : position}`;
    return piece(`net_${colour}${position}`, title, 'player', 80, stems, tags(subType, colour));
  });

const goal = (): ChalkTool =>
  piece(
    'single_goal',
    'Goal',
    'goal',
    90,
    { icon: 'hockGoal', cursor: 'hockGoal', svg: 'goal' },
    tags('g', 'goal'),
  );

const ladder = (): ChalkTool =>
  piece('single_ladder', 'Ladder', 'ladder', 40, 'ladder', { iconW: 15, ...tags('l', 'ladder') });

/**
 * The parameters are what differs between the two callers: Hockey passes 100, 34 and `hurdle`, the
 * group for the other sports 120, 40 and `hurdles`. The last one is the group colour of the single
 * hurdle only.
 */
const hurdles = (iconScale: number, singleScale: number, singleColour: string): ChalkTool[] => [
  piece('hurdles', 'Hurdles', 'hurdles', iconScale, 'hurdles', {
    iconW: 15,
    ...tags('h', 'hurdles'),
  }),
  piece(
    'hurdleSingle',
    'Hurdle Single',
    'hurdles',
    singleScale,
    { icon: 'hurdleSingle', cursor: 'hurdle', svg: 'hurdleSingle' },
    { iconW: 15, ...tags('h', singleColour) },
  ),
];

/**
 * The speech bubble and the grids can be resized; the strike sign can't.
 */
const signs = (): ChalkTool[] => [
  piece('strike', 'Strike/Hit', 'strike', 50, 'strike', tags('strike', 'strike')),
  piece('speechBubble', 'Speech Bubble', 'speechBubble', 200, 'speechBubble', { scalable: true }),
  piece('grid1', 'Grid 5m x 5m', 'grid', 120, 'grid1', { scalable: true }),
  piece('grid2', 'Grid 10m x 10m', 'grid', 140, 'grid2', { scalable: true }),
  piece('grid4', 'Grid 20m x 20m', 'grid', 160, 'grid4', { scalable: true }),
];

/**
 * Only Hockey has this list. Other sports find the goal, ladder, hurdles and signs in the `ladder`
 * group, so a tool for all sports must go into both lists or into a function that both call, such
 * as `signs`.
 */
const hockeyMisc = [
  piece('ball_pile', 'Ball Pile', 'ball', 90, 'pileBalls', tags('pile', 'ball')),
  goal(),
  ladder(),
  ...hurdles(100, 34, 'hurdle'),
  ...signs(),
];

/** In the order of the toolbar. */
export const equipment: ChalkToolGroup[] = [
  group('arrPl', 'Arrow Players', arrowPlayers),
  group('keeper', 'Keeper', keepers, { sport: 'Hockey' }),
  group('marker', 'Marker', markers),
  group('ball', 'Ball', cricket, { sport: 'Cricket' }),
  group('ball', 'Ball', tennis(), { sport: 'Tennis' }),
  group('ball', 'Ball', [...tennis(), ...stumps()].map(withoutPointer), { sport: 'Agility' }),
  ...balls,
  group('ballF', 'Ball', [gaelicFootball], { sport: 'GAA' }),
  group('overPl', 'Overhead Players', overhead, { sport: 'Football' }),
  group('rugbyPl', 'Overhead Players', overheadTeams, { notSport: 'Netball' }),
  group('rugbyPlPres', 'Rugby Players Presenting', presenting(), { sport: 'Rugby' }),
  group('rugbyPlPres', 'Rugby Players Presenting', presenting(), { sport: 'Rugby League' }),
  group('misc', 'Misc', hockeyMisc, { sport: 'Hockey' }),
  group('rugbyTr', 'Rugby Training', shields(), { sport: 'Rugby' }),
  group('rugbyTr', 'Rugby Training', shields(), { sport: 'Rugby League' }),
  group('netBLTeam', 'Black Team', netballTeam('black', 'ntb'), { sport: 'Netball' }),
  group('netWHTeam', 'White Team', netballTeam('white', 'ntw'), { sport: 'Netball' }),
  group('ladder', 'Ladder', [ladder(), goal(), ...hurdles(120, 40, 'hurdles'), ...signs()], {
    notSport: 'Hockey',
  }),
];
