/*
 * Composes the slides that introduce the app, from small copies of its interface and three simple
 * drills. `introductionAt` matches a path to a slide and a sport, and `drawIntroduction` then
 * builds the drills on that sport's pitch and hands them to the slide's entry in `drawn`.
 * Positions are fixed numbers for one picture size, and whatever reaches beyond its edge is cut
 * off. Parts are joined from back to front, so later ones cover earlier ones.
 */
import {
  attack,
  ball,
  defend,
  type Diagram,
  diagram,
  dribble,
  keeper,
  pass,
  run,
} from './diagram.ts';
import { box, face, greek, icon, raised, still } from './interface.ts';
import { groundOf } from './media.ts';
import { surfaceOf } from './pitches.ts';
import { colour, svg, drawText } from './svg.ts';

/**
 * Pictures of the introduction for new users: one for each slide, on the pitch of the user's sport.
 */
export type Introduction = 'drills' | 'plans' | 'plan' | 'people' | 'phone' | 'desktop' | 'mails';

const { action, bar, brandDeep, page, white } = colour;
/**
 * The coordinates in `drawn` are chosen for this size and don't follow a change of it.
 */
const [WIDTH, HEIGHT] = [540, 390];
/**
 * Darker rows for headings, beside the default colour of `greek` for body text.
 */
const line = '#c9cdd6';

/** Returns three moves that exist in every ball sport. */
function moves(sport: string): Diagram[] {
  // A sport without a ground of its own is shown on grass. The balls below share a player's
  // position on purpose: drawing moves them to the player's feet.
  const pitch = groundOf(sport) ?? 'grass';
  return [
    diagram(
      pitch,
      attack(44, 50),
      attack(72, 34),
      defend(60, 46),
      ball(44, 50),
      pass([44, 50], [72, 34]),
    ),
    diagram(
      pitch,
      attack(36, 30),
      ball(36, 30),
      keeper(60, 16),
      dribble([36, 30], [50, 50], [72, 44]),
    ),
    diagram(
      pitch,
      attack(40, 56),
      attack(80, 56),
      ball(40, 56),
      pass([40, 56], [80, 56]),
      run([80, 56], [70, 34]),
    ),
  ];
}

const stars = (x: number, y: number): string =>
  [0, 1, 2, 3, 4].map((index) => icon('fas-star', x + index * 13, y, 11, action)).join('');

/** Draws a browser window. */
const frame = (x: number, y: number, width: number, height: number): string =>
  raised(box(x, y, width, height, 10, page)) +
  box(x, y, width, 26, 10, bar) +
  box(x, y + 14, width, 12, 0, bar) +
  [0, 1, 2]
    .map((dot) => `<circle cx="${x + 16 + dot * 14}" cy="${y + 13}" r="4" fill="#656775"/>`)
    .join('');

/**
 * Everything follows from the width. At 220 the card is about 202 high and its picture 132; the
 * drill would be about 147 high, so `still` crops some 7 units at the top and at the bottom.
 */
const card = (of: Diagram, x: number, y: number, width: number): string =>
  raised(box(x, y, width, width * 0.92, 6, white)) +
  still(of, x, y, width, width * 0.6) +
  greek(x + 8, y + width * 0.67, [width * 0.6], { fill: line }) +
  stars(x + 8, y + width * 0.78);

/**
 * The width must be well above 190, because the shortest row of text is that much narrower.
 */
const sheet = (drills: Diagram[], x: number, y: number, width: number, title: string): string =>
  raised(box(x, y, width, 300, 6, white)) +
  box(x, y, width, 38, 6, bar) +
  box(x, y + 32, width, 4, 0, action) +
  drawText(title, x + 14, y + 23, 14, { fill: white }) +
  drills
    .map((drill, index) => {
      // The third drill ends at y + 278, within the sheet's 300. A fourth would run out of it.
      const top = y + 50 + index * 80;
      return (
        still(drill, x + 12, top, 104, 68) +
        greek(x + 128, top + 6, [width * 0.34], { fill: line, thick: 8 }) +
        greek(x + 128, top + 26, [width - 150, width - 170, width - 190])
      );
    })
    .join('');

/**
 * Body and screen are both 360 high, but the screen starts 8 lower and so passes the body's end.
 * At y = 36 this lies below the picture's edge; further up it would show.
 */
const phone = (drill: Diagram, x: number, y: number): string =>
  raised(box(x, y, 172, 360, 26, bar)) +
  box(x + 8, y + 8, 156, 360, 19, page) +
  box(x + 60, y + 15, 52, 10, 5, bar) +
  still(drill, x + 18, y + 42, 136, 92) +
  greek(x + 18, y + 148, [96], { fill: line, thick: 8 }) +
  greek(x + 18, y + 168, [136, 124, 80]) +
  box(x + 18, y + 216, 136, 30, 15, action) +
  still(drill, x + 18, y + 262, 136, 92);

