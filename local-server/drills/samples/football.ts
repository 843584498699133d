/*
 * Holds the football sample drills as plain data: team combinations in one list, ball work and
 * duels in the other, joined at the end into one library with headings between the categories.
 * Each diagram is a sequence of markers and paths on a named pitch, half or open, and is built
 * once when the module loads. Markers and paths share no names, only coordinates, so a pass
 * reaches a player because its end equals the start of his next action or the end of his run. Keep
 * those pairs equal when you move anything.
 */
import {
  attack,
  ball,
  cone,
  coneBox,
  defend,
  diagram,
  dribble,
  goal,
  keeper,
  neutral,
  pass,
  row,
  run,
  shot,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { video, libraryVideo } from './sample-media.ts';

/**
 * The paths tell each move in playing order. In the first drill the ball goes from 44, 58 to 54,
 * 36, back to 54, 54 and on to 78, 24, where the third player's run ends and the shot begins. In
 * the second the winger's dribble ends at 93, 18, and the cross starts there and lands at 70, 15,
 * beside the far runner's end at 68, 16. In the third the midfielder runs to 50, 46 to receive,
 * then passes to 84, 72, just in front of the small goal at 86, 75.
 */
const passing: DrillText[] = [
  {
    title: 'Find the Third Player',
    featured: true,
    setup: `The edge of the penalty area with a goalkeeper. Three attackers in a triangle, 10 m apart, one defender between them.`,
    description: `The first player passes into the feet of the second, who stands with his back to goal.
He lays the ball back one touch, and the first player sends it at once into the run of the third.
One touch to control, one to finish. Everybody moves one place on.`,
    coachingPoints: `- The third player starts when the lay-off is played, not before: offside and too early look the same.
- Lay the ball off into the step, with the inside of the foot facing the passer.
- The through ball rolls. A ball that bounces needs an extra touch.
- Shoot across the keeper.`,
    progression: `Give the defender a partner; the attackers may now choose the turn instead of the lay-off.`,
    media: video('football-third-player'),
    diagram: diagram(
      'football-half',
      keeper(64, 9),
      attack(44, 58, '1'),
      attack(54, 36, '2'),
      attack(90, 48, '3'),
      defend(61, 29),
      ball(44, 58),
      pass([44, 58], [54, 36]),
      pass([54, 36], [54, 54]),
      pass([54, 54], [78, 24]),
      run([90, 48], [88, 34], [78, 24]),
      shot([78, 24], [53, 7]),
    ),
  },
  {
    title: 'Wide, Cross, Three Runs',
    setup: `Half a pitch with a goalkeeper. A midfielder in the middle, a winger on the right, three attackers 30 m from goal.`,
    description: `The midfielder plays wide. The winger takes the ball to the line, lifts the head and crosses.
One attacker goes to the near post, one to the far post, one stays at the penalty spot for the pull-back.
Change the wing after six crosses. Nobody stands: whoever isn't running is the next midfielder.`,
    coachingPoints: `- Start the runs late. An attacker who waits in front of goal is marked.
- Cross before the line, behind the defenders and away from the keeper.
- Near post: flick or dummy. Far post: head it back down.
- Young wingers look at the ball as they cross. Ask them to name the free player.`,
    progression: `Two defenders and a second ball: the coach throws it in after each cross.`,
    diagram: diagram(
      'football-half',
      keeper(60, 10),
      attack(56, 66, 'M'),
      attack(94, 54, 'W'),
      attack(44, 44, '1'),
      attack(58, 42, '2'),
      attack(70, 46, '3'),
      ball(56, 66),
      pass([56, 66], [94, 54]),
      dribble([94, 54], [98, 36], [93, 18]),
      run([44, 44], [42, 28], [48, 15]),
      run([70, 46], [72, 30], [68, 16]),
      run([58, 42], [58, 26]),
      pass([93, 18], [70, 15]),
    ),
  },
  {
    title: 'Out from the Keeper',
    setup: `A goalkeeper, two centre backs at the corners of the penalty area, a holding midfielder. Two forwards press; small goals wait on the halfway line.`,
    description: `The keeper starts every attack with a pass to a centre back. The midfielder offers himself behind the two forwards, so that they have to choose.
Play through them, round them or, if all is closed, long. A pass into a small goal counts.
Eight starts, then new forwards.`,
    coachingPoints: `- Centre backs receive with the open foot, looking up the pitch.
- The keeper is the spare player: after the pass he moves to be an angle, not a spectator.
- First pass firm. A slow ball across the own area is a gift.
- Long is allowed, early and on purpose.`,
    progression: `A third forward presses; the full backs come in.`,
    diagram: diagram(
      'football-half',
      keeper(60, 10, 'G'),
      attack(34, 22, '4'),
      attack(86, 22, '5'),
      attack(62, 46, '6'),
      defend(48, 32),
      defend(74, 32),
      goal(34, 75),
      goal(86, 75),
      ball(60, 10),
      pass([60, 10], [34, 22]),
      run([62, 46], [56, 44], [50, 46]),
      pass([34, 22], [50, 46]),
      pass([50, 46], [84, 72]),
    ),
  },
];

/**
 * Several numbers here depend on each other. Six cones spread evenly from x 28 to 88 stand (88 -
 * 28) / 5 = 12 apart, and the slalom bends at those same x values, 9 units to either side of y 40;
 * another number of cones needs another path. The four goals sit at the middles of the 60 by 60
 * square that starts at 30, 10. Three are written as objects because they carry a turn. In the
 * pressing drill the zone starts at x 61, so that all four defenders begin inside it and the team
 * with the ball outside.
 */
const duels: DrillText[] = [
  {
    title: 'Slalom with the Ball',
    featured: true,
    setup: `Six cones in a line, 2 m apart, a ball for every player. Two lines side by side for a race.`,
    description: `Round every cone with small touches, then a long touch and a sprint of 10 m to the end.
First time: any foot. Second: only the right. Third: only the left. Fourth: inside and outside of one foot in turn.
Race the other line only when the ball stays within a metre of the foot.`,
    coachingPoints: `- A touch with every step. Two steps without one and the ball is gone.
- Knees soft, hips turned into the curve.
- Look up after each cone; hold up fingers for them to count.
- Slow is fine. Fast and wild trains being wild.`,
    progression: `A passive defender stands in place of every second cone.`,
    media: libraryVideo('football-slalom'),
    diagram: diagram(
      'football-open',
      attack(10, 40, 'A'),
      ball(10, 40),
      row(cone, 6, [28, 40], [88, 40]),
      dribble([10, 40], [28, 31], [40, 49], [52, 31], [64, 49], [76, 31], [88, 49], [112, 40]),
    ),
  },
  {
    title: 'One Against One, Four Goals',
    setup: `A square of 12 m with a small goal in the middle of each side. Attacker with the ball on one side, defender on the other.`,
    description: `The attacker may score in the goals on the left and on the right, the defender, once he has the ball, in the other two.
A change of direction opens a goal each time. Twenty seconds at most, then the next pair.
Winner stays for three rounds; after that even winners need a rest.`,
    coachingPoints: `- Drive at one goal until the defender turns the hips, then cut to the other.
- Protect the ball with the far foot.
- Defender: side-on, an arm's length away, patient. The first one to dive in loses.`,
    progression: `Two against two with the same goals.`,
    diagram: diagram(
      'football-open',
      coneBox(30, 10, 60, 60),
      { kind: 'thing', thing: 'goal', at: [30, 40], turn: -90 },
      { kind: 'thing', thing: 'goal', at: [90, 40], turn: 90 },
      goal(60, 10),
      { kind: 'thing', thing: 'goal', at: [60, 70], turn: 180 },
      attack(60, 60, 'A'),
      defend(60, 24, 'D'),
      ball(60, 60),
      dribble([60, 60], [48, 50], [44, 40], [56, 36], [84, 39]),
      run([60, 24], [52, 30], [52, 33]),
    ),
  },
  {
    title: 'Press on the Bad Touch',
    setup: `Four against four in 24 x 16 m, with a line across the middle. One neutral player joins whoever has the ball.`,
    description: `The team without the ball waits behind the middle line. It goes when it sees one of three signs: a bad touch, a pass backwards, a receiver facing his own goal.
Then all go together for five seconds. If the ball is not won by then, drop and wait for the next sign.
A ball won in the other half counts double.`,
    coachingPoints: `- The nearest player goes at full speed and closes the way back.
- Everybody else moves up with him. One alone is only running.
- Call it: one word that everybody knows.
- After a win look forward first.`,
    progression: `The team with the ball gets a point for twelve passes, so that waiting costs something.`,
    diagram: diagram(
      'football-open',
      zone(61, 5, 54, 70),
      attack(22, 20),
      attack(22, 58),
      attack(38, 38),
      attack(46, 64),
      neutral(50, 16, 'N'),
      defend(66, 22),
      defend(68, 42),
      defend(70, 62),
      defend(88, 34),
      ball(38, 38),
      pass([38, 38], [22, 58]),
      run([68, 42], [54, 48], [30, 56]),
      run([66, 22], [52, 26], [43, 34]),
      run([70, 62], [62, 66], [52, 65]),
    ),
  },
];

/**
 * Headings and real categories share one array, and a heading applies by its position, just before
 * the category it introduces. Heading entries have a type and a title but no folder, description
 * or drills, so code that walks through categories has to allow for missing drills. Moving a
 * category without its heading would put it under the wrong one. The two category titles contain
 * the entity &amp; and are therefore already escaped for HTML, whereas the folders write out
 * 'and'.
 */
export const football: SportLibrary = {
  sport: 'Football',
  letter: 'F',
  firstId: 26_001,
  categories: [
    { type: 'mainHeading', catTitle: 'With the Team' },
    {
      catTitle: 'Passing &amp; Finishing',
      catFolder: 'passing-and-finishing',
      description: 'Combinations that end with a shot.',
      drills: passing,
    },
    { type: 'mainHeading', catTitle: 'On Your Own' },
    {
      catTitle: 'Dribbling &amp; Duels',
      catFolder: 'dribbling-and-duels',
      description: 'Keep it, beat somebody, win it back.',
      drills: duels,
    },
  ],
};
