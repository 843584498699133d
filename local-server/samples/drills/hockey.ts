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
  run,
  shot,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';

const passing: DrillText[] = [
  {
    title: 'Give and Go into the Circle',
    featured: true,
    setup: `Half a pitch with a goalkeeper. Player A starts on the 23 m line with a ball, player B stands 10 m ahead at the top of the circle. One defender works between them.`,
    description: `A passes to B and runs past the defender without slowing down.
B plays the ball back first time into the space in front of A.
A takes the ball over the circle line at speed and shoots within two touches.
Change roles after every shot; the next pair starts on the coach's call.`,
    coachingPoints: `- Pass firmly to the right foot of the receiver, so that the ball comes back without a stop.
- Run before the ball has arrived: the first three steps beat the defender.
- B opens the body to see both the ball and the runner.
- First touch goes forwards, never back towards the defender.`,
    progression: `Let the defender start level with A, then let B choose between the return pass and a turn to shoot.`,
    diagram: diagram(
      'hockey-half',
      attack(40, 62, 'A'),
      attack(76, 46, 'B'),
      defend(56, 46),
      keeper(60, 10),
      ball(43, 64),
      pass([40, 62], [76, 46]),
      run([40, 62], [34, 44], [46, 30]),
      pass([76, 46], [46, 30]),
      shot([46, 30], [60, 8]),
    ),
  },
  {
    title: 'Four-Corner Push Passing',
    setup: `A square of 12 m with a cone at each corner and two players behind each cone. Start with one ball, add a second when the rhythm holds.`,
    description: `The first player pushes the ball along the side to the next corner and follows the pass to the back of that line.
The receiver takes the ball on the open stick, moves it across the body and pushes on.
After two minutes turn the direction, so that everybody also receives on the reverse side.`,
    coachingPoints: `- Low body, left hand at the top of the stick, weight through the ball.
- Ask for the ball with the stick on the ground where you want it.
- Receive with a soft stick and move off in the same touch.
- Look up between the first touch and the pass.`,
    progression: `Call "back" at any time: the next pass returns to the corner it came from.`,
    diagram: diagram(
      'grass',
      coneBox(32, 16, 56, 48),
      attack(26, 66, 'A'),
      attack(94, 66, 'B'),
      attack(94, 14, 'C'),
      attack(26, 14, 'D'),
      ball(29, 68),
      pass([26, 66], [94, 66]),
      pass([94, 66], [94, 14]),
      pass([94, 14], [26, 14]),
      pass([26, 14], [26, 66]),
      run([26, 66], [60, 74], [90, 70]),
    ),
  },
  {
    title: 'Third Player Run',
    setup: `An area 30 m long and 20 m wide with a small goal at the far end. Three attackers in a triangle, one passive defender in the middle.`,
    description: `A passes to B, who has moved towards the ball. As the ball travels, C starts a run from behind the defender.
B sets the ball back to A, and A plays it straight into the path of C.
C finishes into the small goal. The pass that looks obvious is never the one that hurts: the third player is free because everybody watches the first two.`,
    coachingPoints: `- C waits until B has touched the ball, then goes at full speed.
- B's set pass is soft and played into A's step.
- A disguises the last pass: eyes on B, ball to C.`,
    progression: `Make the defender live, then add a second one who starts on C.`,
    diagram: diagram(
      'grass',
      goal(60, 10),
      attack(34, 62, 'A'),
      attack(60, 46, 'B'),
      attack(90, 54, 'C'),
      defend(66, 32),
      ball(37, 64),
      pass([34, 62], [60, 46]),
      pass([58, 48], [38, 56]),
      pass([38, 56], [80, 24]),
      run([90, 54], [92, 36], [80, 24]),
      shot([80, 24], [62, 12]),
    ),
  },
];

const dribbling: DrillText[] = [
  {
    title: 'Zig-Zag under Pressure',
    setup: `Two lanes 15 m long, each with five cones set 2 m apart from left to right. A player with a ball at the start of each lane, a chaser 3 m behind.`,
    description: `On the whistle both dribblers carry the ball around every cone, changing side with a short drag.
The chaser starts a second later and tries to touch the dribbler's back before the last cone.
Walk back along the outside, swap roles, repeat four times.`,
    coachingPoints: `- Keep the ball in front of the right foot, away from the feet.
- Small steps before the change of direction, long ones after it.
- Turn the left wrist over fully for the reverse side.
- Eyes up at every second cone: name the number that the coach shows.`,
    progression: `Put a small goal after the last cone and finish with a push pass under the chaser's pressure.`,
    diagram: diagram(
      'grass',
      attack(14, 40, 'A'),
      defend(4, 40),
      ball(18, 42),
      cone(30, 30),
      cone(46, 50),
      cone(62, 30),
      cone(78, 50),
      cone(94, 30),
      dribble([14, 40], [30, 24], [46, 56], [62, 24], [78, 56], [94, 24], [110, 40]),
    ),
  },
  {
    title: 'Left, Right, Gone',
    setup: `A channel 8 m wide and 15 m long with a defender on a line in the middle. The attacker starts with a ball at one end.`,
    description: `The attacker drives straight at the defender's front foot, shows the ball to the left and drags it to the right.
The defender may only move along the line.
Score a point for every clean run through the far end, lose one for a ball off the channel.`,
    coachingPoints: `- Attack the front foot: a planted defender can't turn.
- Make the fake early, a stick and a half away.
- The drag is sideways, the next touch is forwards and long.
- Speed up after the move, not before it.`,
    progression: `Let the defender leave the line once the ball has passed it, then play two against two.`,
    diagram: diagram(
      'grass',
      coneBox(40, 6, 40, 68),
      attack(60, 68, 'A'),
      defend(60, 38),
      ball(63, 66),
      dribble([60, 68], [56, 50], [70, 42], [68, 14]),
      zone(40, 36, 40, 5),
    ),
  },
];

