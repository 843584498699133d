/*
 * Holds the basketball sample drills as plain data, grouped into two categories of one library
 * object. Each drill joins coaching texts with a diagram that is built when the module loads, from
 * markers and paths in the coordinates of the named court. Nothing links a marker to its paths
 * except equal numbers, so moving a player means changing each path that starts or ends there. The
 * texts are template literals: their line breaks are kept, and an indented continuation line would
 * carry its spaces into the text.
 */
import {
  attack,
  ball,
  coach,
  cone,
  defend,
  diagram,
  disc,
  dribble,
  pass,
  run,
  shot,
  text,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation } from './sample-media.ts';

/**
 * In these diagrams each path takes over where another ends. In the pick and roll the big player
 * runs from 48, 28 to the screen at 43, 43 and rolls from there to 64, 28; the guard's dribble
 * ends at 70, 46, where the pass to the roll begins. In the weave the three passes end where a run
 * ends: B at 42, 28, C at 66, 50 and finally A, who started the ball, at 94, 36. The shot leaves
 * from that last point.
 */
const offence: DrillText[] = [
  {
    title: 'Pick and Roll, Three Answers',
    featured: true,
    setup: `Half court, two against two. The guard has the ball on the wing, the big player stands on the elbow of the key.`,
    description: `The big player sets a screen on the guard's defender and stands still. The guard dribbles shoulder to shoulder past it.
As the defenders sort themselves out, the big player turns towards the ball and rolls to the basket. Pass, lay-up.
Play the same start three times: pass to the roll, shot behind the screen, drive to the basket. The defence decides which one is right.`,
    coachingPoints: `- Wait for the screen. A guard who leaves early earns the big player a foul.
- Screener: feet wide, arms crossed, no leaning.
- Pass with a bounce, past the hip of the defender who steps out.
- Guard, drag your defender one dribble further than feels comfortable.`,
    progression: `Add a shooter in the far corner and a helper who leaves him.`,
    media: animation,
    diagram: diagram(
      'basketball-half',
      attack(30, 44, 'G'),
      attack(48, 28, 'B'),
      defend(37, 38),
      defend(55, 21),
      ball(30, 44),
      run([48, 28], [48, 36], [43, 43]),
      dribble([30, 44], [44, 53], [70, 46]),
      run([43, 43], [56, 40], [64, 28]),
      pass([70, 46], [64, 28]),
      shot([64, 28], [60, 15]),
    ),
  },
  {
    title: 'Three-Player Weave',
    featured: true,
    setup: `Full court, three lines under one basket, the ball in the middle.`,
    description: `Pass to the side, run behind the player you passed to, keep running up the court. Everybody does the same; five passes bring the ball to the other basket.
The last receiver lays it in, the other two rebound. Come back the same way.
Twelve baskets in two minutes is a fair target for under-sixteens.`,
    coachingPoints: `- Run behind the receiver, wide, then curve back towards the basket.
- The pass goes in front, at chest height, without a dribble.
- Look where the run will be, not where the runner is.
- If it gets narrow, somebody forgot to run wide. It is nearly always the passer.`,
    progression: `At the second basket the scorer defends and the other two attack: two against one all the way back.`,
    media: animation,
    diagram: diagram(
      'basketball-full',
      attack(20, 40, 'A'),
      attack(20, 18, 'B'),
      attack(20, 62, 'C'),
      ball(20, 40),
      run([20, 18], [32, 20], [42, 28]),
      pass([20, 40], [42, 28]),
      run([20, 62], [44, 60], [66, 50]),
      pass([42, 28], [66, 50]),
      run([20, 40], [40, 14], [70, 18], [94, 36]),
      pass([66, 50], [94, 36]),
      shot([94, 36], [107, 39]),
    ),
  },
];

/**
 * These entries leave out featured and media, which are optional. The five discs of the first
 * drill come from a mapped list, so diagram receives an array among its single items; the
 * shooter's run ends at 58, 41, close to the middle disc at 60, 37. In the close-out the ball
 * starts with the defender at 60, 22 and the dribble begins where his pass arrives, at 60, 56. For
 * boxing out each defender stands between an attacker and the basket, as 46, 25 does for the
 * attacker at 40, 30.
 */
