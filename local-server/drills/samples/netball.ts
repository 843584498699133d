/*
 * Builds the netball sample library from two arrays of drills, one for circle play and one for
 * movement and defence. The pictures are computed as the module loads, and the exported object at
 * the end places each array in a category under its own heading. Two drills are featured, one with
 * a video and one with the shared animation, which gives the library both kinds of media. Their
 * titles are also keys for the comments in ratings.ts and have to match there letter for letter.
 */
import {
  attack,
  ball,
  cone,
  defend,
  diagram,
  hoop,
  neutral,
  pass,
  run,
  shot,
  text,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation, video } from './sample-media.ts';

/**
 * In the first picture three arrows meet at [67, 23]: the shooter's run ends there, the feeder's
 * pass arrives there and the shot leaves from there, so the catching point has to be changed in
 * all three. In the second the ball goes from WA at [30, 46] to C at [80, 50] and then in to [84,
 * 29], the end of the GS run. The two runs cross over in depth: GA goes from y 32 to 15 while GS
 * comes from y 16 to 29, which keeps one shooter near the post and one at the edge, as the
 * coaching points ask.
 */
const circle: DrillText[] = [
  {
    title: 'Catch, Turn and Shoot',
    featured: true,
    setup: `One shooting circle. A feeder at the edge, a shooter 3 m away with her back to the post, a defender half a step behind. Five balls beside the feeder.`,
    description: `The shooter holds the defender off, drives two steps towards the post and takes the pass above her head.
She lands on both feet, turns on the outside foot and shoots within three seconds of the catch.
Five balls, then rotate: shooter to defender, defender to feeder.
AUDIO DESCRIPTION ON`,
    coachingPoints: `- Call for the ball with the hand that is away from the defender.
- Catch high and keep the ball high. A ball at the waist invites a hand.
- Elbow under the ball, knees bend and stretch, fingers point into the ring.
- Watch the landing: if the feet are too close together, the shot falls short.`,
    progression: `The defender may jump for the shot from 0.9 m. Then let the shooter choose between a shot and a pass back to the feeder.`,
    media: video('netball-shot'),
    diagram: diagram(
      'netball-third',
      neutral(92, 38, 'F'),
      attack(60, 36, 'S'),
      defend(52, 32),
      ball(92, 38),
      run([60, 36], [66, 30], [67, 23]),
      pass([92, 38], [67, 23]),
      shot([67, 23], [61, 11]),
    ),
  },
  {
    title: 'Feeding round the Circle',
    setup: `Goal third with two shooters and two defenders inside the circle. Wing attack and centre stand outside it, 6 m apart.`,
    description: `The two feeders pass along the edge until a shooter is free. They have ten seconds, and nobody holds the ball for more than three.
The ball goes in only when the shooter has offered: a hand, a step, eyes.
Count the feeds that lead to a shot, not the goals. Seven out of ten is good.`,
    coachingPoints: `- Feeders stay on the line. Half a metre further out gives the defender a second more.
- Balance the circle: one shooter near the post, one at the edge.
- Use the bounce pass when the arms are up and the lob when they are down.
- Don't stare at the free shooter; look at the other one and pass.`,
    progression: `Add a defender on each feeder.`,
    diagram: diagram(
      'netball-third',
      attack(30, 46, 'WA'),
      attack(80, 50, 'C'),
      attack(74, 16, 'GS'),
      attack(46, 32, 'GA'),
      defend(67, 22),
      defend(54, 27),
      ball(30, 46),
      pass([30, 46], [80, 50]),
      run([46, 32], [42, 24], [47, 15]),
      run([74, 16], [82, 21], [84, 29]),
      pass([80, 50], [84, 29]),
    ),
  },
];

/**
 * The three hoops stand at x 36, 52 and 68, and the run is cut into three hops that stop one unit
 * before a hoop and start again one unit after it: 35 then 37, 51 then 53, and 67 at the last. One
 * single path would hide the landings. In the centre pass drill the pass and the WA run both end
 * at [70, 50], while the GA run leads its defender away to y 26; WA's own defender has no run. In
 * the last drill the pass has a middle point at [62, 20], which bends it away from the straight
 * line along y 40.
 */
