/*
 * Builds illustrations as SVG strings from small helpers that return fragments, which `svg` then
 * wraps in a picture of a given size. Fragments are painted in the order in which they are joined,
 * so later ones cover earlier ones. Fixed pictures are drawn once, when the module loads, and many
 * are collected in `drawings` under their file names; pictures that depend on a sport, a text or a
 * width are functions. Helpers that are constants have to stand above the pictures that use them
 * during loading.
 */
import {
  attack,
  ball,
  defend,
  diagram,
  drawDiagram,
  keeper,
  pass,
  run,
  shot,
} from '../../local-server/pictures/diagram.ts';
import { drawFigure, type Kit, poses } from '../../local-server/pictures/figure.ts';
import {
  box,
  face,
  faint,
  greek,
  icon,
  quiet,
  raised,
  still,
} from '../../local-server/pictures/interface.ts';
import { groundOf } from '../../local-server/pictures/media.ts';
import { surfaceOf } from '../../local-server/pictures/pitches.ts';
import { colour, svg, drawText } from '../../local-server/pictures/svg.ts';
import { drawTutorial } from '../../local-server/pictures/tutorial.ts';
import type { IconName } from '../../src/app/ui/icon/icon-name.ts';

/** Illustrations for explanations and empty pages. */

const { action, bar, brand, brandDeep, good, ink, page, white } = colour;
const soft = '#d6ebf5';

/**
 * The steps connect: A passes to B at 80 54, runs by way of 28 44 to 44 28, gets the ball back
 * there and shoots at the keeper's place, 60 11. These positions are repeated by hand, so a player
 * who is moved needs the same change in the passes, runs and shots that start or end there.
 */
