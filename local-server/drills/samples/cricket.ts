/*
 * Holds the cricket sample drills as plain data: one list of skills, wrapped in a library with a
 * single category. Texts and diagram stand side by side in each entry and describe the same
 * exercise, so a change to the set-up usually needs a change to both. Two grounds are in use, the
 * pitch for bowling and batting and the oval for fielding, and coordinates chosen for one don't
 * carry over to the other.
 */
import {
  attack,
  ball,
  coach,
  cone,
  defend,
  diagram,
  disc,
  keeper,
  pass,
  ring,
  run,
  shot,
  stumps,
  text,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation } from './sample-media.ts';

/**
 * The geometry follows the texts. The strip begins at 69, 35 and measures 9 by 10, so the ball
 * that lands at 73, 40 is on it. The drive runs from 94, 40 to 28, 14 and is at about y 16.8 when
 * x is 35, near the middle of the gate between 30, 24 and 40, 9. Under the high ball, the caller's
 * run ends about 3 units from the ring's centre at 34, 40, and the partner's about 10 away, behind
 * him.
 */
const skills: DrillText[] = [
  {
    title: 'Six Balls, One Length',
    featured: true,
    setup: `A pitch or net lane without a batter. Mark a strip 2 m long that begins 6 m in front of the stumps, as wide as a bat is long.`,
    description: `Each bowler has six balls. A ball on the strip counts two points, one that would also hit the top of the stumps counts three, a wide takes one away.
Walk back slowly and think about one thing only. Bowl the next.
Spinners move the strip 2 m closer to the stumps.`,
    coachingPoints: `- Same run-up, same last step: mark the start with a disc and trust it.
- Front arm high, eyes level, head still at release.
- Too full means a late release, too short an early one.
- Follow through towards the target, then off the pitch.`,
    progression: `A batter stands in without a bat. Then with one.`,
    media: animation,
    diagram: diagram(
      'cricket-pitch',
      zone(69, 35, 9, 10),
      attack(6, 47, 'B'),
      disc(6, 56),
      keeper(114, 40),
      ball(6, 47),
      run([6, 47], [12, 46], [19, 45]),
      pass([19, 45], [73, 40]),
      shot([75, 40], [103, 40]),
      text(73, 54, 'length'),
    ),
  },
  {
    title: 'Drive through the Gate',
    featured: true,
    setup: `Batter at the crease, a feeder 8 m away with ten balls, two cones 4 m apart at mid-off, 15 m from the bat.`,
    description: `The feeder throws underarm, so that the ball bounces once and arrives just in front of the pad.
Step to the ball, bend the front knee, meet it under the eyes and hit it along the ground through the gate.
Ten balls each. A ball in the air counts nothing, however far it flies.`,
    coachingPoints: `- Head first: it leads the shoulder, the shoulder leads the foot.
- High front elbow, soft bottom hand.
- Swing straight and let the ball come. Reaching for it is what puts it in the air.
- Hold the finish until the ball has passed the gate.`,
    progression: `Move the gate to extra cover, then let the feeder vary the length. Short balls are left alone.`,
    media: animation,
    diagram: diagram(
      'cricket-pitch',
      attack(97, 44, 'B'),
      coach(61, 42, 'F'),
      cone(30, 24),
      cone(40, 9),
      ball(61, 42),
      pass([61, 42], [97, 44]),
      shot([94, 40], [28, 14]),
    ),
  },
  {
    title: 'Attack the Stumps',
    setup: `One set of stumps, a keeper behind it, four fielders in a ring 35 m away. The coach hits along the ground.`,
    description: `The fielder runs in, picks up with one hand beside the outside foot and throws underarm at the stumps without stopping.
The fielder opposite backs up, always. Eight balls each; a direct hit counts three, a clean pick-up one.
Then throw overarm from 25 m, with a turn after the pick-up.`,
    coachingPoints: `- Attack the ball, don't wait for it: every step saves a run.
- Low from ten metres out, fingers down, eyes behind the ball.
- Release at the knee and follow the throw with the hand.
- No back-up, no throw. Four overthrows lose more matches than one run.`,
    progression: `Add two runners who try to steal a single.`,
    diagram: diagram(
      'cricket-oval',
      stumps(66, 40),
      keeper(72, 40),
      coach(62, 50, 'C'),
      defend(30, 34, '1'),
      defend(44, 62, '2'),
      defend(92, 44, '3'),
      defend(62, 14, '4'),
      ball(62, 50),
      pass([62, 50], [42, 42]),
      run([30, 34], [36, 36], [42, 42]),
      shot([42, 42], [64, 39]),
      run([92, 44], [82, 40]),
    ),
  },
  {
    title: 'Under the High Ball',
    setup: `Pairs of fielders 40 m from the coach, who hits or throws high balls. A circle of 6 m marks where a catch is worth double.`,
    description: `One fielder calls before the ball has reached its highest point. The other goes behind him and stays quiet.
Sprint first, then get still: a catch on the run is plan B.
Six each, with a minute between. Cold hands drop balls, so start with soft ones in April.`,
    coachingPoints: `- Call loudly, once, with your name.
- Hands together at eye level, fingers up or down but decided early.
- Give with the ball to the chest.
- Take the ball late. Snatching is the usual reason for a drop.`,
    progression: `Turn round on the coach's call and find the ball in the air.`,
    diagram: diagram(
      'cricket-oval',
      coach(60, 46, 'C'),
      defend(38, 62, '1'),
      defend(30, 22, '2'),
      ring(34, 40, 8),
      ball(60, 46),
      pass([60, 46], [50, 30], [35, 38]),
      run([38, 62], [38, 52], [35, 43]),
      run([30, 22], [25, 30], [24, 38]),
    ),
  },
];

/**
 * The title holds an HTML entity: it is already escaped text, and escaping it a second time would
 * show the reader &amp; instead of an ampersand. The folder spells the same word as 'and', which
 * keeps the entity out of it. Anything that compares or searches titles has to reckon with the
 * escaped form.
 */
export const cricket: SportLibrary = {
  sport: 'Cricket',
  letter: 'C',
  firstId: 27_001,
  categories: [
    {
      catTitle: 'Bat, Ball &amp; Field',
      catFolder: 'bat-ball-and-field',
      description: 'One skill at a time, with a score to beat.',
      drills: skills,
    },
  ],
};
