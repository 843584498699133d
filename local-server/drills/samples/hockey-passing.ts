/*
 * Builds a list of field hockey passing drills as plain data, pairing the coaching text of each
 * with a picture composed from small drawing helpers. The helpers return items, single or in
 * arrays, and diagram gathers them on a named pitch background, so a drill's players, ball and
 * arrows are all arguments of one call. This happens once, while the module loads, and importers
 * receive finished entries. Text and picture are linked only by the author's care: nothing here
 * derives a coordinate from the metres in the setup, or checks that an arrow matches the
 * description.
 */
import {
  attack,
  ball,
  cone,
  coneBox,
  defend,
  diagram,
  disc,
  dribble,
  dummy,
  goal,
  type Item,
  keeper,
  neutral,
  pass,
  ring,
  run,
  shot,
  text,
  zone,
} from '../../pictures/diagram.ts';
import type { DrillText } from './sample-drill.ts';
import { video } from './sample-media.ts';

/** Two cones, 9 units apart, to pass between. */
const gate = (x: number, y: number): Item[] => [cone(x, y - 4.5), cone(x, y + 4.5)];

/**
 * Arrows take coordinates, not players, so moving a player means editing every arrow that touches
 * the spot. In the first drill A's run and B's return pass both end at [46, 30], where the shot
 * starts; change one and the sequence breaks. Scale varies by drill: 25 m spans 40 units in the
 * long hit, 10 m spans 52 in five against two. In the gates race, gate(58, 56) puts cones at y
 * 51.5 and 60.5, and the runs end at x 45 and 71, 13 units either side. Template text keeps its
 * line breaks, so continuation lines stay unindented.
 */