const move = diagram(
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
 * The pass repeats the positions of both players, so change them together.
 */
const netball = diagram(
  'netball-third',
  attack(50, 50, 'C'),
  attack(70, 30, 'GS'),
  pass([50, 50], [70, 30]),
);

/** Draws the default profile picture: a person with a plain shirt and a whistle. */
export function nobody(): string {
  // The cord and the whistle have the colour of the background, which makes them look cut out of
  // the grey person. The shoulders reach down to 122, past the edge at 120, so no gap shows below
  // them.
  return svg(
    120,
    120,
    box(0, 0, 120, 120, 0, '#dfe3ea') +
      `<path d="M14 122C16 100 32 92 50 88H70C88 92 104 100 106 122Z" fill="#9aa3b2"/><circle cx="60" cy="52" r="27" fill="#9aa3b2"/>` +
      `<path d="M46 89L58 110M74 89L62 110" stroke="#dfe3ea" stroke-width="3.2"/><path d="M54 107H68V112.5A6 6 0 1 1 57 111H54Z" fill="#dfe3ea"/>`,
  );
}

/** Draws the frame round the profile picture of a coach who is available for work. */
export function availableFrame(): string {
  // The ring has no fill, so the profile picture shows through. It covers the radii from 52.5 to
  // 59.5 and so stays within the 120 units. The badge with its border reaches exactly to the right
  // and bottom edges: 97 + 21 + 2 = 120.
  return svg(
    120,
    120,
    `<circle cx="60" cy="60" r="56" fill="none" stroke="${good}" stroke-width="7"/>` +
      `<circle cx="97" cy="97" r="21" fill="${good}" stroke="#fff" stroke-width="4"/>` +
      icon('fas-briefcase', 83, 83, 28, white),
  );
}

/** Draws the placeholder for a plan whose pages have no picture yet. */
export function emptyPlan(): string {
  // One drill with its top at `y`: a picture of mountains on the left, a heading and text on the
  // right. It is 86 high and the rows start 116 apart, so 30 units stay free between them and the
  // last one ends at 530 of 594.
  const row = (y: number): string =>
    box(24, y, 128, 86, 4, '#eceef2') +
    `<path d="M24 ${y + 86}L66 ${y + 38}L94 ${y + 66}L112 ${y + 50}L152 ${y + 86}Z" fill="#dfe2e8"/><circle cx="122" cy="${y + 26}" r="9" fill="#dfe2e8"/>` +
    greek(170, y + 6, [150], { fill: '#dcdfe6', thick: 11 }) +
    greek(170, y + 32, [216, 204, 190, 120], { fill: '#eceef2', thick: 8, step: 15 });
  return svg(
    420,
    594,
    box(0, 0, 420, 594, 0, white) +
      box(0, 0, 420, 70, 0, '#c9cdd6') +
      greek(24, 24, [210], { fill: white, thick: 14 }) +
      greek(24, 47, [130], { fill: '#e4e7ec', thick: 8 }) +
      [96, 212, 328, 444].map((y) => row(y)).join(''),
  );
}

/**
 * The content of one notification. Its position is a separate matter for `note`, so the same
 * content can go anywhere.
 */
interface Note {
  /**
   * Goes to `face`, which draws the portrait for this number.
   */
  account: number;
  /**
   * Small white sign at the lower right of the portrait.
   */
  badge: IconName;
  /**
   * Fills the circle behind the badge and tells the kinds of notification apart.
   */
  tint: string;
  name: string;
  /**
   * `note` passes no width on, so this should fit into the 298 units between its start at 92 and
   * the right edge of the card at 390.
   */
  text: string;
}

/**
 * Draws a card of 390 by 84 with its top left corner at `x` and `y`. The badge comes after the
 * portrait because it overlaps its lower right corner: the portrait ends at 72 70, the badge has
 * its centre at 68 64. The icon in it is 16 wide and starts 8 before that centre.
 */
const note = (x: number, y: number, { account, badge, tint, name, text }: Note): string =>
  raised(box(x, y, 390, 84, 18, white)) +
  face(account, x + 16, y + 14, 56) +
  `<circle cx="${x + 68}" cy="${y + 64}" r="13" fill="${tint}" stroke="#fff" stroke-width="3"/>` +
  icon(badge, x + 60, y + 56, 16, white) +
  drawText(name, x + 92, y + 37, 20) +
  drawText(text, x + 92, y + 62, 17, { fill: quiet, weight: 400 }) +
  drawText('now', x + 344, y + 34, 14, { fill: faint, weight: 400 });

/** Draws a phone with two drills, cut off at the bottom. `head` is the content of its blue bar. */
const phone = (x: number, y: number, head: string): string =>
  box(x, y, 248, 470, 34, bar) +
  box(x + 10, y + 10, 228, 470, 26, page) +
  `<path d="M${x + 10} ${y + 36}a26 26 0 0 1 26 -26h176a26 26 0 0 1 26 26v40h-228Z" fill="${brandDeep}"/>` +
  `<g transform="translate(${x} ${y})">${head}</g>` +
  drawDiagram(move, { inside: { x: x + 26, y: y + 92, width: 196 } }) +
  greek(x + 26, y + 240, [150], { fill: '#cfd3db', thick: 10 }) +
  greek(x + 26, y + 264, [196, 180, 120]) +
  drawDiagram(netball, { inside: { x: x + 26, y: y + 316, width: 196 } });

/** Draws two notifications on a phone, for the page that explains them. */
export function notifications(): string {
  const likes: Note = {
    account: 4102,
    badge: 'fas-thumbs-up',
    tint: brand,
    name: 'Maya Thornbury',
    text: 'likes your drill “Give and go”',
  };
  const shares: Note = {
    account: 4111,
    badge: 'fas-share',
    tint: good,
    name: 'Jonas Weir',
    text: 'shared a session plan with you',
  };
  // These coordinates count from the corner of the phone, because `phone` moves its head along
  // with it. The phone is 248 wide, so an icon of 42 at 104 sits about in the middle.
  const bell = icon('fas-bell', 104, 22, 42, white);
  // The phone begins at 16 and is 470 high, so the picture's height of 460 cuts it off. The notes
  // come last to lie over it. One sticks out to the left, from 24 to 414, the other to the right,
  // from 306 to 696, while the phone itself covers 236 to 484.
  return svg(720, 460, phone(236, 16, bell) + note(24, 206, likes) + note(306, 312, shares));
}

/** Logos of two invented partners of the pre-season programme, in white for dark backgrounds. */
export const partners = {
  football: svg(
    460,
    120,
    `<path d="M20 96L62 20L82 56L94 36L128 96Z" fill="none" stroke="#fff" stroke-width="9" stroke-linejoin="round"/>` +
      drawText('HIGHFELL', 152, 62, 48, { fill: white }) +
      drawText('STRENGTH & CONDITIONING', 154, 90, 20, { fill: white, weight: 400 }),
  ),
  rugby: svg(
    460,
    120,
    `<circle cx="70" cy="60" r="46" fill="none" stroke="#fff" stroke-width="9"/><path d="M38 76C52 40 88 80 102 44" fill="none" stroke="#fff" stroke-width="9" stroke-linecap="round"/>` +
      drawText('Tidewater', 140, 66, 54, { fill: white }) +
      drawText('PLAYER DEVELOPMENT', 143, 94, 20, { fill: white, weight: 400 }),
  ),
};

/** Logo of the club app, in white for a background in its own colour. */
export const sibling = svg(
  120,
  120,
  `<path d="M86 34A37 37 0 1 0 86 86" fill="none" stroke="#fff" stroke-width="13" stroke-linecap="round"/><circle cx="88" cy="60" r="9" fill="#fff"/>`,
);

/** Draws a player for the pre-season programme on a slanted field in the sport's colour. */
export function preSeason(sport: string): string {
  // A sport for which `groundOf` has no answer is drawn on grass.
  const { ground, surround } = surfaceOf(groundOf(sport) ?? 'grass');
  const kit: Kit = {
    shirt: action,
    shorts: colour.panel,
    socks: action,
    skin: '#c98d5f',
    hair: '#26211f',
  };
  // A further sport needs an entry here before it gets a picture.
  const sign = { football: 'ico-Football', rugby: 'ico-Rugby', hockey: 'ico-Hockey' }[sport];
  // The left edge slants from 96 at the top to 24 at the bottom. The strip in the colour of the
  // surround runs parallel to it, 54 wide at both ends, and has to follow the ground because it
  // covers its edge. The shadow lies at 334, just below the feet at 330, and is painted before the
  // figure.
  return svg(
    360,
    360,
    `<path d="M96 0H360V360H24Z" fill="${ground}"/><path d="M96 0H150L78 360H24Z" fill="${surround}"/>` +
      `<g opacity=".22">${icon(sign as IconName, 196, 22, 150, white)}</g>` +
      `<ellipse cx="206" cy="334" rx="86" ry="12" fill="${bar}" opacity=".3"/>` +
      drawFigure(poses.run, kit, { x: 196, y: 330, height: 286 }),
  );
}

/** Adds the soft round background that all these illustrations share. */
const scene = (inside: string, width = 320, height = 220): string =>
  svg(
    width,
    height,
    `<ellipse cx="${width / 2}" cy="${height / 2}" rx="${width * 0.46}" ry="${height * 0.46}" fill="${soft}"/>${inside}`,
  );
/**
 * Draws an icon on a round disc whose centre is `x` and `y`. The icon's box is 1.16 times the
 * radius wide and starts 0.58 radii before the centre, which keeps it centred: a radius of 25
 * gives an icon of 29. Its corners lie 0.82 radii from the centre, so they stay within the disc.
 */
const token = (
  name: IconName,
  x: number,
  y: number,
  r: number,
  fill: string,
  tint: string = white,
): string =>
  raised(`<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}"/>`) +
  icon(name, x - r * 0.58, y - r * 0.58, r * 1.16, tint);
/**
 * Takes the centre and the diameter, and converts them to the top left corner that `face` expects.
 * The white disc is 3 larger all round and forms a rim: a size of 76 gives a disc with a radius of
 * 41.
 */
const person = (account: number, x: number, y: number, size: number): string =>
  raised(`<circle cx="${x}" cy="${y}" r="${size / 2 + 3}" fill="#fff"/>`) +
  face(account, x - size / 2, y - size / 2, size);
/**
 * A dashed ring for a place that nobody has taken. It takes a radius, whereas `person` takes a
 * diameter, so a ring of 38 matches a person of 76.
 */
const vacant = (x: number, y: number, r: number): string =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="#fff" stroke="${brand}" stroke-width="2.5" stroke-dasharray="7 6"/>`;
/**
 * One entry of a list, with a portrait, two lines and a sign. Only its height on the page can be
 * chosen: the card goes from 64 to 256, which centres it in a scene of the default width, 320.
 * Cards are 44 high, so tops that are 60 apart leave gaps of 16.
 */
const row = (account: number, y: number, badge: IconName, tint: string): string =>
  raised(box(64, y, 192, 44, 10, white)) +
  face(account, 72, y + 7, 30) +
  greek(112, y + 12, [70, 100], { fill: '#c9cdd6', step: 12 }) +
  icon(badge, 228, y + 13, 18, tint);

/**
 * The order counts, because `drawings` picks these scenes by index for the files my-team-1 to
 * my-team-5. A scene inserted in between would move the later ones to other file names.
 */
const team = [
  scene(
    person(4102, 94, 118, 76) +
      person(4111, 160, 84, 88) +
      person(4115, 228, 118, 76) +
      token('fas-plus', 160, 166, 25, action, ink),
  ),
  scene(
    person(4112, 92, 132, 78) +
      person(4113, 230, 132, 78) +
      raised(box(96, 30, 112, 48, 16, white)) +
      greek(112, 46, [80, 54], { fill: '#c9cdd6' }) +
      raised(box(150, 86, 72, 32, 14, brandDeep)) +
      greek(164, 99, [44], { fill: white }),
  ),
  scene(
    person(4104, 160, 102, 118) +
      token('fas-star', 212, 150, 24, action, ink) +
      token('fas-check', 104, 60, 18, good),
  ),
  scene(
    row(4102, 26, 'fas-thumbs-up', brand) +
      row(4115, 86, 'fas-star', action) +
      row(4118, 146, 'fas-share', good),
  ),
  scene(
    row(4111, 26, 'fas-envelope', brandDeep) +
      row(4117, 86, 'fas-check-circle', good) +
      row(4116, 146, 'fas-envelope', brandDeep),
  ),
];

/**
 * The icon is 64 wide and starts at 28, which centres it in the 120 units.
 */
const feature = (name: IconName, tint: string): string =>
  svg(120, 120, `<circle cx="60" cy="60" r="58" fill="${soft}"/>${icon(name, 28, 28, 64, tint)}`);

/**
 * Draws a video with a play button. The height is 0.62 of the width and the still leaves a rim of
 * 6 on each side; the button sits at half of both, hence 0.31. A width of 190 gives a frame 117.8
 * high, a still of 178 by 105.8 and a button with a radius of 19.
 */
const video = (x: number, y: number, width: number): string =>
  raised(box(x, y, width, width * 0.62, 10, bar)) +
  still(move, x + 6, y + 6, width - 12, width * 0.62 - 12) +
  token('fas-play', x + width / 2, y + width * 0.31, width * 0.1, 'rgb(28 29 38 / 75%)');

/** SVG files by their names in assets/gfx. */
export const drawings: Record<string, string> = {
  'my-team/my-team-1.svg': team[0],
  'my-team/my-team-2.svg': team[1],
  'my-team/my-team-3.svg': team[2],
  'my-team/my-team-4.svg': team[3],
  'my-team/my-team-5.svg': team[4],
  'my-team/my-team-empty.svg': scene(
    vacant(92, 118, 38) +
      vacant(228, 118, 38) +
      person(4101, 160, 92, 92) +
      token('fas-plus', 160, 164, 23, action, ink),
  ),
  'my-team/activity-empty.svg': scene(
    `<path d="M92 74L160 130L236 70M160 130V176" stroke="${brand}" stroke-width="2.5" stroke-dasharray="7 6" fill="none"/>` +
      person(4101, 160, 128, 78) +
      person(4102, 90, 66, 54) +
      person(4113, 236, 66, 54) +
      vacant(92, 164, 22) +
      vacant(232, 164, 22),
  ),
  'no-answer.svg': scene(
    raised(box(66, 44, 132, 74, 18, white)) +
      greek(84, 64, [92, 70, 50], { fill: '#c9cdd6' }) +
      raised(box(138, 104, 124, 66, 18, brandDeep)) +
      [0, 1, 2]
        .map((dot) => `<circle cx="${176 + dot * 24}" cy="137" r="7" fill="#fff"/>`)
        .join(''),
  ),
  'watch-answer.svg': scene(
    video(56, 34, 190) +
      raised(box(176, 124, 96, 54, 14, white)) +
      greek(190, 140, [68, 44], { fill: '#c9cdd6' }) +
      token('far-bell', 270, 122, 19, action, ink),
  ),
  'appImage.svg': svg(280, 300, phone(16, 14, icon('fas-drills', 104, 24, 40, white))),
  'newsfeed-features/drills-icon.svg': feature('fas-drills', brandDeep),
  'newsfeed-features/answers-icon.svg': feature('fas-comments', brandDeep),
  'newsfeed-features/community-icon.svg': feature('fas-community', brandDeep),
  'newsfeed-features/sessions-icon.svg': feature('fas-plans', brandDeep),
  'newsfeed-features/folders-icon.svg': feature('fas-folder-open', brandDeep),
  'newsfeed-features/search-icon.svg': feature('fas-search', brandDeep),
};

/** Pictures for the favourites tutorial, for desktop and mobile screens. */
for (const [name, slide, ending] of [
  ['favourite-tutorial', 'DiscoverFavourites1', ''],
  ['rated-tutorial', 'DiscoverCommunity2', ''],
  ['answer-tutorial', 'Answers1', '-desktop'],
]) {
  // Only the desktop name takes the ending, so Answers1 is stored as answer-tutorial-desktop.svg
  // and answer-tutorial-mobile.svg. If `drawTutorial` returns nothing for a slide, its file name
  // stays in the table with an empty text.
  drawings[`favourites/${name}${ending}.svg`] = drawTutorial(slide, 'Desktop') ?? '';
  drawings[`favourites/${name}-mobile.svg`] = drawTutorial(slide, 'Mobile') ?? '';
}

/**
 * The attack goes towards smaller y. Each receiver stands 4 further back than the passer, at 62,
 * 66 and 70, because a rugby ball must not be passed forwards; only the run of C gains ground.
 */
const rugbyMove = diagram(
  'rugby-half',
  attack(36, 62, 'A'),
  attack(56, 66, 'B'),
  attack(76, 70, 'C'),
  defend(50, 42),
  ball(36, 62),
  pass([36, 62], [56, 66]),
  pass([56, 66], [76, 70]),
  run([76, 70], [84, 24]),
);

/** A webinar: the speaker on a screen. Only rugby has webinars. */
export const webinar = svg(
  640,
  360,
  box(0, 0, 640, 360, 0, brandDeep) +
    `<circle cx="520" cy="60" r="230" fill="#fff" opacity=".07"/>` +
    raised(box(292, 56, 300, 196, 12, bar)) +
    still(rugbyMove, 302, 66, 280, 176) +
    raised(`<circle cx="560" cy="250" r="54" fill="#fff"/>`) +
    face(4104, 510, 200, 100) +
    drawText('WEBINARS', 40, 158, 42, { fill: white }) +
    drawText('Learn from coaches who', 41, 196, 19, { fill: white, weight: 400 }) +
    drawText('have been there', 41, 222, 19, { fill: white, weight: 400 }) +
    box(40, 246, 132, 40, 20, action) +
    drawText('WATCH NOW', 106, 272, 15, { anchor: 'middle' }),
);

/** For the welcome dialog: a phone with people around it. */
export const welcome = svg(
  420,
  560,
  box(0, 0, 420, 560, 0, soft) +
    `<circle cx="330" cy="120" r="210" fill="#fff" opacity=".4"/>` +
    phone(86, 110, icon('fas-home', 104, 24, 40, white)) +
    person(4102, 78, 240, 92) +
    person(4115, 350, 190, 82) +
    person(4113, 346, 420, 96) +
    token('fas-star', 74, 412, 30, action, ink),
);

/** Draws a sport's phone app, with the sport's pitch and icon. */
export function appPush(sport: string): string {
  // The diagram and the colour behind the phone both come from this one value, so they match.
  // Without a ground for the sport, both use grass.
  const pitch = groundOf(sport) ?? 'grass';
  const { surround } = surfaceOf(pitch);
  // The ball and the start of the pass repeat the position of the first attacker, and the pass
  // ends at the second.
  const game = diagram(
    pitch,
    attack(44, 50),
    attack(72, 34),
    defend(60, 46),
    ball(44, 50),
    pass([44, 50], [72, 34]),
  );
  // The phone starts at 26 and is 320 high, so the lower edge of the picture, at 267, cuts it off.
  // Its parts share a centre line at 196: the body is 168 wide from 112, the small bar 52 from
  // 170, and the diagram and the button 134 from 129.
  return svg(
    391,
    267,
    box(0, 0, 391, 267, 0, surround) +
      `<circle cx="330" cy="30" r="150" fill="#fff" opacity=".12"/>` +
      raised(box(112, 26, 168, 320, 24, bar)) +
      box(119, 33, 154, 320, 18, page) +
      box(170, 40, 52, 10, 5, bar) +
      drawDiagram(game, { size: 'medium', inside: { x: 129, y: 62, width: 134 } }) +
      greek(129, 162, [90], { fill: '#c9cdd6', thick: 8 }) +
      greek(129, 180, [134, 120, 80]) +
      box(129, 224, 134, 26, 13, action),
  );
}

/** Draws a button that links to an app store. */
export const store = (sign: IconName, above: string, name: string): string =>
  svg(
    270,
    80,
    `<rect x="1" y="1" width="268" height="78" rx="14" fill="${bar}" stroke="${faint}" stroke-width="1.5"/>` +
      icon(sign, 16, 17, 46, white) +
      drawText(above, 76, 32, 14, { fill: white, weight: 400 }) +
      drawText(name, 75, 60, 27, { fill: white }),
  );

/**
 * Each star has a cell of 50 and is 46 wide, which leaves 2 free on both sides: they start at 2,
 * 52, 102, 152 and 202.
 */
export const reviewStars = svg(
  250,
  50,
  [0, 1, 2, 3, 4].map((index) => icon('fas-star', index * 50 + 2, 2, 46, white)).join(''),
);

/** Shows where to paste the address of a video. */
export const videoHint = (wide: boolean): string =>
  svg(
    wide ? 640 : 390,
    260,
    (wide ? person(4111, 560, 150, 110) : '') +
      video(wide ? 60 : 30, 24, wide ? 250 : 230) +
      raised(box(wide ? 200 : 110, 160, wide ? 290 : 256, 52, 26, white)) +
      icon('far-link', wide ? 218 : 126, 174, 24, brandDeep) +
      greek(wide ? 254 : 162, 182, [wide ? 170 : 140], { fill: '#c9cdd6', thick: 9 }),
  );
