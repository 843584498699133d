import { hockey } from '../drills/samples/hockey.ts';
import type { Diagram } from '../pictures/diagram.ts';
import { footballDrawings } from './football-drawings.ts';

/** A drawing that a coach has made public. */
export interface PublicDrawing {
  sportCodeId: number;
  title: string;
  /** HTML. */
  description: string;
  diagram: Diagram;
  /** Index of its category in the sport's list. */
  category: number;
  authorId: number;
  /** Epoch ms. */
  modified: number;
}

const [HOCKEY, FOOTBALL] = [1001, 1011];
const HOUR = 3_600_000;
const DAY = 24 * HOUR;

/** Index of the category with the most drawings. The last category has none. */
const PASSING = 0;
const OTHERS = [1, 2, 3, 4, 5];

/** Title and text. The first 45 are about passing and receiving. */
const drawings: [title: string, text: string][] = [
  ['Passing gates for ten', 'Five gates, ten players, one minute. Count aloud.'],
  ['Two-touch square', 'Trap, pass, follow. Change direction on the whistle.'],
  ['Diamond with a spare player', 'The spare one always stands where the ball was.'],
  ['Wet pitch passing', 'Shorter distances, harder pushes. It skids more than you think.'],
  ['Switch in three', 'Right, middle, left. The third pass must be first time.'],
  ['Receiving on the reverse', 'Feed to the left foot and let them sort it out.'],
  ['Under-10s: post the letter', 'Push the ball through the cone gate to your partner\'s "house".'],
  ['Long corridor', 'Four stations down the side line, then back on the other side.'],
  ['Passing against the clock', 'Twenty passes in thirty seconds, or start again.'],
  ['Box and one', 'Four outside, one inside who may only intercept.'],
  ['Pass and press', 'Whoever passes becomes the defender.'],
  ['The slow triangle', 'First walking, then jogging, then properly.'],
  ['Aerials for beginners', 'Twelve metres, nobody in front, lots of room behind.'],
  ['Find the free back', 'Three at the back, two pressing. Somebody is always free.'],
  ['Passing lanes', 'Lanes of three metres. The ball may not change its lane twice.'],
  ['One captain, many options', 'The player in the middle decides with the first look.'],
  ['Into the feet, off the feet', 'Bounce it back and turn. Ten each side.'],
  ['Sunday league warm-up', 'Works with nine or with nineteen.'],
  ['Give, go, get out of the way', 'Half of it is leaving the space again.'],
  ['Slap pass relay', 'Low stick, long follow-through, sit down when done.'],
  ['Midfield carousel', 'Three midfielders turn round each other until one is free.'],
  ['Eyes up numbers', 'Call the fingers that the coach holds up, then pass.'],
  ['Back four, side to side', 'The ball travels, the line follows.'],
  ['Passing through traffic', 'Two groups cross in the middle. Nobody stops.'],
  ['Lead, drag, lay off', 'For forwards who wait for the ball instead of fetching it.'],
  ['Half-court keep ball', 'Eight against four, a point for every ten passes.'],
  ['Outlet after a save', 'The keeper clears, the wing is already there.'],
  ['Receive facing forwards', 'One step to the side before the ball comes.'],
  ['Three colours', 'Never pass to your own colour. Brains hurt after two minutes.'],
  ['Narrow, then wide', 'Five passes in the small square, then out to the wing.'],
  ['Overlap on the right', 'The back runs outside, the wing cuts in.'],
  ['Hit and hold', 'Hard pass over twenty metres, dead trap. Swap every five.'],
  ['Blind side run', "Start behind the defender's shoulder."],
  ['Four goals, no keepers', 'Look for the goal that nobody watches.'],
  ['Free hit, quickly', 'Self-pass, two steps, out to the left.'],
  ['Y shape for thirteen', 'Two queues, no waiting longer than ten seconds.'],
  ['Wall pass by the line', 'The side line is a defender, use the wall.'],
  ['Tempo changes', 'Slow, slow, quick. The quick one goes forwards.'],
  ['Rondo with a twist', 'The one who loses the ball stays in for two turns.'],
  ['Pass before you are asked', 'Three seconds on the ball, then it belongs to the others.'],
  ['From the back in the rain', 'Short, short, and one over the top.'],
  ['Mirror passing', 'Two pairs do the same, left and right. First one wins.'],
  ['Pick out the far post', 'Cross from the baseline, flat and hard.'],
  ['Third runner drill, our way', 'The third runner starts with the first pass, not after it.'],
  ['Small-sided: extra point for a switch', 'Two points if the ball was on both sides.'],
  ['Drag and drive', 'Beat the cone, then the defender, then the clock.'],
  ['Shoot on the turn', 'Back to goal, one touch, shot.'],
  ['Keeper: two balls, one save', 'The second ball comes when the first one is cleared.'],
  ['Corner with a dummy', 'The first trapper lets it run.'],
  ['Delay, delay, tackle', 'Nobody dives in before the side line helps.'],
  ['3D skills for the brave', 'Lift it over the stick, not over the player.'],
  ['Rebound hunters', 'Two attackers live on the pads of the keeper.'],
  ['Stick-side saves', 'Low, quick, and out to the side.'],
  ['Runner on the post', 'First runner out, second on the post, nobody in the way.'],
  ['Channel to the left', 'Show them the side where the help stands.'],
  ['Dribble the alphabet', 'Write the first letter of your name on the pitch.'],
  ['Shots from the top in pairs', 'One shoots, one follows in. Always.'],
];

