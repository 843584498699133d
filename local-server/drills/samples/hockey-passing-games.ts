/*
 * Holds hockey passing drills as two separate lists, one of games and one of practice under
 * pressure. Unlike the basketball, cricket and football samples it builds no library object, so
 * sport, category and folder have to come from the code that imports the lists.
 */
import {
  attack,
  ball,
  coneBox,
  defend,
  diagram,
  goal,
  neutral,
  pass,
  run,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText } from './sample-drill.ts';

/**
 * The pictures show one typical move and fewer players than the text asks for. In the first, the
 * passer at 34, 24 runs on to 66, 16 after releasing the ball. In the second, the ball goes from
 * 36, 62 to the neutral player and on to 84, 60, a different attacker, which is what scores.
 */
export const passingGames: DrillText[] = [
  {
    title: 'Ten Passes, One Goal',
    setup: `Half a pitch across, two teams of five and a small goal on each short side.`,
    description: `A team may score after ten passes in a row. The count is called aloud by everybody.
An interception sets it back to nought. Play three times four minutes.`,
    coachingPoints: `- The ball waits for nobody: the next pass is chosen before this one arrives.
- Two players offer themselves in front of the ball, one behind it.
- Count loudly. It makes the other team hurry.`,
    progression: `After the eighth pass only two touches are allowed.`,
    diagram: diagram(
      'hockey-open',
      goal(8, 40),
      goal(112, 40),
      attack(34, 24),
      attack(60, 60),
      attack(84, 26),
      defend(50, 38),
      defend(74, 46),
      ball(34, 24),
      pass([34, 24], [60, 60]),
      pass([60, 60], [84, 26]),
      run([34, 24], [48, 14], [66, 16]),
    ),
  },
  {
    title: 'The Floating Player',
    setup: `A square of 18 m, three against three, and one neutral player who always helps the side with the ball.`,
    description: `The side with the ball scores a point for every pass to the neutral player that comes back to somebody else.
Change the neutral player every two minutes.`,
    coachingPoints: `- The neutral player moves into the space that nobody looks at.
- Pass and leave. Who stands still is marked.`,
    progression: `The neutral player has one touch.`,
    diagram: diagram(
      'hockey-open',
      coneBox(30, 10, 60, 60),
      attack(36, 62),
      attack(84, 60),
      neutral(60, 22, 'N'),
      defend(54, 46),
      defend(70, 44),
      ball(36, 62),
      pass([36, 62], [60, 22]),
      pass([60, 22], [84, 60]),
    ),
  },
];

/**
 * The square starts at 32, 12 and is 56 wide, so its far corner is 88, 68 and its centre 60, 40.
 * The corner players and the worker stand exactly on these points; resizing the zone means moving
 * all five and their passes.
 */
export const passingUnderPressure: DrillText[] = [
  {
    title: 'Three Seconds to Choose',
    setup: `Four corners of 14 m with a player each, one worker in the middle and a defender who starts two metres behind.`,
    description: `The worker gets the ball with the defender on the way and has three seconds to find a free corner.
Eight balls, then everybody moves on by one place.`,
    coachingPoints: `- Look over the shoulder while the ball is on its way.
- The first touch goes away from the defender, the pass may then be simple.`,
    progression: `The defender starts one metre closer after every clean round.`,
    diagram: diagram(
      'hockey-open',
      zone(32, 12, 56, 56),
      neutral(32, 68, '1'),
      neutral(88, 68, '2'),
      neutral(88, 12, '3'),
      neutral(32, 12, '4'),
      attack(60, 40, 'A'),
      defend(60, 26),
      ball(32, 68),
      pass([32, 68], [60, 40]),
      run([60, 26], [60, 36]),
      pass([60, 40], [88, 68]),
    ),
  },
];