const shooting: DrillText[] = [
  {
    title: 'Quick Release from the Top',
    featured: true,
    setup: `Circle with a goalkeeper. Six balls along the top of the circle, a feeder on each side, one shooter.`,
    description: `The left feeder passes hard across the top. The shooter meets the ball, takes it once across the body and hits within a second.
Turn at once for the ball from the right.
Six shots, then change: thirty seconds of work, ninety of rest.`,
    coachingPoints: `- Feet are moving before the pass leaves the stick.
- First touch sets the ball outside the right foot, ready to strike.
- Aim for the far side of the goal, low.
- Follow every shot for the rebound.`,
    progression: `Add a defender who runs out from the post when the feeder passes.`,
    diagram: diagram(
      'hockey-circle',
      keeper(60, 13),
      attack(60, 56, 'S'),
      neutral(18, 50, '1'),
      neutral(102, 50, '2'),
      ball(22, 52),
      pass([18, 50], [54, 54]),
      pass([102, 50], [66, 54]),
      shot([60, 56], [54, 11]),
    ),
  },
  {
    title: 'Rebound Alley',
    setup: `Goalkeeper in goal, two attackers 4 m out at either post, the coach with ten balls at the penalty spot.`,
    description: `The coach shoots at the pads. Whatever comes off belongs to the attackers: first touch or second touch into the goal, never a third.
If the goalkeeper clears over the circle line, the ball is dead and the next one comes at once.`,
    coachingPoints: `- Stick on the ground before the shot, not after it.
- Take one step towards the ball, don't wait for it.
- The far attacker covers the second post.
- Goalkeeper: clear wide, never back into the middle.`,
    progression: `Add one defender; then count goals against clearances out of ten.`,
    diagram: diagram(
      'hockey-circle',
      keeper(60, 13),
      attack(42, 24, 'A'),
      attack(78, 24, 'B'),
      neutral(60, 46, 'C'),
      ball(60, 42),
      shot([60, 46], [60, 18]),
      pass([58, 16], [46, 26]),
      run([42, 24], [47, 27]),
      run([78, 24], [70, 16]),
    ),
  },
];

const defending: DrillText[] = [
  {
    title: 'Channel and Tackle',
    setup: `A lane 12 m wide along the sideline, 25 m long. The attacker starts with a ball, the defender 5 m in front.`,
    description: `The defender runs back with the attacker, always a stick's length away, and steers the ball to the sideline.
The tackle comes only when the ball leaves the stick or the line is near.
A clean win counts two points, a ball off the pitch one.`,
    coachingPoints: `- Angle your body: show one way, close the other.
- Stay on the balls of your feet, stick low in the left hand.
- Jab to make the attacker look down, don't dive in.
- Win the ball with the feet in place first, the stick second.`,
    progression: `Give the attacker a team mate who arrives after three seconds.`,
    diagram: diagram(
      'grass',
      coneBox(76, 4, 36, 72),
      attack(88, 70, 'A'),
      defend(90, 52, 'D'),
      ball(91, 68),
      dribble([88, 70], [94, 44], [106, 20]),
      run([90, 52], [90, 34], [100, 20]),
    ),
  },
  {
    title: 'Two Against One Recovery',
    setup: `Half a pitch. Two attackers start on the 23 m line, one defender at the top of the circle, a second defender 8 m behind the attackers.`,
    description: `Play starts with a pass between the attackers. The first defender holds them up for as long as it takes the second one to get back.
Attackers have eight seconds to score; after that the defenders have won.`,
    coachingPoints: `- First defender: retreat, stay between the two, never tackle alone.
- Talk: "Hold!" and "I'm left!" change the whole picture.
- Recovering defender runs to the goal first, to the ball second.
- Attackers: draw the defender, then release.`,
    progression: `Start the recovering defender further away, then add a third attacker.`,
    diagram: diagram(
      'hockey-half',
      keeper(60, 10),
      attack(44, 56, 'A'),
      attack(78, 56, 'B'),
      defend(60, 36, '1'),
      defend(60, 76, '2'),
      ball(47, 58),
      pass([44, 56], [78, 56]),
      run([78, 56], [76, 34]),
      run([60, 76], [58, 60], [56, 28]),
    ),
  },
];

export const hockey: SportLibrary = {
  sport: 'Hockey',
  letter: 'H',
  firstId: 21_001,
  categories: [
    { type: 'mainHeading', catTitle: 'Technique' },
    {
      catTitle: 'Passing &amp; Receiving',
      catFolder: 'passing-and-receiving',
      description: 'Push, slap and receive on the move, alone and under pressure.',
      drills: passing,
    },
    {
      catTitle: 'Dribbling',
      catFolder: 'dribbling',
      description: 'Carry the ball past people, not around cones alone.',
      drills: dribbling,
    },
    { type: 'mainHeading', catTitle: 'In the Circle' },
    {
      catTitle: 'Shooting',
      catFolder: 'shooting',
      description: 'Early shots, rebounds and the far post.',
      drills: shooting,
    },
    { type: 'mainHeading', catTitle: 'Without the Ball' },
    {
      catTitle: 'Defending',
      catFolder: 'defending',
      description: 'Channel, delay, recover, win the ball.',
      drills: defending,
    },
  ],
};
