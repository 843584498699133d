/*
 * Holds the five rugby drills of the sample library, in two arrays that the `rugby` object lists
 * as categories and `drillsOf` flattens into full drills. The diagrams are built while the module
 * loads, and in them the attack goes towards smaller y. Nothing links the items of a diagram:
 * where a run ends and a pass begins, the same pair of numbers is simply written twice. Whoever
 * moves a player must therefore change the player, the ball at his feet, his runs and the passes
 * that meet him.
 */
import {
  attack,
  bag,
  ball,
  cone,
  coneBox,
  defend,
  diagram,
  mat,
  pass,
  run,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation, libraryVideo } from './sample-media.ts';

/**
 * Both drills are featured, which uses up the two that a sport may have. The passes must not go
 * forward, so their y grows while the runs shrink it: in the first drill the ball is handed on at
 * y 26, 32, 38 and 44. In the second the looper's path dips to y 70, behind the second player at
 * 58, and ends at [74, 48], exactly where the return pass arrives. `libraryVideo` looks its clip
 * up at once, so a wrong name stops this module from loading. `animation` is one object shared
 * with other drills; don't change it in place.
 */
const handling: DrillText[] = [
  {
    title: 'Hands along the Line',
    featured: true,
    setup: `Four players in a line, each 4 m wide of the next and 2 m behind. A channel 22 m long, cones every 7 m.`,
    description: `The first player runs straight and passes at the first cone, the second passes at the next, and so the ball reaches the wing.
After the pass keep running: the line comes back with the ball going the other way.
Walk it once. Then at half speed, then flat out.`,
    coachingPoints: `- Run straight. Whoever drifts sideways pushes the wing off the pitch.
- Hands up early, fingers to the passer, a target at chest height.
- Turn the hips, swing the arms across the body, finish with the fingers at the receiver.
- Receivers arrive from deep. If they wait, they stand level and the pass goes forward.`,
    progression: `Two defenders with shields close the inside; the line must read how many passes it needs.`,
    media: libraryVideo('rugby-hands-along-the-line'),
    diagram: diagram(
      'rugby-open',
      attack(18, 44, '1'),
      attack(42, 52, '2'),
      attack(66, 60, '3'),
      attack(90, 68, '4'),
      ball(18, 44),
      run([18, 44], [18, 26]),
      run([42, 52], [42, 32]),
      pass([18, 26], [42, 32]),
      run([66, 60], [66, 38]),
      pass([42, 32], [66, 38]),
      run([90, 68], [90, 44]),
      pass([66, 38], [90, 44]),
      run([90, 44], [94, 12]),
    ),
  },
  {
    title: 'Loop and Extra Player',
    featured: true,
    setup: `Three attackers against three defenders in a channel 20 m wide. The middle attacker stands 5 m behind the first.`,
    description: `The first player passes and loops round the back of the second, who holds the ball long enough to keep a defender.
The short return pass makes a fourth player out of three. Pass on to the wing before the last defender arrives.
Six runs in each direction.`,
    coachingPoints: `- Second player: straight at the defender's inside shoulder. That is what opens the gap.
- Looper: sprint flat behind, then turn up hard. A wide curve arrives too late.
- The return pass is short and soft, given with the ball already turned outwards.`,
    progression: `The second player may keep the ball and go when the defenders follow the loop.`,
    media: animation,
    diagram: diagram(
      'rugby-open',
      attack(24, 50, '1'),
      attack(50, 58, '2'),
      attack(100, 66, '3'),
      defend(32, 16),
      defend(56, 16),
      defend(82, 16),
      ball(24, 50),
      pass([24, 50], [50, 58]),
      run([24, 50], [36, 70], [64, 68], [74, 48]),
      run([50, 58], [54, 40]),
      pass([54, 40], [74, 48]),
      run([74, 48], [76, 32]),
      run([100, 66], [100, 40]),
      pass([76, 32], [100, 40]),
    ),
  },
];

/**
 * No drill here sets `media` or `featured`, so `drillsOf` gives them the type "CHLK" and false. In
 * the ruck drill the carrier stops at y 34 and both supporters end at 36 and 38, that is behind
 * the ball, while the thief comes from the other side. The scrum half's run ends at [64, 44],
 * where one pass lands and the next starts. The kick is drawn with `pass`. All four chasers finish
 * at y 38 to show one straight line; that is also the near edge of the catcher's zone, which
 * covers y 24 to 38.
 */
