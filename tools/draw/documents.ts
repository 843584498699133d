/** Creates the sample PDF documents in local-server/samples/media: `npm run documents`. */
import { writeFile } from 'node:fs/promises';
import {
  attack,
  ball,
  coneBox,
  defend,
  diagram,
  hurdle,
  keeper,
  ladder,
  neutral,
  pass,
  pole,
  row,
  run,
  shot,
} from '../../local-server/pictures/diagram.ts';
import type { PlanPage } from '../../local-server/pictures/plan-picture.ts';
import { Renderer } from './browser.ts';
import { drawPlanPage } from './plan-page.ts';

/**
 * The attackers stand on the middles of the box's sides: 60 is halfway between 30 and 90, and 40
 * halfway between 14 and 66. The ball and the passes repeat the players' coordinates, so moving a
 * player means changing those as well.
 */
const rondo = diagram(
  'grass',
  ...coneBox(30, 14, 60, 52),
  attack(60, 14, '1'),
  attack(90, 40, '2'),
  attack(60, 66, '3'),
  attack(30, 40, '4'),
  defend(54, 36),
  defend(66, 46),
  ball(60, 14),
  pass([60, 14], [90, 40]),
  pass([90, 40], [60, 66]),
);
/**
 * The arrows form a chain: A passes to B, runs to 44, 28, receives the ball there and shoots at
 * the keeper's position. That meeting point appears in three arrows, which must stay equal for the
 * drill to make sense.
 */
const entry = diagram(
  'hockey-half',
  attack(36, 62, 'A'),
  attack(80, 54, 'B'),
  defend(58, 42),
  keeper(60, 11),
  ball(36, 62),
  pass([36, 62], [80, 54]),
  run([36, 62], [28, 44], [44, 28]),
  pass([80, 54], [44, 28]),
  shot([44, 28], [60, 11]),
);
/**
 * The route starts at the first player and follows y 26 along the ladder and hurdles. On the way
 * back it switches between y 53 and 59, 3 to either side of the poles' line at 56, to show the
 * weaving.
 */
const feet = diagram(
  'hall',
  ladder(42, 26, 0, 40),
  row(hurdle, 4, [74, 26], [100, 26]),
  row(pole, 5, [96, 56], [32, 56]),
  neutral(12, 26, '1'),
  neutral(12, 38, '2'),
  run([12, 26], [104, 26], [110, 40], [100, 53], [84, 59], [68, 53], [52, 59], [28, 54]),
);

/**
 * Each key becomes a file name and each item of its array a page. The three diagrams are shared,
 * and each appears in all three documents, so editing one changes every PDF. Durations are also
 * mentioned in the text: the warm-up's 6, 8 and 6 minutes make up the twenty in its subtitle.
 */
const documents: Record<string, PlanPage[]> = {
  'warm-up-routines': [
    {
      title: 'Warm-up routines',
      about: 'Twenty minutes before every session · all ages',
      rows: [
        {
          title: 'Quick feet',
          minutes: 6,
          diagram: feet,
          text: 'Two steps in every gap of the ladder, over the hurdles with high knees, then weave between the poles. Walk back. Four rounds, each a little quicker than the one before.',
        },
        {
          title: 'Four against two',
          minutes: 8,
          diagram: rondo,
          text: 'Two touches at most. Whoever loses the ball changes places with the defender who has been in longest. Ask for open shoulders and a call before every pass.',
        },
        {
          title: 'Give and go',
          minutes: 6,
          diagram: entry,
          text: 'Start at half speed and without the defender. The run begins as the ball leaves the stick, not after it.',
        },
      ],
    },
  ],
  'season-overview': [
    {
      title: 'Season overview, under 14s',
      about: 'Larkfield Hockey Club · September to April',
      landscape: true,
      rows: [
        {
          title: 'September: first touch',
          text: 'Receiving on the move, both sides of the body. Small games on a third of the pitch with many goals.',
        },
        {
          title: 'October: passing and moving',
          diagram: rondo,
          text: 'Triangles, third player, changing the side of play.',
        },
        {
          title: 'November: into the circle',
          diagram: entry,
          text: 'Entries from the right, rebounds, first shots.',
        },
        { title: 'December: indoor', diagram: feet, text: 'Footwork, walls, quick restarts.' },
        {
          title: 'January to April: match play',
          text: 'One theme a week from the last match. Players lead the warm-up in pairs.',
        },
      ],
    },
  ],
  'training-notes': [
    {
      title: 'Notes from the training evening',
      about: 'Two pages · for every coach of the club',
      rows: [
        {
          title: 'What worked',
          text: 'Short explanations: one picture, one sentence, off you go. Groups of four kept everybody moving, and the second ball at each station saved a minute at a time.',
        },
        {
          title: 'What to change',
          text: 'Set out all cones before the players arrive. Let the goalkeepers warm up together and join for the shooting.',
        },
      ],
    },
    {
      title: 'Stations for next week',
      about: 'Twelve minutes each, then change clockwise',
      rows: [
        {
          title: 'Ladder and poles',
          minutes: 12,
          diagram: feet,
          text: 'Partner calls left or right at the last pole.',
        },
        {
          title: 'Keep the ball',
          minutes: 12,
          diagram: rondo,
          text: 'Ten passes are a point. The defenders count aloud.',
        },
        {
          title: 'Finish',
          minutes: 12,
          diagram: entry,
          text: 'Everybody shoots within two touches of receiving.',
        },
      ],
    },
  ],
};

/**
 * One renderer serves all documents, which are printed in turn.
 */
const renderer = await Renderer.start();
for (const [name, pages] of Object.entries(documents)) {
  // Resolved from this module's location, so the script works from any current folder. Writing
  // replaces an existing PDF but doesn't create the folder, which must already be there.
  const file = new URL(`../../local-server/samples/media/${name}.pdf`, import.meta.url);
  // The first page decides the orientation for the whole document, so a landscape setting on a
  // later page has no effect here. A document needs at least one page, since reading the setting
  // from an empty list would throw.
  await writeFile(file, await renderer.print(pages.map(drawPlanPage), !!pages[0].landscape));
}
// Comes after the loop because printing needs the renderer until the last document is done.
await renderer.stop();
