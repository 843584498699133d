import {
  attack,
  ball,
  coach,
  cone,
  diagram,
  hoop,
  hurdle,
  type Item,
  ladder,
  pole,
  type Point,
  row,
  run,
} from '../../pictures/diagram.ts';
import type { SampleDrill, SportLibrary } from './sample-drill.ts';

interface Task {
  name: string;
  setup: string;
  text: string;
  points: string;
  things: Item[];
  /** Path past the equipment, from (14, 40) to (76, 40). */
  way: Point[];
}

const straight: Point[] = [
  [14, 40],
  [76, 40],
];
const slalom: Point[] = [
  [14, 40],
  [28, 33],
  [40, 47],
  [52, 33],
  [64, 47],
  [76, 40],
];
const FROM: Point = [28, 40];
const TO: Point = [64, 40];

const tasks: Task[] = [
  {
    name: 'One Foot in Each',
    setup: 'A ladder of ten rungs on flat ground.',
    text: 'Run through with one contact in every gap.',
    points: 'On the front of the feet, arms as quick as the legs.',
    things: [ladder(46, 40, 0, 40)],
    way: straight,
  },
  {
    name: 'Two Feet in Each',
    setup: 'A ladder of ten rungs on flat ground.',
    text: 'Both feet touch every gap, the same foot leading all the way.',
    points: 'Short contacts that nobody can hear.',
    things: [ladder(46, 40, 0, 40)],
    way: straight,
  },
  {
    name: 'In, In, Out, Out',
    setup: 'A ladder of ten rungs on flat ground.',
    text: 'Two steps in, two steps out, one gap further each time.',
    points: 'Hips stay low and in line with the ladder.',
    things: [ladder(46, 40, 0, 40)],
    way: [
      [14, 40],
      [26, 36],
      [34, 44],
      [42, 36],
      [50, 44],
      [58, 36],
      [66, 44],
      [76, 40],
    ],
  },
  {
    name: 'High Knees',
    setup: 'Four low hurdles, 80 cm apart.',
    text: 'Step over every hurdle with the knee at hip height.',
    points: 'Toes up, trunk tall, no leaning back.',
    things: row((x, y) => hurdle(x, y, 90), 4, FROM, TO),
    way: straight,
  },
  {
    name: 'Double Hops',
    setup: 'Four low hurdles, 80 cm apart.',
    text: 'Hop over with both feet, with a small hop between the hurdles.',
    points: 'Land softly, knees over the toes and not inside them.',
    things: row((x, y) => hurdle(x, y, 90), 4, FROM, TO),
    way: straight,
  },
  {
    name: 'Cone Slalom',
    setup: 'Four cones, 1.5 m apart.',
    text: 'Run round every cone as closely as you can.',
    points: 'Push off with the outside foot, look at the next cone.',
    things: row(cone, 4, FROM, TO),
    way: slalom,
  },
  {
    name: 'Touch Every Cone',
    setup: 'Four cones, 1.5 m apart.',
    text: 'Touch each cone with the near hand as you pass it.',
    points: 'Bend the knees and keep the back long.',
    things: row(cone, 4, FROM, TO),
    way: slalom,
  },
  {
    name: 'One-Leg Hops',
    setup: 'Four hoops, 70 cm apart.',
    text: 'Hop from hoop to hoop, left leg on the way there, right leg next time.',
    points: 'Wait a moment in each hoop. Quick and crooked is not the aim.',
    things: row(hoop, 4, FROM, TO),
    way: straight,
  },
  {
    name: 'Stick the Landing',
    setup: 'Four hoops, 1 m apart.',
    text: 'Jump into each hoop and stand still for a second.',
    points: 'Hips back, chest up, heels down at the end.',
    things: row(hoop, 4, FROM, TO),
    way: straight,
  },
  {
    name: 'Shuffle the Poles',
    setup: 'Four poles, 1.5 m apart.',
    text: 'Shuffle sideways through the poles without crossing the feet.',
    points: 'Feet stay apart, hands in front of the chest.',
    things: row(pole, 4, FROM, TO),
    way: slalom,
  },
];

const manners: [name: string, text: string, things?: Item[]][] = [
  ['Forwards', 'Four times, walking back.'],
  ['Backwards', 'Four times backwards; look over the shoulder before you start.'],
  ['Left Side First', 'Four times with the left side leading.'],
  ['Right Side First', 'Four times with the right side leading.'],
  ['With a Ball', 'Four times with a ball in both hands, held out in front.', [ball(14, 40)]],
  ['In Pairs', 'Two start together on parallel tracks and stay level.', [attack(14, 54, 'B')]],
];

const endings: [name: string, text: string, items: Item[]][] = [
  ['Sprint Away', 'Sprint 5 m to the cone at the end.', [cone(108, 40), run([79, 40], [104, 40])]],
  [
    'Turn and Return',
    'Turn round the cone and jog back on the outside.',
    [cone(92, 40), run([79, 40], [98, 40], [92, 60], [50, 64], [16, 62])],
  ],
  [
    'React to the Call',
    'The coach calls left or right; sprint to that cone.',
    [coach(92, 40, 'C'), cone(106, 16), cone(106, 64), run([79, 40], [90, 26], [103, 18])],
  ],
  [
    'Jump and Freeze',
    'Finish with the highest jump you have and freeze on landing.',
    [hoop(92, 40), run([79, 40], [89, 40])],
  ],
  [
    'Walk It Off',
    'Walk to the side and shake out arms and legs.',
    [run([79, 40], [94, 30], [108, 14])],
  ],
];

const FIRST_ID = 40_001;
/** Folder of the category. */
export const WARM_UPS = 'warm-up-bank';

/**
 * Returns 300 short warm-ups for trying a long list, combined from ten tasks, six manners and five
 * endings.
 */
export function warmUpBank(): SampleDrill[] {
  const all = tasks.flatMap((task) =>
    manners.flatMap((manner) => endings.map((ending) => ({ task, manner, ending }))),
  );
  return all.map(({ task, manner, ending }, index) => ({
    practiceVariantId: FIRST_ID + index,
    oldPracticeCode: `W${FIRST_ID + index}`,
    sport: 'Agility',
    category: WARM_UPS,
    title: `${String(index + 1).padStart(3, '0')} ${ending[0]}: ${task.name}, ${manner[0]}`,
    setup: task.setup,
    description: `${task.text}\n${manner[1]}\n${ending[1]}`,
    coachingPoints: `- ${task.points}\n- A warm-up ends warm, not tired.`,
    progression: 'Do it a little faster, but only as long as it stays clean.',
    diagram: diagram(
      'grass',
      attack(14, 40, 'A'),
      task.things,
      run(...task.way),
      manner[2] ?? [],
      ending[2],
    ),
    featured: false,
    media: { fileType: 'CHLK' },
  }));
}

/** Whether a drill's code or id belongs to the warm-up bank. */
export function isWarmUp(key: string | number): boolean {
  const id = Number(String(key).replace(/^W/, ''));
  return id >= FIRST_ID && id < FIRST_ID + 300;
}

export const agility: SportLibrary = {
  sport: 'Agility',
  letter: 'W',
  firstId: FIRST_ID,
  categories: [
    {
      catTitle: 'Warm-up Bank',
      catFolder: WARM_UPS,
      description: 'Three hundred ways to get warm, put together from ten tasks.',
    },
  ],
};