const movement: DrillText[] = [
  {
    title: 'One-Two Landing',
    setup: `Three hoops in a line, 3 m apart, and a thrower 6 m beyond the last one. Groups of four.`,
    description: `The player runs and lands at every hoop: one foot in it, then the other beside it. At the last one the ball is caught in the air.
The first foot stays. Pivot on it, show the ball to the side and pass back.
Start without a ball, then a thrown ball, then a defender who shadows the run.`,
    coachingPoints: `- "One" is loud, "two" is soft: let them say it aloud.
- Bend the knee on the first contact; a straight leg jumps on and that is footwork.
- Land side-on so that the pivot is only a quarter turn.
- Both landings, left first and right first. Nobody is free to choose in a match.`,
    progression: `The thrower calls "left" or "right" while the ball is in the air.`,
    diagram: diagram(
      'hall',
      attack(12, 40, 'A'),
      hoop(36, 40),
      hoop(52, 40),
      hoop(68, 40),
      neutral(100, 40, 'T'),
      ball(100, 40),
      run([12, 40], [24, 33], [35, 37]),
      run([37, 36], [44, 31], [51, 36]),
      run([53, 36], [60, 31], [67, 36]),
      pass([100, 40], [72, 40]),
      text(68, 50, 'one, two'),
    ),
  },
  {
    title: 'Split the Centre Pass',
    featured: true,
    setup: `Centre third. The centre has the ball in the circle, wing attack and goal attack wait behind the line with a defender each.`,
    description: `On the whistle goal attack sprints across the front and takes her defender with her. Wing attack holds for one second and drives into the space.
The pass has to leave the hands within three seconds. After the catch both attackers go on to the goal third.
Ten centre passes, then the defenders attack.`,
    coachingPoints: `- The first run is a decoy but must look like the real one.
- Drive at an angle to the ball, never in a curve away from it.
- Centre: land, look at both, pass in front of the runner's chest.
- When both run at once, both are marked. Ask for the one-second wait.`,
    progression: `Defenders may choose to double the wing attack. Who sees it first?`,
    media: animation,
    diagram: diagram(
      'netball-full',
      attack(60, 40, 'C'),
      attack(83, 27, 'GA'),
      attack(83, 54, 'WA'),
      defend(82, 36),
      defend(83, 62),
      ball(60, 40),
      run([83, 27], [74, 22], [64, 20]),
      run([82, 36], [76, 29], [69, 26]),
      run([83, 54], [76, 53], [70, 50]),
      pass([60, 40], [70, 50]),
    ),
  },
  {
    title: 'Hands over the Ball',
    setup: `Pairs with a ball and a third player as receiver, 5 m away. A cone marks 0.9 m in front of the passer.`,
    description: `The defender recovers from the mark to the cone as soon as the passer has caught the ball, stretches both arms over it and follows every movement.
The passer has three seconds. A touched ball counts one point, an intercepted one three.
Six passes, then change places clockwise.`,
    coachingPoints: `- Distance first, arms second. An arm that goes up too near costs a penalty.
- Weight on the front of the feet, ready to jump or to turn.
- Watch the ball and not the eyes; good passers lie with their eyes.
- After the pass turn at once and find your player.`,
    progression: `Two receivers, so that the defender has to close one side.`,
    diagram: diagram(
      'hall',
      attack(34, 40, 'A'),
      defend(43, 40, 'D'),
      cone(39, 49),
      attack(92, 40, 'B'),
      ball(32, 36),
      pass([34, 40], [62, 20], [92, 40]),
      run([43, 40], [58, 35], [74, 37]),
    ),
  },
];

/**
 * Both headings are followed by one category each, and the link between them is position only, so
 * a heading and its category should be moved together. Hockey starts at 21_001 and this library at
 * 22_001, which leaves a thousand numbers between the two starting points.
 */
export const netball: SportLibrary = {
  sport: 'Netball',
  letter: 'N',
  firstId: 22_001,
  categories: [
    { type: 'mainHeading', catTitle: 'Attack' },
    {
      catTitle: 'Shooting &amp; Circle Play',
      catFolder: 'shooting-and-circle-play',
      description: 'Get free, get the ball, get it in.',
      drills: circle,
    },
    { type: 'mainHeading', catTitle: 'All Positions' },
    {
      catTitle: 'Movement &amp; Defence',
      catFolder: 'movement-and-defence',
      description: 'Footwork, drives, and arms in the way.',
      drills: movement,
    },
  ],
};