export const hockeyPassing: DrillText[] = [
  {
    title: 'Give and Go into the Circle',
    featured: true,
    setup: `Half a pitch with a goalkeeper. Player A starts 14 m outside the 23 m line with a ball, player B stands 10 m ahead. One defender works between them.`,
    description: `A passes to B and runs past the defender without slowing down.
B plays the ball back first time into the space in front of A.
A takes the ball over the circle line at speed and shoots within two touches.
Change roles after every shot; the next pair starts on the coach's call.`,
    coachingPoints: `- Pass firmly to the right foot of the receiver, so that the ball comes back without a stop.
- Run before the ball has arrived: the first three steps beat the defender.
- B opens the body to see both the ball and the runner.
- First touch goes forwards, never back towards the defender.`,
    progression: `Let the defender start level with A, then let B choose between the return pass and a turn to shoot.`,
    media: video('hockey-give-and-go'),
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
After two minutes turn the direction, so that everybody also receives on the reverse side. At half speed it is a warm up.`,
    coachingPoints: `- Low body, left hand at the top of the stick, weight through the ball.
- Ask for the ball with the stick on the ground where you want it.
- Receive with a soft stick and move off in the same touch.
- Look up between the first touch and the pass.`,
    progression: `Call "back" at any time: the next pass returns to the corner it came from.`,
    diagram: diagram(
      'hockey-open',
      coneBox(37, 23, 46, 34),
      attack(28, 66, 'A'),
      attack(92, 66, 'B'),
      attack(92, 14, 'C'),
      attack(28, 14, 'D'),
      ball(28, 66),
      pass([28, 66], [92, 66]),
      pass([92, 66], [92, 14]),
      pass([92, 14], [28, 14]),
      pass([28, 14], [28, 66]),
      run([28, 66], [60, 74], [90, 71]),
    ),
  },
  {
    title: 'Third Player Run',
    setup: `An area 24 m long and 16 m wide with a small goal at the far end. Three attackers in a triangle, one passive defender in the middle.`,
    description: `A passes to B, who has moved towards the ball. As the ball travels, C starts a run from behind the defender.
B sets the ball back to A, and A plays it straight into the path of C.
C finishes into the small goal. The pass that looks obvious is never the one that hurts: the third player is free because everybody watches the first two.`,
    coachingPoints: `- C waits until B has touched the ball, then goes at full speed.
- B's set pass is soft and played into A's step.
- A disguises the last pass: eyes on B, ball to C.`,
    progression: `Make the defender live, then add a second one who starts on C.`,
    diagram: diagram(
      'hockey-open',
      goal(60, 10),
      attack(30, 66, 'A'),
      attack(58, 44, 'B'),
      attack(94, 60, 'C'),
      defend(58, 32),
      ball(30, 66),
      pass([30, 66], [58, 44]),
      pass([58, 44], [42, 64]),
      pass([42, 64], [84, 28]),
      run([94, 60], [96, 42], [84, 28]),
      shot([84, 28], [64, 12]),
    ),
  },
  {
    title: 'Gates Race',
    setup: `Eight gates of two cones, 1.5 m wide, scattered over 24 x 16 m. Players in pairs with one ball for each pair.`,
    description: `A pair scores with every clean pass through a gate. After a pass both run on to another gate; nobody may use the same gate twice in a row.
Play for sixty seconds, rest for sixty, then try to beat the first score.
With eight pairs the space is crowded: whoever plans one gate ahead wins. It makes a lively warm up.`,
    coachingPoints: `- Receiver moves first and shows the stick, the pass comes second.
- Two touches: one to stop the ball beside the right foot, one to send it.
- Count only passes that the partner controls. A ball that runs away is worth nothing.`,
    progression: `Two defenders wander about and close a gate by standing in it.`,
    diagram: diagram(
      'hockey-open',
      gate(40, 22),
      gate(80, 16),
      gate(58, 56),
      gate(98, 50),
      gate(16, 60),
      gate(14, 38),
      gate(82, 71),
      gate(110, 20),
      attack(26, 22, 'A'),
      attack(54, 22, 'B'),
      ball(26, 22),
      pass([26, 22], [54, 22]),
      run([26, 22], [30, 44], [45, 56]),
      run([54, 22], [72, 36], [71, 56]),
    ),
  },
  {
    title: 'Open Side, Reverse Side',
    setup: `Three players in a line, 9 m apart, the outer two with a ball each. The middle player works for forty-five seconds.`,
    description: `The left feeder plays to the middle player's right foot. The receiver takes the ball on the open stick, turns with it and passes to the right feeder.
At once the right feeder sends a second ball to the left foot. It is taken on the reverse, pulled across the body and passed back to the left.
Rotate after eight balls on each side.`,
    coachingPoints: `- Turn the feet before the ball arrives; the stick alone can't turn a body.
- On the reverse the toe of the stick points down and the left elbow stays high.
- Keep the ball a stick's length away. Under the feet it can't be passed.
- Typical fault: stopping dead. The touch already goes where the next pass starts.`,
    progression: `A defender touches the receiver's back and follows: the turn must now go away from the touch.`,
    diagram: diagram(
      'hockey-open',
      neutral(14, 40, '1'),
      attack(60, 40, 'A'),
      neutral(106, 40, '2'),
      ball(14, 40),
      ball(106, 44),
      pass([14, 40], [60, 40]),
      dribble([60, 40], [66, 28], [78, 30]),
      pass([78, 30], [106, 40]),
      pass([104, 47], [78, 56], [63, 45]),
    ),
  },
  {
    title: 'Long Hit, Soft Trap',
    setup: `Pairs face each other across the pitch, 25 m apart and 8 m from the next pair. One ball for each pair.`,
    description: `A hits flat and hard to the partner's open side, B traps, takes one step and hits back.
Ten clean exchanges without a bobble count as one set. Do three sets, then move 5 m further apart.
Late in the session go back to 20 m: tired players lift their heads too early and top the ball.`,
    coachingPoints: `- Hands together at the top of the stick, left foot beside the ball, head over it.
- Swing flat through the line, not up and round.
- Receiver: stick upright, hands soft, ball caught in front of the left foot.
- A ball that jumps was hit from behind its middle. Step closer to it.`,
    progression: `The receiver starts 5 m to the side and has to run on to the hit.`,
    diagram: diagram(
      'hockey-half',
      [50, 60, 70].flatMap((y) => [
        attack(40, y, 'A'),
        attack(80, y, 'B'),
        ball(40, y),
        pass([40, y], [80, y]),
      ]),
    ),
  },
  {
    title: 'Around the Back',
    setup: `Four defenders across the pitch at the height of their 23 m line, a midfielder ahead of the right back, two forwards who press.`,
    description: `The ball starts with the left back and travels through both centre backs to the far side.
Each defender drops two steps before receiving, so that the next pass goes slightly forwards and not across a forward's stick.
As soon as the right back is free, the midfielder runs down the line and gets the ball in front.
Bring it back to the left and repeat from there.`,
    coachingPoints: `- The ball must move faster than a forward can run: one touch to control, one to pass.
- Look up the pitch first. If the middle is open, forget the far side.
- Centre backs stand deeper than the full backs; a flat line is cut out with one step.`,
    progression: `Give the pressing side a third forward and count how often the ball gets over the halfway line in ten tries.`,
    diagram: diagram(
      'hockey-full',
      attack(38, 13, 'L'),
      attack(25, 29, 'C'),
      attack(25, 51, 'C'),
      attack(38, 67, 'R'),
      attack(56, 60, 'M'),
      defend(48, 26),
      defend(46, 46),
      ball(38, 13),
      pass([38, 13], [25, 29]),
      pass([25, 29], [25, 51]),
      pass([25, 51], [38, 67]),
      run([56, 60], [70, 64], [82, 67]),
      pass([38, 67], [82, 67]),
    ),
  },
  {
    title: 'Triangle, Pass and Follow',
    setup: `Three cones in a triangle with sides of 10 m. Two players at the first cone, one or two at the others.`,
    description: `A passes to B, B to C, C back to the first cone. Everybody follows their own pass and joins the next line.
The ball is always received outside the cone, with the back foot leading the turn towards the next player.
Change direction every ninety seconds. Good for a warm up, too.`,
    coachingPoints: `- Step away from the cone as the pass is played: one step out makes the angle.
- The pass goes to the outside of the receiver, never at the cone.
- Keep talking. The passer calls the name, the receiver calls "yes".`,
    progression: `Add a one-two: B sets the ball back to A, who plays it round the cone to C.`,
    diagram: diagram(
      'hockey-open',
      cone(38, 60),
      cone(82, 60),
      cone(60, 21),
      attack(30, 64, 'A'),
      attack(90, 64, 'B'),
      attack(60, 12, 'C'),
      ball(30, 64),
      pass([30, 64], [90, 64]),
      pass([90, 64], [60, 12]),
      pass([60, 12], [30, 64]),
      run([30, 64], [60, 73], [88, 70]),
    ),
  },
  {
    title: 'Around the Clock',
    setup: `Six feeders on a circle of 13 m across, every second one with a ball. One worker in the middle.`,
    description: `The worker takes a pass from 1, turns and gives it to 2, who has none. Then the ball of 3 goes to 4, the ball of 5 to 6, and round again.
Thirty seconds at full speed, then the next player goes in. In a group of seven everybody works three times in ten minutes.`,
    coachingPoints: `- Scan before the ball comes: the worker should know where 2 stands without looking for it.
- Small quick steps, never flat-footed.
- The worker passes to a stick, not to a person.
- The feeders' passes decide the exercise. Ask them for the same pace each time.`,
    progression: `The coach calls any number between one and six while the ball is on its way.`,
    diagram: diagram(
      'hockey-open',
      attack(60, 40, 'A'),
      neutral(60, 9, '1'),
      neutral(92, 24, '2'),
      neutral(92, 56, '3'),
      neutral(60, 71, '4'),
      neutral(28, 56, '5'),
      neutral(28, 24, '6'),
      ball(60, 9),
      ball(92, 56),
      ball(28, 56),
      pass([60, 9], [60, 40]),
      pass([60, 40], [92, 24]),
      pass([92, 56], [60, 40]),
      pass([60, 40], [60, 71]),
    ),
  },
  {
    title: 'Lead and Lay Off',
    setup: `Half a pitch, a goalkeeper. The midfielder M has the ball 20 m outside the circle, a striker stands on the circle line with a marker behind, a winger waits on the right.`,
    description: `The striker takes two steps away, then leads hard towards M and gets the ball on the move.
With the marker tight behind there is no turn: the ball goes first time into the winger's path.
The winger carries it into the circle and shoots, the striker spins towards the far post.`,
    coachingPoints: `- The fake is slow, the lead is fast. The change of pace wins the metre.
- M plays when the striker has left the marker, not when the striker shouts.
- Lay-off: strong left wrist, ball sideways and a little forwards.
- After the pass nobody stands still. Far post!`,
    progression: `If the marker doesn't follow, the striker turns and goes alone.`,
    diagram: diagram(
      'hockey-half',
      keeper(60, 10),
      attack(58, 70, 'M'),
      attack(46, 32, 'S'),
      attack(92, 60, 'W'),
      defend(45, 25),
      ball(58, 70),
      run([46, 32], [43, 39], [50, 49]),
      pass([58, 70], [50, 49]),
      run([92, 60], [88, 50], [80, 38]),
      pass([50, 49], [80, 38]),
      dribble([80, 38], [72, 25]),
      shot([72, 25], [61, 8]),
    ),
  },
  {
    title: 'Five Against Two',
    setup: `A square of 10 m. Five players on the edges, two in the middle.`,
    description: `The five keep the ball with two touches at most. The two in the middle hunt together: the first closes the ball, the second reads the next pass.
Whoever loses the ball changes places with the defender who has been in longest.
Count passes aloud. Twenty in a row is good for a club side, ten for under-fourteens.`,
    coachingPoints: `- Move along your edge after every pass. Standing in a corner makes you easy to mark.
- Open stance: see four colleagues, not two.
- Play between the two defenders when they stand apart, round them when they are close.
- Defenders: one shout decides who goes.`,
    progression: `One touch only, or a point for every pass that splits the two defenders.`,
    diagram: diagram(
      'hockey-open',
      coneBox(34, 14, 52, 52),
      attack(34, 42),
      attack(58, 14),
      attack(86, 32),
      attack(76, 66),
      attack(44, 66),
      defend(54, 46),
      defend(66, 36),
      ball(44, 66),
      pass([44, 66], [34, 42]),
      pass([34, 42], [58, 14]),
      run([54, 46], [43, 42]),
    ),
  },
  {
    title: 'Over the Press',
    setup: `Full pitch. A defender with a ball near the 23 m line, three forwards in front, a winger on the far side and a marked landing area of 6 m behind the halfway line.`,
    description: `The forwards close everything on the ground. The defender takes a step to the side and throws the ball overhead into the landing area.
The winger starts late, lets the ball drop to knee height and takes it in stride.
An opponent must keep five metres away until the ball is under control: start where nobody stands.`,
    coachingPoints: `- Left foot forward, stick under the ball, lift from the legs and push through with the right arm.
- Look once, then keep your eyes on the ball.
- Throw into space. A throw at the winger's head helps nobody.
- Practise it in pairs at 15 m first, with everybody else behind the thrower.`,
    progression: `Two landing areas; the winger's run decides which one.`,
    diagram: diagram(
      'hockey-full',
      ring(92, 19, 8),
      attack(30, 58, 'A'),
      attack(64, 12, 'W'),
      defend(44, 36),
      defend(46, 64),
      defend(58, 52),
      ball(30, 58),
      pass([30, 58], [90, 21]),
      run([64, 12], [78, 12], [90, 17]),
      text(74, 46, 'overhead'),
    ),
  },
  {
    title: 'On the Half-Turn',
    setup: `A feeder, a receiver 6 m away with a dummy at the back, and two targets 10 m further on, to the left and to the right.`,
    description: `While the ball travels the coach raises a hand on one side. The receiver checks over the shoulder, takes the ball on the back foot and turns past the dummy on the free side.
The pass to the target follows on the second touch. The target dribbles back to the start.`,
    coachingPoints: `- Two looks: one before the pass is played, one as it comes.
- Stand side-on. Whoever faces the ball squarely needs two touches more.
- Let the ball run across the body and touch it late.
- Young players wait for the ball. Ask them to meet it with the first step and turn with the second.`,
    progression: `Replace the dummy by a defender who may press as soon as the ball is played.`,
    diagram: diagram(
      'hockey-open',
      attack(60, 72, 'F'),
      attack(60, 44, 'A'),
      dummy(60, 34),
      neutral(28, 10, '1'),
      neutral(92, 10, '2'),
      ball(60, 72),
      pass([60, 72], [60, 44]),
      dribble([60, 44], [68, 40], [73, 30]),
      pass([73, 30], [92, 10]),
    ),
  },
  {
    title: 'Out from the Defensive Free Hit',
    setup: `Own half with a free hit 15 m from the goal line. Two full backs wide, one midfielder ahead; three opponents press.`,
    description: `The centre back puts the ball down quickly and looks to the middle first, because that draws the press together.
The pass goes to the left back on the side line. The midfielder, who has waited in the middle, runs into the channel and takes the ball down the line.
Ten restarts, then change sides. A ball over the halfway line counts one point, a turnover costs two.`,
    coachingPoints: `- Full backs stand as wide as the pitch allows, with the stick outside.
- The ball is hit, not pushed: a slow ball across the own circle is an invitation.
- If nothing is on, the ball goes long down the line. That is a decision, not a failure.`,
    progression: `Let the opponents choose between a half press and a full press without telling.`,
    diagram: diagram(
      'hockey-full',
      attack(23, 36, 'C'),
      attack(34, 11, 'L'),
      attack(34, 68, 'R'),
      attack(54, 36, 'M'),
      defend(40, 31),
      defend(42, 52),
      defend(52, 22),
      ball(23, 36),
      pass([23, 36], [34, 11]),
      run([54, 36], [64, 26], [70, 12]),
      pass([34, 11], [70, 12]),
    ),
  },
  {
    title: 'Hit on the Run',
    setup: `Two lines of players 40 m apart, one on each side of the pitch. The first player on the left has a ball.`,
    description: `The player carries the ball for 10 m and hits it to the other side without stopping.
The receiver takes it in front of the body, turns up the pitch, carries it and hits it back to the next player.
Everybody joins the line to which the ball went.`,
    coachingPoints: `- Let the ball run beside the right foot before the backswing starts.
- Shorten the swing. At full speed a half swing is faster and cleaner than a big one.
- Left shoulder points at the target although the legs run somewhere else.
- Common mistake: braking for the hit. Count only passes hit in full stride.`,
    progression: `The passer chooses between two receivers, one of whom has just been covered by a defender.`,
    diagram: diagram(
      'hockey-half',
      attack(30, 72, 'A'),
      attack(90, 46, 'B'),
      attack(30, 50, 'C'),
      ball(30, 72),
      dribble([30, 72], [46, 66]),
      pass([46, 66], [90, 46]),
      dribble([90, 46], [76, 38]),
      pass([76, 38], [30, 50]),
    ),
  },
  {
    title: 'End-Zone Targets',
    setup: `An area of 24 x 16 m with an end zone of 3 m on both sides. Four against four, and one target player for each team in the zone.`,
    description: `A team scores by passing to its target player, who may move along the zone but not leave it.
The passer runs into the zone and becomes the new target; the old target brings the ball out and the team attacks the other end.
That way nobody can stand and watch. Games of three minutes.`,
    coachingPoints: `- Look for the target first. The sideways pass is plan B.
- Two quick passes on one side, then the third to the other.
- Support the ball from behind as well: a back pass keeps the game alive.`,
    progression: `The pass to the target must be a first-time ball.`,
    diagram: diagram(
      'hockey-open',
      zone(3, 6, 15, 68),
      zone(102, 6, 15, 68),
      attack(32, 22),
      attack(34, 58),
      attack(62, 34),
      attack(82, 60),
      attack(109.5, 34, 'T'),
      defend(46, 42),
      defend(60, 56),
      defend(76, 24),
      defend(92, 40),
      defend(10.5, 44, 'T'),
      ball(32, 22),
      pass([32, 22], [62, 34]),
      pass([62, 34], [82, 60]),
      pass([82, 60], [109.5, 34]),
      run([82, 60], [98, 62], [107, 50]),
    ),
  },
  {
    title: 'Back to Front in Three',
    setup: `Full pitch. A centre back, a midfielder just short of the halfway line, a winger on the right and a striker at the top of the circle, each marked at half speed.`,
    description: `Three passes, and the ball is in the circle: into the midfielder's feet, out to the winger, in front of the striker.
The group walks through it twice, jogs twice and then runs it eight times against the watch. A good team needs less than nine seconds.`,
    coachingPoints: `- Every pass goes forwards or wide, none of them back.
- The midfielder opens to the right before the ball comes.
- Striker: late and fast. Waiting in the circle means waiting beside a defender.
- If a pass is late, start again; don't repair it.`,
    progression: `Mirror it to the left, then let the midfielder choose the side.`,
    diagram: diagram(
      'hockey-full',
      attack(24, 40, 'C'),
      attack(52, 34, 'M'),
      attack(66, 66, 'W'),
      attack(86, 26, 'S'),
      defend(59, 27),
      defend(90, 34),
      ball(24, 40),
      pass([24, 40], [52, 34]),
      pass([52, 34], [66, 66]),
      run([86, 26], [94, 24], [101, 34]),
      pass([66, 66], [101, 34]),
      shot([101, 34], [114, 39]),
    ),
  },
  {
    title: 'First Touch Away',
    setup: `A receiver in the middle of two gates, a feeder 7 m in front and a defender 7 m behind.`,
    description: `The defender starts when the feeder plays. The receiver has to take the ball out of reach with the first touch, through the left or the right gate.
A point for each run through a gate with the ball under control, a point to the defender for every touch.
Five balls, then rotate.`,
    coachingPoints: `- The touch is a pass to yourself: two metres, flat, past the defender's stick.
- Show one side with the shoulders, take the other.
- Late touch, early step: let the ball come to the body before you send it off.`,
    progression: `The feeder may play hard, soft or bouncing. The receiver must adapt without complaining.`,
    diagram: diagram(
      'hockey-open',
      neutral(60, 74, 'F'),
      attack(60, 42, 'A'),
      defend(60, 8, 'D'),
      gate(28, 36),
      gate(92, 36),
      ball(60, 74),
      pass([60, 74], [60, 42]),
      dribble([60, 42], [76, 40], [106, 34]),
      run([60, 8], [66, 22], [76, 33]),
    ),
  },
  {
    title: 'Numbers in Motion',
    setup: `Six players, numbered, in an area of 24 x 16 m with one ball. Two groups may share the space.`,
    description: `One passes to two, two to three and so on; six passes to one. Everybody keeps running, so the next receiver is somewhere else every time.
Before the pass the receiver has to be seen and to be asking for it. Start with three touches, then two.
Add a second ball after three minutes: it starts with four.`,
    coachingPoints: `- Know two things at any time: where the ball comes from and where it goes next.
- Run into gaps, away from the ball, then come to it.
- Passes on the ground and in front of the runner.`,
    progression: `Odd numbers receive on the reverse side only.`,
    diagram: diagram(
      'hockey-open',
      attack(22, 58, '1'),
      attack(46, 22, '2'),
      attack(76, 56, '3'),
      attack(100, 22, '4'),
      attack(104, 62, '5'),
      attack(16, 18, '6'),
      ball(22, 58),
      pass([22, 58], [46, 22]),
      pass([46, 22], [76, 56]),
      pass([76, 56], [100, 22]),
      run([22, 58], [34, 68], [52, 66]),
      run([16, 18], [26, 10], [38, 12]),
    ),
  },
  {
    title: 'Wall Passes down the Line',
    setup: `A runner on the side line and two wall players 7 m infield, 9 m apart. Three runners share one lane.`,
    description: `The runner plays to the first wall and sprints past the cone. The ball comes back in front, goes at once to the second wall and returns again.
At the end the runner carries the ball back on the outside. Change the walls after six runs.`,
    coachingPoints: `- The wall gives the ball back with one touch, two metres in front of the runner.
- Runner: pass early, before the wall is level with you. Late passes come back behind you.
- Both sides: the left wing receives on the reverse.`,
    progression: `A defender stands between the runner and the second wall and may move one step.`,
    diagram: diagram(
      'hockey-open',
      attack(10, 62, 'A'),
      neutral(34, 22, '1'),
      neutral(78, 22, '2'),
      cone(34, 68),
      cone(78, 68),
      ball(10, 62),
      pass([10, 62], [34, 22]),
      run([10, 62], [52, 62]),
      pass([34, 22], [52, 62]),
      pass([52, 62], [78, 22]),
      run([55, 62], [100, 62]),
      pass([78, 22], [100, 62]),
    ),
  },
  {
    title: 'The Y',
    setup: `Four cones in the shape of a Y: two in line, 7 m apart, and one on each side another 9 m away. Three players at the foot, one at every other cone.`,
    description: `A plays to B, who lets the ball run across the body and passes to C on the left. C dribbles back to the foot.
The next ball goes to the right. Everybody moves on to the cone to which the ball was passed.
It looks harmless; at full speed the second touch of B decides whether it works.`,
    coachingPoints: `- B starts one step behind the cone and comes to the ball.
- Turn with the ball, not after it.
- Left and right are different skills: to the left the ball crosses the feet.
- C receives outside the cone and is already on the way home.`,
    progression: `After the pass to B add a one-two between A and B before the ball goes wide.`,
    diagram: diagram(
      'hockey-open',
      cone(66, 70),
      cone(66, 40),
      cone(30, 12),
      cone(90, 12),
      attack(60, 72, 'A'),
      attack(60, 40, 'B'),
      attack(24, 14, 'C'),
      attack(96, 14, 'D'),
      ball(60, 72),
      pass([60, 72], [60, 40]),
      pass([60, 40], [24, 14]),
      dribble([24, 14], [20, 40], [48, 70]),
      run([60, 72], [53, 58], [57, 45]),
    ),
  },
  {
    title: 'Square or Through?',
    setup: `Two attackers 8 m apart, one defender 5 m in front, a line 12 m behind the defender.`,
    description: `The defender decides, the ball carrier answers. If the defender steps to the ball, it goes square to the partner. If the defender stays away, it goes through, into the run of the partner.
A point for carrying the ball over the line. Ten attacks, then a new defender.`,
    coachingPoints: `- Carry the ball at the defender. Without a threat there is no decision to force.
- Watch the defender's feet: planted feet can't block the through ball.
- The partner stays level until the pass and never runs ahead of it.
- Too early is the usual mistake. A pass from 5 m away beats nobody.`,
    progression: `A second defender recovers from behind after three seconds.`,
    diagram: diagram(
      'hockey-open',
      attack(36, 66, 'A'),
      attack(80, 64, 'B'),
      defend(50, 38, 'D'),
      cone(20, 10),
      cone(100, 10),
      ball(36, 66),
      dribble([36, 66], [42, 52]),
      pass([42, 52], [84, 26]),
      run([80, 64], [88, 46], [84, 26]),
      run([50, 38], [46, 45]),
    ),
  },
  {
    title: 'Flat Stick, Left Side',
    setup: `Pairs 8 m apart with one ball and a disc on the left of each player.`,
    description: `All passes go to the disc. The receiver steps across, lays the stick flat on the reverse side and stops the ball level with the left foot.
Pull it across to the open side and pass to the partner's disc. Twenty balls each, then try it at 12 m.
Players who hate this drill need it most.`,
    coachingPoints: `- Knees bent, left hand low, the whole stick on the ground: a wall is easier than a hook.
- Left foot forward, so that the ball can't run through the legs.
- The right hand only guides. It lets the stick turn.`,
    progression: `Receive on the reverse and pass from there with a short push, without bringing the ball across.`,
    diagram: diagram(
      'hockey-open',
      [24, 56].flatMap((y) => [
        attack(30, y, 'A'),
        attack(90, y, 'B'),
        disc(30, y - 10),
        disc(90, y + 10),
        ball(30, y),
        pass([30, y], [88, y + 9]),
        run([90, y], [92, y + 7]),
      ]),
    ),
  },
  {
    title: 'Four Bumpers',
    setup: `Four against four in 20 x 13 m, with four neutral players outside the long sides.`,
    description: `The neutral players belong to whoever has the ball. They have one touch and may not be tackled.
Eight passes in a row are a goal; a pass to a bumper counts double when somebody else receives it back.
After four minutes the bumpers come in.`,
    coachingPoints: `- Use the bumper when you are under pressure, not when you are free.
- Third player: move when the ball goes to the bumper, because it comes back at once.
- Defenders close the return pass, not the bumper.`,
    progression: `Small goals at both ends: eight passes first, then attack either of them.`,
    diagram: diagram(
      'hockey-open',
      coneBox(10, 12, 100, 56),
      neutral(40, 8),
      neutral(80, 8),
      neutral(40, 73),
      neutral(80, 73),
      attack(24, 40),
      attack(50, 54),
      attack(62, 26),
      attack(94, 46),
      defend(34, 30),
      defend(50, 38),
      defend(76, 34),
      defend(80, 58),
      ball(24, 40),
      pass([24, 40], [40, 73]),
      pass([40, 73], [50, 54]),
      pass([50, 54], [62, 26]),
    ),
  },
  {
    title: 'Quick Free Hit',
    setup: `Half a pitch. A free hit 8 m outside the circle, two defenders 5 m away, a runner on the far side, a goalkeeper.`,
    description: `The attacker puts the ball still, taps it and goes at once: the defenders are still walking back to their five metres.
Carry the ball sideways along the circle to pull a defender out, then pass into the gap to the runner.
The ball has to be moved 5 m before it may go into the circle. Count the steps until everybody feels it.`,
    coachingPoints: `- The ball must lie still for a moment. One hasty restart is one lost attack.
- Ball down, head up, go: all within two seconds.
- Runner: wait on the far side until the ball comes round, then cut in front of the defender.`,
    progression: `Defenders who react in time may tackle; the attacker then turns back and plays to a third player behind.`,
    diagram: diagram(
      'hockey-half',
      keeper(60, 10),
      attack(30, 48, 'A'),
      attack(94, 44, 'B'),
      defend(42, 40),
      defend(58, 31),
      ball(30, 48),
      dribble([30, 48], [44, 50], [56, 46]),
      run([94, 44], [88, 34], [77, 24]),
      pass([56, 46], [77, 24]),
      shot([77, 24], [62, 8]),
    ),
  },
];
