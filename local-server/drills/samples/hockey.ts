/*
 * Holds the hockey sample drills as plain data and gathers them into the exported `hockey`
 * library. Five arrays of drills are built here and three more come from the two passing modules;
 * the category list at the end decides where each array goes. The pictures here are made by
 * `diagram` calls while the module loads, so an error thrown in one of them would stop the import,
 * and index.ts with it. Further on, ratings.ts matches comments and the coach's stars to drills by
 * exact title, so a changed title loses them without any error.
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
  run,
  shot,
  zone,
} from '../../pictures/diagram.ts';
import { passingGames, passingUnderPressure } from './hockey-passing-games.ts';
import { hockeyPassing } from './hockey-passing.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';
import { animation } from './sample-media.ts';

/**
 * The points of a path are tied to the markers only by their numbers. In the zig-zag the cones
 * stand at x 30, 46, 62, 78 and 94 with y switching between 30 and 50, and the dribble has one
 * point for each cone with the same x, six units outside it: y 24 for a cone at 30, y 56 for one
 * at 50. Move a cone alone and the line cuts through it or swings too wide. In the second picture
 * the dribble starts at the attacker's [60, 68], while the ball is set slightly beside it at (63,
 * 66).
 */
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
      'hockey-open',
      attack(16, 40, 'A'),
      defend(5, 40),
      ball(16, 40),
      cone(30, 30),
      cone(46, 50),
      cone(62, 30),
      cone(78, 50),
      cone(94, 30),
      dribble([16, 40], [30, 24], [46, 56], [62, 24], [78, 56], [94, 24], [110, 40]),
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
      'hockey-open',
      coneBox(40, 6, 40, 68),
      attack(60, 68, 'A'),
      defend(60, 38),
      ball(63, 66),
      dribble([60, 68], [56, 50], [70, 42], [68, 14]),
      zone(40, 36, 40, 5),
    ),
  },
];

/**
 * `featured` on the first drill does more than mark it: `madeUpStars` in ratings.ts then gives it
 * six to ten ratings of four or five stars, where an ordinary drill may get none. In its picture
 * both passes end at the shooter's [60, 39] and both shots start there, so moving the shooter
 * means changing five places. The shots end at x 53 and 67, seven units to either side of the
 * keeper at 60. In the second drill the arrow from [58, 16] to [46, 26] is the ball coming off the
 * pads, and attacker A's run ends right beside it at [47, 27].
 */
const shooting: DrillText[] = [
  {
    title: 'Quick Release from the Top',
    featured: true,
    media: animation,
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
      attack(60, 39, 'S'),
      neutral(18, 44, '1'),
      neutral(102, 44, '2'),
      ball(18, 44),
      ball(98, 47),
      pass([18, 44], [60, 39]),
      shot([60, 39], [53, 11]),
      pass([102, 44], [60, 39]),
      shot([60, 39], [67, 11]),
    ),
  },
  {
    title: 'Rebound Alley',
    setup: `Goalkeeper in goal, two attackers 4 m out at either post, the coach with ten balls at the top of the circle.`,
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

/**
 * Both pictures tell the story by where the runs begin and end. In the first, the attacker's path
 * and the defender's run start at their markers, [52, 70] and [46, 44], and close in on each
 * other: the last points, [82, 14] and [71, 18], are 11 units apart in x, after 20 between [76,
 * 34] and [56, 30]. In the second, defender 1 at y 29 stands between the attackers at y 41 and the
 * keeper at y 10, while defender 2 at y 53 starts behind them and runs to y 22. Swapping the two
 * labels would contradict the text.
 */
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
      'hockey-open',
      coneBox(30, 6, 60, 68),
      attack(52, 70, 'A'),
      defend(46, 44, 'D'),
      ball(52, 70),
      dribble([52, 70], [60, 50], [76, 34], [82, 14]),
      run([46, 44], [56, 30], [71, 18]),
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
      attack(44, 41, 'A'),
      attack(78, 41, 'B'),
      defend(60, 29, '1'),
      defend(60, 53, '2'),
      ball(47, 43),
      pass([44, 41], [78, 41]),
      run([78, 41], [76, 22]),
      run([60, 53], [54, 42], [50, 22]),
    ),
  },
];

