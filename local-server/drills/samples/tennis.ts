/*
 * Holds the four tennis drills of the sample library and the `tennis` object through which
 * `drillsOf` numbers them and fills in what they leave out. The diagrams use two pictures with
 * different directions: on the full court the players face each other along x, on the half court
 * the player starts at a large y and moves towards smaller ones. Coordinates can't be carried over
 * from one to the other.
 */
import {
  attack,
  ball,
  coach,
  cone,
  diagram,
  disc,
  neutral,
  pass,
  run,
  text,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation } from './sample-media.ts';

/**
 * The rally diagram is symmetric about [60, 40], so a point x, y has its partner at 120 - x, 80 -
 * y: A at [8, 52] faces B at [112, 28], and the discs and zones pair up alike. Change both halves
 * together. A path may have more than two points, as the serve does with its bend at [80, 25]. In
 * the last drill the five runs all start at [60, 70] and stand in the order in which the balls are
 * fetched, each stopping just short of its ball. Two drills share the one `animation` object.
 */
const rally: DrillText[] = [
  {
    title: 'Cross-Court to Twenty',
    featured: true,
    setup: `Two players at the base lines, diagonally opposite. A target zone of 3 x 3 m in each deep corner.`,
    description: `Rally forehand to forehand. Only balls that land behind the service line count; the pair needs twenty in a row.
After each shot recover to a disc one step to the left of the corner, not to the middle.
When twenty is done, do it backhand to backhand. Most pairs need ten minutes for both, and on bad days the whole hour.`,
    coachingPoints: `- Height before speed: a metre and a half over the net keeps the ball deep.
- Split step as the partner hits, then turn the shoulders first.
- Finish over the shoulder, weight on the front foot.
- A ball into the net is the worst mistake; it teaches nobody anything.`,
    progression: `Either player may change down the line after the sixth ball. Then the point is live.`,
    media: animation,
    diagram: diagram(
      'tennis-full',
      zone(94, 24, 13, 12),
      zone(13, 44, 13, 12),
      attack(8, 52, 'A'),
      neutral(112, 28, 'B'),
      disc(8, 42),
      disc(112, 38),
      ball(8, 52),
      pass([8, 52], [112, 28]),
      run([8, 52], [5, 47], [8, 42]),
    ),
  },
  {
    title: 'Serve Plus One',
    featured: true,
    setup: `Server on the right side with eight balls, returner opposite. Two cones mark the outer third of the service box.`,
    description: `Serve wide, past the cones. The return comes back short or to the middle, and the server's first shot goes into the open side.
Play the point out only when both shots were in. Eight points, then serve from the left.
The score is simple: serve and first shot in, one point. Winner, two.`,
    coachingPoints: `- Decide before the toss where the second shot goes.
- Land inside the court and split; don't admire the serve.
- Toss a little further to the side for the wide serve, but not so far that the returner sees it.
- First shot with margin: one metre inside the line is wide enough.`,
    progression: `The returner knows the plan and may step over early. Now the server needs a second plan.`,
    media: animation,
    diagram: diagram(
      'tennis-full',
      attack(9, 44, 'S'),
      neutral(110, 26, 'R'),
      cone(83, 28),
      cone(72, 28),
      ball(9, 44),
      pass([9, 44], [80, 25], [110, 26]),
      pass([108, 31], [60, 42], [28, 42]),
      run([9, 44], [16, 48], [24, 45]),
      pass([28, 42], [98, 53]),
    ),
  },
  {
    title: 'Approach, Split, Volley',
    setup: `Half a court. The coach feeds from the other base line, the player starts behind the base line in the middle.`,
    description: `First ball short: the player moves in and plays it deep down the line. Second ball: volley from the service line. Third ball: volley at the net, short and wide.
Run back round the cone. Six sets, then the next player.`,
    coachingPoints: `- Move through the approach shot; the feet don't stop for it.
- Split step when the coach hits, wherever you are by then.
- Volley: racket head above the wrist, a short punch, no swing.
- Close in after the first volley. Most players admire it from the service line.`,
    progression: `A second player replaces the coach and tries to pass.`,
    diagram: diagram(
      'tennis-half',
      attack(60, 72, 'A'),
      cone(92, 70),
      pass([60, 2], [63, 46]),
      run([60, 72], [66, 62], [64, 50]),
      pass([66, 47], [80, 4]),
      run([64, 48], [58, 42], [56, 36]),
      run([56, 34], [52, 26], [50, 18]),
      text(99, 39, 'split'),
    ),
  },
  {
    title: 'Spider',
    setup: `Five balls lie where lines meet: both corners of the base line, both ends of the service line, the T. A racket lies on the middle of the base line.`,
    description: `Fetch the balls one after the other and lay them on the strings. Start on the right and go round against the clock.
Good club juniors need about twenty seconds. Write the times down and repeat it every month.
Two runs with a rest of ninety seconds, not more: this is a test of speed, not a punishment.`,
    coachingPoints: `- Low at the ball, push off with the outside leg.
- First step is a cross-over, the last two are short.
- Look at the next ball while you lay the last one down.`,
    progression: `Sideways only, facing the net, as in a match.`,
    diagram: diagram(
      'tennis-half',
      attack(60, 70, 'A'),
      coach(104, 66, 'C'),
      ball(39, 66),
      ball(81, 66),
      ball(39, 39),
      ball(81, 39),
      ball(60, 39),
      run([60, 70], [72, 71], [80, 68]),
      run([60, 70], [72, 56], [80, 41]),
      run([60, 70], [60, 42]),
      run([60, 70], [48, 56], [40, 41]),
      run([60, 70], [48, 71], [40, 68]),
    ),
  },
];

/**
 * The only category has index 0, so the ids are 25001 to 25004 and the codes T25001 to T25004. The
 * first two drills are featured, which is the most a sport may have; to feature another, take the
 * flag from one of them. The last two have no media and get the type "CHLK" from `drillsOf`.
 */
export const tennis: SportLibrary = {
  sport: 'Tennis',
  letter: 'T',
  firstId: 25_001,
  categories: [
    {
      catTitle: 'Rally, Serve &amp; Net',
      catFolder: 'rally-serve-and-net',
      description: 'Patterns for one court and two to four players.',
      drills: rally,
    },
  ],
};
