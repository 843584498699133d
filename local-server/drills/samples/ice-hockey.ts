/*
 * Builds the ice hockey sample library: one array of drills, each with its texts and a picture
 * made while the module loads, wrapped in a single category and exported for the list in index.ts.
 * Besides ordinary drills it holds two with a `gone` value, one marked 'page' and one
 * 'everywhere', so the data also covers drills that can no longer be had in the usual way. The
 * withdrawn one still needs every text field and a diagram, if only short or empty ones.
 */
import {
  attack,
  ball,
  cone,
  defend,
  diagram,
  dribble,
  keeper,
  pass,
  run,
  shot,
} from '../../pictures/diagram.ts';
import type { DrillText, SportLibrary } from './sample-drill.ts';

/**
 * Pictures with several steps work as chains, where one arrow ends at the point where the next
 * begins. In Cycle Low the puck is carried to [23, 54], passed to [27, 24] where forward 2's run
 * ends, passed on to forward 3 at [68, 50] and shot from there; changing one of these points
 * breaks the chain unless its partner changes too. In the figure eight the path reaches x 93 and x
 * 27, each 13 units beyond the cones at 80 and 40. The last drill has `stars: []` on purpose: an
 * empty array is not nullish, so ratings.ts keeps it and makes up no stars, and without comments
 * the drill gets no ratings.
 */
const drills: DrillText[] = [
  {
    title: 'Horseshoe',
    setup: `Full ice, a line of forwards in each of two opposite corners with pucks, goalkeepers at both ends.`,
    description: `The first player skates out of the corner without a puck, round the centre circle, and gets a pass from the other line.
Turn up ice, shoot from the top of the circle, and stay in front of the goal for the next player's rebound.
Both lines go at the same time. Eight minutes are enough for twenty players.`,
    coachingPoints: `- Show the blade early and keep it on the ice.
- Skate through the pass: three hard steps before it, three after it.
- Passer, lead the player. The puck has to arrive where the stick will be.
- Shoot in stride; gliding into the shot gives the keeper time.`,
    progression: `Two players leave together, and the second trails for a drop pass.`,
    diagram: diagram(
      'ice-hockey-full',
      keeper(15, 40),
      keeper(105, 40),
      attack(101, 20, 'A'),
      attack(19, 60, 'B'),
      ball(19, 60),
      run([101, 20], [76, 22], [57, 28], [56, 40]),
      pass([19, 60], [56, 40]),
      run([56, 40], [58, 52], [72, 56], [88, 50]),
      shot([88, 50], [104, 43]),
    ),
  },
  {
    title: 'Cycle Low',
    setup: `One zone, three forwards against two defenders, a goalkeeper. Start with the puck in the corner.`,
    description: `The first forward carries the puck up the boards, the second follows below. When a defender closes, the puck goes back along the boards to the second.
Keep turning until a defender is late, then cut to the net or find the third forward in the slot.
Twenty-five seconds, like a shift. Then the next five.`,
    coachingPoints: `- Back pass off the boards, soft, on the inside.
- After the pass take the defender's ice and go to the net.
- The third forward stays high in the slot; three players in the corner are one too many.
- Head up at the hash marks. That is where the pass opens.`,
    progression: `Bring in the points: a pass up to the blue line is one way out.`,
    diagram: diagram(
      'ice-hockey-zone',
      keeper(60, 22),
      attack(26, 28, '1'),
      attack(42, 13, '2'),
      attack(68, 50, '3'),
      defend(36, 42),
      defend(54, 30),
      ball(26, 28),
      dribble([26, 28], [22, 40], [23, 54]),
      run([42, 13], [32, 17], [27, 24]),
      pass([23, 54], [27, 24]),
      run([23, 54], [40, 54], [48, 40]),
      pass([27, 24], [68, 50]),
      shot([68, 50], [63, 22]),
    ),
  },
  {
    title: 'Close the Gap',
    setup: `One forward at the centre line with a puck, one defender on the blue line, facing forward.`,
    description: `The defender steps up, turns backwards and matches the forward's speed at two stick lengths by the time both reach the blue line.
From there steer to the outside. The stick is on the puck, the chest on the chest.
One try each, change ends, change roles after four.`,
    coachingPoints: `- Move up first. A gap that is big at the red line is lost at the blue one.
- Look at the chest, not at the puck.
- Stick in one hand, poke only when the forward's head goes down.
- Cross over to start, then small C-cuts. Two cross-overs mean you are beaten.`,
    progression: `A second forward joins one second later.`,
    gone: 'page',
    diagram: diagram(
      'ice-hockey-full',
      keeper(105, 40),
      attack(60, 56, 'F'),
      defend(78, 38, 'D'),
      ball(60, 56),
      run([78, 38], [69, 45]),
      dribble([60, 56], [76, 60], [94, 58]),
      run([69, 45], [80, 50], [93, 49]),
    ),
  },
  {
    title: 'Figure Eight on the Edges',
    setup: `The two face-off circles of a zone, six players on each figure, no pucks for the first round.`,
    description: `Skate an eight round both circles: inside edges on the first, outside edges on the second, then one foot for each half circle.
Two minutes, one of rest, the other direction. Add pucks when the knees are still bent at the end.`,
    coachingPoints: `- Knees over toes. Sit down as if there were a chair.
- Lean with the whole body and keep the shoulders level.
- Eyes at the next circle, not at the skates.`,
    progression: `Race: two players start at opposite ends of the eight and chase each other.`,
    diagram: diagram(
      'ice-hockey-zone',
      attack(60, 66, 'A'),
      cone(40, 35),
      cone(80, 35),
      run(
        [60, 66],
        [72, 48],
        [93, 42],
        [93, 27],
        [78, 22],
        [60, 35],
        [42, 48],
        [27, 43],
        [27, 27],
        [42, 22],
        [56, 31],
      ),
    ),
  },
  {
    // Still in the list but withdrawn, for trying the app's message.
    title: 'Board Battle Relay',
    setup: `Withdrawn.`,
    description: `This drill has been withdrawn by its author.`,
    coachingPoints: '',
    progression: '',
    gone: 'everywhere',
    stars: [],
    diagram: diagram('ice-hockey-zone', attack(24, 40), defend(30, 34), ball(24, 40)),
  },
];

/**
 * The shorthand `drills` takes the array above by its name, so renaming that constant means
 * writing the property out here. There is one category and no heading entry, unlike the hockey and
 * netball lists. `firstId` lies well apart from hockey's 21_001 and netball's 22_001; a value
 * already used by another library would put two sports on the same starting number.
 */
export const iceHockey: SportLibrary = {
  sport: 'Ice Hockey',
  letter: 'I',
  firstId: 29_001,
  categories: [
    {
      catTitle: 'Skating &amp; Team Play',
      catFolder: 'skating-and-team-play',
      description: 'Edges, gaps, and the puck along the boards.',
      drills,
    },
  ],
};
