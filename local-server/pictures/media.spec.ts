/*
 * Checks which picture each media address yields, by comparing the answer with a direct call of
 * the drawing function, and then details of the drawn SVG. The fake records below answer to a few
 * exact keys, so a row passes only if the address was decoded and taken apart correctly.
 */
import { expect, it } from 'vitest';
import { attack, diagram, drawDiagram, keeper, pass } from './diagram.ts';
import { drawMedia, type MediaRecords } from './media.ts';
import { drawPlanPicture } from './plan-picture.ts';
import { drawPortrait } from './portrait.ts';
import { drawTutorial } from './tutorial.ts';

/**
 * The label's "<" is there for the escaping test.
 */
const drill = diagram(
  'hockey-half',
  attack(40, 60, 'A<'),
  attack(80, 50),
  pass([40, 60], [80, 50]),
);
const plan = { title: 'Fast & wide', rows: [{ title: 'Warm-up', minutes: 10, diagram: drill }] };
const records: MediaRecords = {
  drillByFile: (file, folder) => (file === 'B 602211' && folder === 'hockey' ? drill : undefined),
  itemByFolder: (folder) =>
    ({ 'upload/sessions/12': plan, 'upload/users/7/sketch': drill })[folder],
  // This key keeps its leading slash, unlike the upload folders above, because the portrait
  // pattern captures it.
  personByFolder: (folder) => (folder === '/users/4101' ? 4101 : undefined),
};
const bare = diagram('netball-full');

// Rows with undefined matter too: "constructor" is a property that plain objects inherit, and
// "%E0%A4%A" makes decodeURIComponent throw.
it.each([
  ['/viewer/movies/hockey/thumbs/160/B%20602211.png', drawDiagram(drill, { size: 'medium' })],
  ['/viewer/movies/hockey/thumbs/B 602211.gif', drawDiagram(drill)],
  ['/viewer/movies/netball/thumbs/100/gone.gif', drawDiagram(bare, { size: 'small' })],
  ['/thumbnail/upload/users/7/sketch/d.png', drawDiagram(drill, { size: 'small' })],
  ['/thumbnail/upload/sessions/12/i/a.png?84', drawPlanPicture(plan)],
  ['/upload/sessions/12/i/b.png', drawPlanPicture(plan)],
  ['/users/4101/profile/portrait-360_thumb.jpg', drawPortrait(4101)],
  ['/kv2020/tutorials/Answers2Mobile.png', drawTutorial('Answers2', 'Mobile')],
  ['/kv2020/tutorials/constructorMobile.png', undefined],
  ['/users/9/profile/80_thumb.jpg', undefined],
  ['/thumbnail/upload/nowhere/a.png', undefined],
  ['/viewer/movies/quidditch/thumbs/x.gif', undefined],
  ['/viewer/movies/hockey/%E0%A4%A.mp4', undefined],
])('answers %s', (path, body) => {
  expect(drawMedia(path, records)?.body).toBe(body);
});

it('escapes text, includes its font, and ends a pass beside the player', () => {
  const drawn = drawDiagram(drill);
  expect(drawn).toContain('>A&#60;</text>');
  expect(drawn).toContain('@font-face');
  expect(drawDiagram(drill, { size: 'small' })).not.toContain('@font-face');
  expect(drawPlanPicture(plan).match(/@font-face/g)).toHaveLength(1);
  // Paths have a point every 0.2 units, so 79.8 is the last one before the target at 80. A player
  // standing there must keep the line from coming that close.
  const free = drawDiagram(diagram('hockey-half', pass([40, 60], [80, 60])));
  const stopped = drawDiagram(diagram('hockey-half', keeper(80, 60), pass([40, 60], [80, 60])));
  expect(free).toContain('M79.8 60L');
  expect(stopped).not.toContain('M79.8 60L');
});

it("shows the first four drills of a plan, and the plan's length in place of a missing one", () => {
  // The second row has no diagram. Four rows thus give three drills and the total 10 + 5 + 10 + 10
  // = 35; eight rows hold six drills, of which four fill the picture and leave no place for the
  // length.
  const rows = [plan.rows[0], { title: 'Talk', minutes: 5 }, plan.rows[0], plan.rows[0]];
  const drawn = (count: number) =>
    drawPlanPicture({ title: '', landscape: true, rows: [...rows, ...rows].slice(0, count) });
  expect(drawn(4).match(/<clipPath/g)).toHaveLength(3);
  expect(drawn(4)).toContain('>35</text>');
  expect(drawn(8).match(/<clipPath/g)).toHaveLength(4);
  expect(drawn(8)).not.toContain('>min</text>');
});