/**
 * In the first drill the labels 1 to 3 give the order of the shots, and the keeper's arc has a
 * point for each: shot 1 ends exactly at its start [51, 14], shot 2 at [60, 22] near the middle
 * point [60, 20], shot 3 at [72, 15] near the end [69, 15]. Change the arc and the shots together.
 * In the second, the small goals at x 16 and 104 lie 44 units either side of 60, and the
 * clearances end three units short of them. Neither title has comments or coach stars in
 * ratings.ts, so these drills have only made-up ratings, possibly none.
 */
const goalkeeping: DrillText[] = [
  {
    title: 'Post to Post',
    setup: `Goalkeeper on the left post, three shooters round the edge of the circle, two balls each.`,
    description: `The first shot comes from the left, the second from the middle, the third from the right. The keeper sets the feet before every shot and moves on an arc, not on the line.
Shooters wait until the keeper stands. This is practice for the keeper, not for the scorers' list.
Three rounds of six shots with a minute between them.`,
    coachingPoints: `- Short side steps, head still, hands in front of the pads.
- Square to the ball, one step off the line.
- Kick through the ball to the side it came from.
- Watch the feet: crossing them means the next shot goes in.`,
    progression: `The middle shooter may pass to the right instead. The keeper must not leave early.`,
    diagram: diagram(
      'hockey-circle',
      keeper(51, 14),
      attack(30, 32, '1'),
      attack(60, 44, '2'),
      attack(90, 32, '3'),
      ball(30, 32),
      ball(60, 44),
      ball(90, 32),
      shot([30, 32], [51, 14]),
      run([51, 14], [60, 20], [69, 15]),
      shot([60, 44], [60, 22]),
      shot([90, 32], [72, 15]),
    ),
  },
  {
    title: 'Clear and Reset',
    setup: `Goalkeeper in goal, a feeder with ten balls at the top of the circle, two small goals on the side lines of the circle.`,
    description: `The feeder plays along the ground to either pad. The keeper clears it into the nearer small goal and is back in stance before the next ball, which comes after two seconds.
Ten balls, then a rest of a minute. Eight clean clearances are a good round.`,
    coachingPoints: `- Knee over the ball, foot turned out, contact with the inside of the kicker.
- Eyes follow the ball to the foot, then go straight back to the feeder.
- Land balanced on both feet. Whoever falls back has kicked with a straight leg.`,
    progression: `An attacker stands 3 m out and pounces on everything that is cleared into the middle.`,
    diagram: diagram(
      'hockey-circle',
      keeper(60, 14),
      neutral(60, 40, 'F'),
      goal(16, 30),
      goal(104, 30),
      ball(60, 40),
      pass([60, 40], [60, 14]),
      pass([60, 14], [19, 31]),
      pass([60, 14], [101, 31]),
    ),
  },
];

/**
 * These drills bring their own `stars`, which ratings.ts uses as they are instead of making some
 * up. The array length sets the number of ratings, and the values go to people in order, authors
 * of comments first. For [4, 5, 3] on the last drill, account 4118 wrote the comment and gives 4,
 * then 4102 gives 5 and 4111 gives 3. The rule that a commenter gives at least four stars is not
 * applied to given values, so a low first number would stand beside a friendly comment. Keep at
 * least as many stars as the drill has comment threads, or a thread's rating is undefined.
 */