const contact: DrillText[] = [
  {
    title: 'Tackle from the Knees',
    setup: `Pairs on soft ground, a mat where the ball carrier will fall. The tackler kneels on one knee, an arm's length away.`,
    description: `The carrier walks past. The tackler puts the near shoulder on the thigh, head behind the body, arms round both legs, and drives until the carrier sits on the mat.
Five on each shoulder. Then from a squat, then from standing, then at a walk.
Nobody goes on to the next step because of age; only because the last five were clean.`,
    coachingPoints: `- Head behind or beside the carrier, never in front. Stop the drill when you see it once.
- Eyes open, chin up, back straight.
- Squeeze with the arms: hands hold their own wrists.
- Carrier: ball to the chest, fall on the side, turn the ball back.`,
    progression: `The tackler starts 2 m away and chooses the shoulder by the carrier's step.`,
    diagram: diagram(
      'rugby-open',
      attack(60, 62, 'A'),
      defend(50, 44, 'D'),
      mat(62, 26),
      ball(60, 62),
      run([60, 62], [60, 36]),
      run([50, 44], [56, 42]),
      coneBox(36, 12, 48, 60),
    ),
  },
  {
    title: 'Two In, One Away',
    setup: `A carrier, two supporters and a scrum half; a defender with a tackle bag and another who comes to steal the ball.`,
    description: `The carrier runs into the bag, goes to ground and lays the ball back at arm's length.
The first supporter drives out the thief, the second one steps over the ball and looks forward. The scrum half has the ball away within three seconds.
Next bag, 8 m further on, other side. Three rucks are one run.`,
    coachingPoints: `- Come in through the gate, from behind the ball and from nowhere else.
- Shoulders above hips. Bind on a team mate, hit from low to high.
- If there is no thief, stay on your feet and save the energy.
- Count aloud: a ball that needs four seconds meets a set defence.`,
    progression: `Replace the bags by tacklers at half speed.`,
    diagram: diagram(
      'rugby-open',
      bag(46, 26),
      attack(46, 64, 'A'),
      attack(30, 70, '1'),
      attack(62, 70, '2'),
      attack(92, 36, '9'),
      defend(54, 14, 'T'),
      ball(46, 64),
      run([46, 64], [46, 34]),
      run([30, 70], [36, 46], [42, 36]),
      run([62, 70], [58, 50], [51, 38]),
      run([54, 14], [55, 27]),
      run([92, 36], [78, 36], [64, 44]),
      pass([46, 34], [64, 44]),
      pass([64, 44], [106, 66]),
    ),
  },
  {
    title: 'Kick, Chase, Connect',
    setup: `Half a pitch. A kicker near the halfway line, four chasers in line with him, a catcher between the 22 m line and the posts.`,
    description: `The kick goes high, so that it hangs for four seconds. The four run in one line and nobody is ahead of the kicker when he strikes.
The two nearest the ball go to the catcher, the outer two close the side lines.
Walk back and judge the line from behind. A dog-leg is where the counter-attack starts.`,
    coachingPoints: `- Chasers look left and right after three strides and mend the line.
- Nobody touches the catcher in the air: arrive as the feet land.
- Kicker: drop the ball, don't throw it, and follow as the last defender.`,
    progression: `The catcher gets two partners and may run, pass or kick back.`,
    diagram: diagram(
      'rugby-half',
      attack(60, 70, 'K'),
      attack(30, 70, '1'),
      attack(46, 70, '2'),
      attack(76, 70, '3'),
      attack(92, 70, '4'),
      defend(56, 30, 'F'),
      zone(42, 24, 30, 14),
      ball(60, 70),
      pass([60, 70], [56, 30]),
      run([30, 70], [28, 38]),
      run([46, 70], [47, 38]),
      run([76, 70], [68, 38]),
      run([92, 70], [92, 38]),
      cone(22, 43),
      cone(98, 43),
    ),
  },
];

/**
 * Ids come from the position: 24001 and 24002 for handling, 24101 to 24103 for contact, with codes
 * such as R24101. A drill inserted before others shifts the ids and codes of those after it, and
 * swapping the categories changes them all, so append new ones. A category has room for 100 drills
 * before its ids run into the next one, and an eleventh category would start at 25001, the first
 * id of tennis. Each drill carries `catFolder`, not the title, as its category. A category without
 * a folder would be dropped together with its drills.
 */
export const rugby: SportLibrary = {
  sport: 'Rugby',
  letter: 'R',
  firstId: 24_001,
  categories: [
    {
      catTitle: 'Handling &amp; Attack',
      catFolder: 'handling-and-attack',
      description: 'Straight runs, early hands, an extra player.',
      drills: handling,
    },
    {
      catTitle: 'Contact &amp; Kicking',
      catFolder: 'contact-and-kicking',
      description: 'Safe tackles, quick rucks, a chase in one line.',
      drills: contact,
    },
  ],
};