/**
 * The face is 60 wide and comes last, because it covers the left end of the bubble. The text
 * starts 16 units to the right of it.
 */
const said = (who: number, x: number, y: number, width: number): string =>
  raised(box(x + 30, y, width, 66, 12, white)) +
  greek(x + 76, y + 18, [width * 0.34], { fill: line, thick: 8 }) +
  greek(x + 76, y + 38, [width * 0.62]) +
  face(who, x, y + 3, 60);

/**
 * Within one slide, drills need different positions, since `still` makes the id of its clip path
 * from the rounded x and y.
 */
const drawn: Record<Introduction, (drills: Diagram[]) => string> = {
  drills: ([one, two, three]) =>
    card(one, 40, 50, 220) +
    card(two, 280, 50, 220) +
    card(three, 40, 268, 220) +
    card(one, 280, 268, 220),
  // `reverse` works in place, so it gets a copy and the caller's list keeps its order.
  plans: (drills) =>
    sheet(drills, 40, 36, 270, 'Week one') + sheet([...drills].reverse(), 230, 84, 270, 'Week two'),
  // The cast only satisfies the type of `icon`, as the list's names are inferred as plain strings;
  // it stands for all three.
  plan: (drills) =>
    sheet(drills, 36, 44, 290, 'Tuesday session') +
    raised(box(290, 150, 214, 170, 8, white)) +
    still(drills[1], 300, 160, 194, 126) +
    ['far-edit', 'far-arrow-right', 'far-undo']
      .map((name, index) => icon(name as 'far-edit', 304 + index * 30, 292, 20, brandDeep))
      .join(''),
  // Uses no drills, so the sport changes nothing but the background.
  people: () =>
    said(4102, 50, 40, 360) +
    said(4111, 110, 128, 360) +
    said(4115, 50, 216, 360) +
    said(4113, 110, 304, 360),
  phone: ([one]) => phone(one, 184, 36),
  // Cards are 144 apart and 132 wide. The lower row ends near 343, inside the window's 370.
  desktop: ([one, two, three]) =>
    frame(40, 40, 460, 330) +
    card(one, 60, 86, 132) +
    card(two, 204, 86, 132) +
    card(three, 348, 86, 132) +
    card(two, 60, 222, 132) +
    card(three, 204, 222, 132) +
    card(one, 348, 222, 132),
  // The sheet reaches down to 430, past the picture's 390, so the mail seems to go on below.
  mails: ([one, two]) =>
    raised(box(120, 30, 300, 400, 8, white)) +
    icon('fas-envelope', 140, 46, 26, brandDeep) +
    drawText('Your week in coaching', 176, 66, 16) +
    still(one, 140, 88, 260, 130) +
    greek(140, 232, [180], { fill: line, thick: 8 }) +
    box(140, 254, 110, 28, 14, action) +
    still(two, 140, 298, 260, 130),
};

export function drawIntroduction(kind: Introduction, sport: string): string {
  const { surround } = surfaceOf(groundOf(sport) ?? 'grass');
  return svg(
    WIDTH,
    HEIGHT,
    box(0, 0, WIDTH, HEIGHT, 0, surround) +
      `<circle cx="440" cy="40" r="230" fill="#fff" opacity=".12"/>` +
      drawn[kind](moves(sport)),
  );
}

/**
 * The group, where there is one, captures the sport. 'plan' and 'desktop' have no entry and are
 * reached through `drawIntroduction` alone.
 */
const ADDRESSES: [RegExp, Introduction][] = [
  [/^\/drills\/layout\/2021\/images\/(\w+)_SportHomepage_2\.png$/, 'drills'],
  [/^\/drills\/layout\/2021\/images\/(\w+)_SportHomepage_3\.png$/, 'plans'],
  [/^\/drills\/layout\/2021\/images\/i10\.png$/, 'people'],
  [/^\/drills\/Other\/email\/week\/img\/onboardingSlidesMobileApp_(\w+)\.png$/, 'phone'],
  [/^\/drills\/Other\/email\/week\/img\/onboardingSlidesEmail_(\w+)\.png$/, 'mails'],
];

/** Returns a picture that is hosted on the maker's website. */
export function introductionAt(path: string): string | undefined {
  for (const [address, kind] of ADDRESSES) {
    const found = address.exec(path);
    // The address for 'people' has no group, so `found[1]` is undefined and hockey is used.
    if (found) return drawIntroduction(kind, found[1] ?? 'Hockey');
  }
  return undefined;
}