const fundamentals: DrillText[] = [
  {
    title: 'Five Spots, Ten Makes',
    setup: `Pairs with one ball. Five discs on an arc 4 m from the basket: two corners, two wings, the middle.`,
    description: `The shooter takes a pass on the move, steps into the shot and goes on to the next disc only after two makes.
The partner rebounds and passes. Whoever has been round in the shortest time tells the others how.
Beginners start at 2.5 m. Distance comes after form.`,
    coachingPoints: `- Feet ready before the ball arrives, right foot slightly ahead for right-handers.
- Same follow-through each time: wrist bent, hold it until the ball is in.
- Misses left or right come from the elbow, misses short from the legs.`,
    progression: `One dribble to the side before the shot; then move the discs behind the three-point line.`,
    diagram: diagram(
      'basketball-half',
      [
        [36, 14],
        [43, 29],
        [60, 37],
        [77, 29],
        [84, 14],
      ].map(([x, y]) => disc(x, y)),
      attack(43, 34, 'S'),
      attack(66, 20, 'P'),
      ball(66, 20),
      pass([66, 20], [43, 34]),
      shot([43, 34], [57, 15]),
      run([43, 34], [50, 42], [58, 41]),
    ),
  },
  {
    title: 'Close Out and Stay',
    setup: `A defender under the basket with the ball, an attacker on the three-point line opposite.`,
    description: `The defender passes and sprints after the ball. The last three steps are short, one hand is up, the hips are low.
Now it is one against one with at most three dribbles.
The defender stays in until he has stopped two attacks in a row. That can take a while, and that is the point.`,
    coachingPoints: `- Sprint two thirds, chop one third. Flying past is worse than arriving late.
- Hand to the ball, chest to the attacker, outside foot in front.
- Give the drive to the baseline side, where the help is.
- Slide, don't cross the feet until you are beaten.`,
    progression: `The attacker has two team mates at the wings to pass to.`,
    diagram: diagram(
      'basketball-half',
      defend(60, 22, 'D'),
      attack(60, 56, 'A'),
      ball(60, 22),
      pass([60, 22], [60, 56]),
      run([60, 22], [68, 34], [66, 48]),
      dribble([60, 56], [50, 46], [46, 28], [55, 17]),
    ),
  },
  {
    title: 'Box Out, Then Jump',
    setup: `Three attackers in a half circle 4 m from the basket, a defender in front of each. The coach shoots from the wing.`,
    description: `On the shot every defender finds a body, turns and sits on it. Only then look for the ball.
A defensive rebound counts one point, an offensive one two. The first side with seven stays on.
Let the ball drop on the floor once in the early rounds: if it bounces untouched, the boxing out was good.`,
    coachingPoints: `- Contact first: forearm, then a quick turn, then the back.
- Low and wide. Whoever stands upright is pushed under the basket.
- Go up with both hands and come down with the elbows out.
- First look after the rebound goes to the side line.`,
    progression: `After a defensive rebound play out to halfway against the three attackers.`,
    diagram: diagram(
      'basketball-half',
      coach(90, 40, 'C'),
      attack(40, 30),
      attack(60, 42),
      attack(80, 15),
      defend(46, 25),
      defend(60, 33),
      defend(72, 13),
      cone(60, 62),
      ball(90, 40),
      shot([90, 40], [63, 15]),
      text(60, 69, 'outlet'),
    ),
  },
];

/**
 * The order of the categories and of the drills in them is the order of these arrays. Each
 * category refers to a list declared above, so both constants must be initialised before this
 * object is built; moving it above them would throw a ReferenceError on import. catFolder is a
 * lower-case, hyphenated form of catTitle, as in 'team-offence' for 'Team Offence', and has to be
 * changed by hand along with the title.
 */
export const basketball: SportLibrary = {
  sport: 'Basketball',
  letter: 'B',
  firstId: 23_001,
  categories: [
    {
      catTitle: 'Team Offence',
      catFolder: 'team-offence',
      description: 'Two- and three-player actions at match speed.',
      drills: offence,
    },
    {
      catTitle: 'Fundamentals',
      catFolder: 'fundamentals',
      description: 'Shoot, close out, rebound.',
      drills: fundamentals,
    },
  ],
};