const penaltyCorners: DrillText[] = [
  {
    title: 'Inject, Trap, Strike',
    setup: `An injector on the back line 10 m from the post, a trapper and a striker at the top of the circle. Six balls. No defenders at first.`,
    description: `The injector pushes the ball out flat and hard. The trapper stops it dead just outside the circle and rolls it in with the same touch; the striker is already moving.
From the injection to the shot it should take less than two seconds. Time it: that is how long the first runner needs.`,
    coachingPoints: `- Injector: long step, drag the ball, finish with the stick pointing at the trapper.
- Trapper: low, stick flat, ball still. Half a turn of the ball spoils the hit.
- Striker: the last step lands beside the ball, not behind it.
- A slow injection can't be repaired by anybody afterwards.`,
    progression: `Send one runner from the goal, then the whole defence.`,
    stars: [4, 4, 4, 4],
    diagram: diagram(
      'hockey-circle',
      keeper(60, 13),
      attack(33, 9, 'I'),
      attack(54, 50, 'T'),
      attack(64, 58, 'S'),
      ball(33, 9),
      pass([33, 9], [54, 50]),
      run([64, 58], [61, 45]),
      shot([58, 41], [66, 10]),
    ),
  },
  {
    title: 'Slip Left',
    setup: `The full corner unit: injector, trapper, striker and a slip player 4 m to the left. One runner and a goalkeeper defend.`,
    description: `Everything looks like the straight shot. The striker swings over the ball, the trapper slips it 4 m to the left instead.
The runner is committed to the striker's line by then, and the slip player shoots past the keeper's right foot.
Practise five straight shots and five slips in random order; the trapper calls it in a whisper.`,
    coachingPoints: `- The fake swing has to be a whole one. Defenders read half a swing at once.
- Slip pass: firm, along the ground, in front of the left player.
- The injector runs in to the near post for the rebound.`,
    progression: `The slip player passes on to the injector at the post when the keeper comes out.`,
    stars: [5, 5, 5],
    diagram: diagram(
      'hockey-circle',
      keeper(60, 13),
      attack(33, 9, 'I'),
      attack(62, 50, 'T'),
      attack(74, 57, 'S'),
      attack(44, 48, 'L'),
      defend(66, 32),
      ball(33, 9),
      pass([33, 9], [62, 50]),
      pass([62, 50], [48, 40]),
      run([44, 48], [46, 42]),
      shot([48, 39], [53, 10]),
      run([33, 9], [42, 17], [50, 16]),
    ),
  },
  {
    title: 'First Runner, Second Runner',
    setup: `The defending unit: goalkeeper, two runners, one player beside each post. The attackers take ten corners at match speed.`,
    description: `The first runner sprints straight at the ball with the stick on the shooting line. The second runner goes to the slip on the left and is always a metre behind.
The post players hold until the shot, then clear what the keeper leaves.
Talk about every corner for ten seconds before the next one. What did the attackers show before the injection?`,
    coachingPoints: `- Mask and gloves on, no exceptions.
- First runner: come from the keeper's left, so that the keeper can see the ball.
- Run through the ball, not up to it.
- After a clearance everybody leaves the circle together.`,
    progression: `The attackers choose between three variations. The defence has to call what it sees.`,
    stars: [4, 5, 3],
    diagram: diagram(
      'hockey-circle',
      keeper(60, 18),
      defend(65, 7, '1'),
      defend(55, 7, '2'),
      defend(77, 12),
      defend(43, 12),
      attack(16, 10, 'I'),
      attack(66, 54, 'S'),
      attack(36, 50, 'L'),
      ball(66, 54),
      run([65, 7], [72, 26], [68, 47]),
      run([55, 7], [50, 26], [39, 43]),
    ),
  },
];

/**
 * The category list is flat: an entry with a `type` carries only a title, and nothing but its
 * position ties it to the categories after it. Moving Penalty Corners without the Set Pieces entry
 * before it would leave that entry without its category. The order here is independent of the
 * order of the arrays above; `defending` is declared third but listed after `penaltyCorners`. The
 * arrays are constants read while this object is built, so they must stay above it. Titles hold
 * ready HTML entities such as `&amp;`, so escaping them once more would show the entity itself.
 * Indoor Hockey has an empty array, which makes it a category without drills.
 */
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
      drills: hockeyPassing,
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
    {
      catTitle: 'Goalkeeping',
      catFolder: 'goalkeeping',
      description: 'Feet first: angles, clearances, the second save.',
      drills: goalkeeping,
    },
    { type: 'subFolder', catTitle: 'Set Pieces' },
    {
      catTitle: 'Penalty Corners',
      catFolder: 'penalty-corners',
      description: 'Inject, trap and shoot; run out and clear.',
      drills: penaltyCorners,
    },
    { type: 'mainHeading', catTitle: 'Without the Ball' },
    {
      catTitle: 'Defending',
      catFolder: 'defending',
      description: 'Channel, delay, recover, win the ball.',
      drills: defending,
    },
    {
      catTitle: 'Indoor Hockey',
      catFolder: 'indoor-hockey',
      description: 'Nothing has been published here yet.',
      drills: [],
    },
    { type: 'mainHeading', catTitle: 'Passing, Match by Match' },
    {
      catTitle: 'Passing Games',
      catFolder: 'passing-games',
      description: 'Small sides, many touches, a score that everybody can follow.',
      drills: passingGames,
    },
    {
      catTitle: 'Passing under Pressure',
      catFolder: 'passing-under-pressure',
      description: 'Somebody is always on the way.',
      drills: passingUnderPressure,
    },
  ],
};