/** Accounts that share drawings. */
const AUTHORS = [4111, 4116, 4102, 4118, 4113, 4104, 4117, 4112, 4115, 4114];

/**
 * Returns when a drawing was changed; index 0 is the newest. Some are from today, others more than
 * a year old.
 */
function timeOf(index: number, now: number): number {
  const today = new Date(now).setHours(0, 0, 0, 0);
  if (index < 6) return now - (index + 1) * 9 * 60_000;
  if (index < 13) return today - (index - 4) * HOUR;
  if (index < 24) return now - 3 * DAY - index * HOUR;
  if (index < 36) return now - 10 * DAY - index * HOUR;
  return now - (index < 49 ? 92 : 397) * DAY - index * HOUR;
}

export const publicDrawings = (now: number): PublicDrawing[] => [
  ...ofHockey(now),
  ...ofFootball(now),
];

function ofFootball(now: number): PublicDrawing[] {
  return footballDrawings.map(([category, title, text, diagram], index) => ({
    sportCodeId: FOOTBALL,
    title,
    description: `<p>${text}</p>`,
    diagram,
    category,
    authorId: AUTHORS[index],
    modified: now - (index * index + 1) * DAY,
  }));
}

/** Returns hockey's drawings, newest first, with the categories mixed. */
function ofHockey(now: number): PublicDrawing[] {
  const pictures = hockey.categories.map(({ drills = [] }) => drills.map((drill) => drill.diagram));
  const [passing, ...others] = pictures.filter((list) => list.length);
  return drawings
    .map(([title, text], index) => {
      const isPassing = index < 45;
      const other = (index - 45) % OTHERS.length;
      const drawn = isPassing ? passing : others[other % others.length];
      return {
        sportCodeId: HOCKEY,
        title,
        description: `<p>${text}</p>`,
        diagram: drawn[index % drawn.length],
        category: isPassing ? PASSING : OTHERS[other],
        authorId: AUTHORS[index % AUTHORS.length],
      };
    })
    .map((drawing, index, all) => ({ ...drawing, position: (index * 23) % all.length }))
    .sort((one, other) => one.position - other.position)
    .map(({ position, ...drawing }) => ({ ...drawing, modified: timeOf(position, now) }));
}
