/*
 * Draws a tutorial slide as SVG markup, for a browser window or a phone. drawTutorial looks up the
 * slide's name in `pages`, gets its blocks for that platform and places them from top to bottom. A
 * block knows its height in advance and gets its position and width only when it is drawn, so the
 * same block fits both screens. Blocks return strings, and what is joined later covers what comes
 * before.
 */
import {
  attack,
  ball,
  coneBox,
  defend,
  diagram,
  dribble,
  keeper,
  ladder,
  pass,
  run,
  shot,
} from './diagram.ts';
import { box, face, faint, greek, icon, quiet, raised, still } from './interface.ts';
import { colour, svg, drawText } from './svg.ts';

/**
 * Pictures of the tutorials: a phone or browser window with the page that a slide explains. The
 * page is built from blocks, which are stacked and fill the available width.
 */
interface Block {
  /**
   * The distance to the next block, so it includes the gap below. A search box is 32 high but
   * takes up 42. Nothing checks it against what `draw` returns, so change both together.
   */
  height: number;
  draw(x: number, y: number, width: number): string;
}

/**
 * `wide` is true for the desktop, where there is room for more columns but less height.
 */
type Page = (wide: boolean) => Block[];

const { action, bar, brand, brandDeep, good, ink, line, white } = colour;

/**
 * Blocks pick these by position: hero takes 0, compose 1 and board 3, while cards and sheet step
 * through the list. A new order therefore changes several slides.
 */
const drills = [
  diagram(
    'hockey-half',
    attack(36, 62),
    attack(80, 54),
    defend(58, 42),
    keeper(60, 11),
    ball(36, 62),
    pass([36, 62], [80, 54]),
    run([36, 62], [28, 44], [44, 28]),
    shot([44, 28], [60, 11]),
  ),
  diagram(
    'netball-third',
    attack(60, 62),
    attack(36, 44),
    defend(46, 36),
    ball(60, 62),
    pass([60, 62], [36, 44]),
    run([36, 44], [48, 26]),
  ),
  diagram(
    'grass',
    ...coneBox(30, 14, 60, 52),
    attack(60, 14),
    attack(90, 40),
    attack(60, 66),
    defend(56, 40),
    ball(60, 14),
    pass([60, 14], [90, 40]),
    pass([90, 40], [60, 66]),
  ),
  diagram(
    'football-half',
    attack(40, 64),
    attack(70, 50),
    keeper(60, 9),
    ball(40, 64),
    dribble([40, 64], [50, 40], [56, 30]),
    run([70, 50], [76, 28]),
  ),
  diagram(
    'hall',
    ladder(60, 26, 0, 60),
    attack(20, 26),
    run([20, 26], [100, 26], [96, 56], [30, 56]),
  ),
  diagram(
    'basketball-half',
    attack(60, 62),
    attack(30, 44),
    defend(48, 44),
    ball(60, 62),
    pass([60, 62], [30, 44]),
    run([60, 62], [76, 44], [66, 24]),
  ),
];

/**
 * Messages name a person by the index in this list, and cards repeat after six, so it needs six
 * entries.
 */
const people = [4102, 4111, 4115, 4112, 4113, 4118];

/**
 * The first `full` stars get the strong colour and the rest the pale one. Steps of 1.15 sizes
 * leave a small gap, so five stars are 4 × 1.15 + 1 = 5.6 sizes wide.
 */
const stars = (x: number, y: number, size: number, full: number): string =>
  [0, 1, 2, 3, 4]
    .map((index) =>
      icon('fas-star', x + index * size * 1.15, y, size, index < full ? action : line),
    )
    .join('');

const title = (text: string): Block => ({
  height: 24,
  draw: (x, y) => drawText(text, x, y + 15, 14),
});

/** Draws cards with pictures, optionally with an icon or a face as a badge. */
function cards(count: number, columns: number, badge?: 'face' | 'star', from = 0): Block {
  // A row takes 84: a card of 76 and a gap of 8. Six cards need two rows in three columns (168)
  // and three rows in two columns (252).
  return {
    height: Math.ceil(count / columns) * 84,
    draw: (x, y, width) => {
      // The gaps of 8 lie only between columns. On the phone the width is 193, so two columns get
      // (193 - 8) / 2 = 92.5 each.
      const cell = (width - (columns - 1) * 8) / columns;
      return Array.from({ length: count }, (_, index) => {
        // Fills row by row: in three columns, index 4 is in the second column of the second row.
        const [cx, cy] = [x + (index % columns) * (cell + 8), y + Math.floor(index / columns) * 84];
        // `from` lets a page start with another picture, so that it needn't repeat those of its
        // other blocks. The list starts again at its end: index 4 with `from` 3 shows picture 1.
        const drill = drills[(index + from) % drills.length];
        return (
          raised(box(cx, cy, cell, 76, 5, white)) +
          still(drill, cx, cy, cell, 48) +
          greek(cx + 6, cy + 54, [cell * 0.7], { fill: '#c9cdd6', thick: 5 }) +
          stars(cx + 6, cy + 63, 8, 5 - (index % 2)) +
          (badge === 'face' ? face(people[index % 6], cx + cell - 24, cy + 38, 20) : '') +
          (badge === 'star'
            ? `<circle cx="${cx + cell - 13}" cy="${cy + 13}" r="9" fill="${white}"/>${icon('fas-star', cx + cell - 19, cy + 7, 12, action)}`
            : '')
        );
      }).join('');
    },
  };
}

/** Draws options as chips. The one that begins with a dot is selected. */
const chips = (...texts: string[]): Block => ({
  height: 30,
  // The available width is ignored and chips never wrap, so a page with many options uses several
  // rows of chips.
  draw: (x, y) => {
    let left = x;
    return texts
      .map((name) => {
        const chosen = name.startsWith('•');
        const text = name.replace('•', '');
        // Estimates the text at 6 per character plus 9 on both sides. The dot is removed first and
        // doesn't count: "•Drills" gets 6 × 6 + 18 = 54, and the next chip starts 60 further
        // right.
        const width = text.length * 6 + 18;
        const chip =
          box(left, y, width, 22, 11, chosen ? brandDeep : white) +
          drawText(text, left + width / 2, y + 15, 11, {
            fill: chosen ? white : quiet,
            anchor: 'middle',
          });
        left += width + 6;
        return chip;
      })
      .join('');
  },
});

const search = (text: string): Block => ({
  height: 42,
  // The narrow box at the end is the text cursor. Its place is estimated at 5.9 per character, so
  // a change of the font size has to change that factor too.
  draw: (x, y, width) =>
    raised(box(x, y, width, 32, 16, white)) +
    icon('fas-search', x + 11, y + 9, 14, brandDeep) +
    drawText(text, x + 32, y + 21, 13, { weight: 400 }) +
    box(x + 34 + text.length * 5.9, y + 9, 1.5, 15, 0, brandDeep),
});

/** Icon and text of a drill's orange button. */
const offers = {
  plan: ['fas-plans', 'PLAN'],
  use: ['fas-paste', 'USE IT'],
  like: ['fas-thumbs-up', 'LIKE IT'],
} as const;

/** Draws a large drill with its orange button. */
const hero = (offer: keyof typeof offers, height = 132): Block => ({
  height: height + 58,
  // `height` is only that of the picture. The card adds 48 below it, which holds the button of 32
  // with 8 above and below, and the last 10 are the gap to the next block.
  draw: (x, y, width) => {
    const [name, word] = offers[offer];
    const [left, top] = [x + width - 90, y + height + 8];
    return (
      raised(box(x, y, width, height + 48, 6, white)) +
      still(drills[0], x, y, width, height) +
      greek(x + 10, y + height + 16, [width * 0.42, width * 0.3], { fill: '#c9cdd6', thick: 5 }) +
      raised(box(left, top, 82, 32, 16, action)) +
      icon(name, left + 12, top + 9, 14, ink) +
      drawText(word, left + 32, top + 20, 11, { fill: ink })
    );
  },
});

/** Draws a chat message. */
const message = (who: number, widths: number[], good?: boolean): Block => ({
  height: 30 + widths.length * 12,
  // `widths` has one share per line of text, and each line makes the bubble 12 higher. Shares
  // refer to the width minus 56: 44 to the left of the text and 12 to the right, so 1 would fill
  // the line.
  draw: (x, y, width) =>
    raised(box(x + 34, y, width - 34, 22 + widths.length * 12, 9, white)) +
    face(people[who], x, y, 28) +
    greek(x + 44, y + 9, [64], { fill: '#9aa3b2', thick: 6 }) +
    greek(
      x + 44,
      y + 23,
      widths.map((share) => share * (width - 56)),
      { step: 12 },
    ) +
    (good ? icon('fas-thumbs-up', x + width - 22, y + 6, 13, brand) : ''),
});

/** Draws a page of a plan. */
const sheet = (rows: number): Block => ({
  height: 46 + rows * 46,
  draw: (x, y, width) =>
    raised(box(x, y, width, 38 + rows * 46, 4, white)) +
    box(x, y, width, 26, 3, bar) +
    box(x, y + 25, width, 2.5, 0, action) +
    drawText('Tuesday session', x + 10, y + 17, 12, { fill: white }) +
    Array.from({ length: rows }, (_, index) => {
      // Rows start below the header and are as far apart as `height` assumes. The pictures in them
      // go 2, 4, 0 and then repeat, and the times grow from 10 minutes in steps of 5.
      const top = y + 36 + index * 46;
      return (
        still(drills[(index * 2 + 2) % 6], x + 8, top, 58, 38) +
        greek(x + 74, top + 3, [width * 0.32], { fill: '#9aa3b2', thick: 6 }) +
        greek(x + 74, top + 16, [width - 92, width - 110], { step: 10, thick: 5 }) +
        box(x + width - 38, top, 30, 11, 5.5, action) +
        drawText(`${10 + index * 5} min`, x + width - 23, top + 8, 7, { anchor: 'middle' })
      );
    }).join(''),
});

const share: Block = {
  height: 54,
  // Four faces end at 8 + 3 × 34 + 30 = 140. On the phone the round button starts at 193 - 38 =
  // 155, so a fifth face would run into it.
  draw: (x, y, width) =>
    raised(box(x, y, width, 44, 22, white)) +
    people
      .slice(0, 4)
      .map((who, index) => face(who, x + 8 + index * 34, y + 7, 30))
      .join('') +
    `<circle cx="${x + width - 22}" cy="${y + 22}" r="16" fill="${good}"/>` +
    icon('fas-share', x + width - 31, y + 13, 18, white),
};

const board: Block = {
  height: 190,
  draw: (x, y, width) => {
    const tools = [
      'fas-pencil-alt',
      'fal-sort-shapes-up-alt',
      'fal-cubes',
      'fal-font-case',
      'fal-palette',
    ] as const;
    return (
      raised(box(x, y, width, 182, 6, white)) +
      still(drills[3], x + 6, y + 40, width - 12, 136) +
      tools
        .map((name, index) => {
          // Spreads the five tools evenly over the width. The first one has a background and a
          // stronger colour, as the selected tool.
          const left = x + 8 + (index * (width - 16)) / 5;
          return (
            (index ? '' : box(left, y + 6, 28, 28, 6, '#e3f2f9')) +
            icon(name, left + 5, y + 11, 18, index ? quiet : brandDeep)
          );
        })
        .join('')
    );
  },
};

const folders = (...names: string[]): Block => ({
  height: names.length * 42,
  // Only the first folder is coloured; the others are faint.
  draw: (x, y, width) =>
    names
      .map(
        (name, index) =>
          raised(box(x, y + index * 42, width, 36, 6, white)) +
          icon('fas-folder', x + 9, y + index * 42 + 8, 20, index ? faint : action) +
          drawText(name, x + 38, y + index * 42 + 23, 12) +
          icon('far-chevron-right', x + width - 22, y + index * 42 + 11, 13, faint),
      )
      .join(''),
});

const rate: Block = {
  height: 62,
  // The 59 centres the stars: five of size 21 are 5.6 × 21 = 117.6 wide, and half of that is about
  // 59.
  draw: (x, y, width) =>
    raised(box(x, y, width, 52, 8, white)) +
    drawText('How was it?', x + width / 2, y + 18, 11, { fill: quiet, anchor: 'middle' }) +
    stars(x + width / 2 - 59, y + 24, 21, 5),
};

const compose: Block = {
  height: 150,
  draw: (x, y, width) =>
    raised(box(x, y, width, 140, 8, white)) +
    drawText('Ask a question', x + 12, y + 22, 13) +
    greek(x + 12, y + 36, [width - 40, width - 70], { fill: '#c9cdd6' }) +
    still(drills[1], x + 12, y + 62, 84, 56) +
    icon('far-paperclip', x + 108, y + 68, 18, quiet) +
    icon('far-photo-video', x + 134, y + 68, 18, quiet) +
    box(x + width - 66, y + 104, 54, 24, 12, brandDeep) +
    drawText('POST', x + width - 39, y + 120, 11, { fill: white, anchor: 'middle' }),
};

/**
 * The keys are the slide names that drawTutorial accepts. A page may be longer than the picture:
 * on the desktop, the sheet with five rows starts at 54 and ends at 322, while the picture is 267
 * high.
 */
const pages: Record<string, Page> = {
  DiscoverDrills1: (wide) => [
    title('Drills'),
    chips('•Passing', 'Shooting', 'Warm-up'),
    cards(6, wide ? 3 : 2),
  ],
  // The cards start with picture 2, because the large drill above them already shows picture 0.
  DiscoverDrills2: (wide) => [hero('use', wide ? 96 : 112), cards(3, 3, undefined, 2)],
  DiscoverDrills3: (wide) => [hero('like', wide ? 130 : 140), message(1, [0.8, 0.5], true)],
  Answers1: () => [
    title('Answers'),
    message(0, [0.9, 0.6]),
    message(2, [0.85, 0.9, 0.4], true),
    message(4, [0.7]),
    message(3, [0.8, 0.5]),
  ],
  Answers2: () => [compose, message(5, [0.9, 0.5])],
  DiscoverCommunity1: (wide) => [title('From the community'), cards(6, wide ? 3 : 2, 'face', 1)],
  DiscoverCommunity2: (wide) => [hero('plan', wide ? 90 : 110), rate, cards(3, 3, 'face', 3)],
  DiscoverPlanner1: () => [sheet(5)],
  DiscoverPlanner2: () => [share, sheet(4)],
  DiscoverChalkboard1: () => [board, cards(3, 3)],
  DiscoverChalkboard2: (wide) => [
    title('My folders'),
    folders('My drawings', 'Under 12s'),
    cards(6, wide ? 3 : 2, undefined, 3),
  ],
  // The phone is higher, so it gets a second row of cards with the next three pictures.
  DiscoverSearch1: (wide) => [
    search('circle entry'),
    title('Popular searches'),
    chips('Pressing', 'Warm-up', 'Agility'),
    chips('Small games', 'Shooting'),
    title('Lately'),
    cards(3, 3),
    ...(wide ? [] : [cards(3, 3, undefined, 3)]),
  ],
  DiscoverSearch2: (wide) => [
    search('give and go'),
    chips('•Drills', 'Plans', 'Community'),
    cards(6, wide ? 3 : 2),
  ],
  DiscoverFavourites1: (wide) => [hero('like', wide ? 130 : 150), cards(3, 3)],
  DiscoverFavourites2: (wide) => [
    title('Favourites'),
    chips('•Drills', 'Plans', 'Answers'),
    cards(6, wide ? 3 : 2, 'star', 2),
  ],
  Newsfeed1: (wide) => [
    chips('•Trending', 'Activity', 'My Team'),
    hero('like', wide ? 90 : 120),
    message(2, [0.9, 0.7]),
  ],
  Activity: () => [
    title('Activity'),
    message(1, [0.8], true),
    message(2, [0.6]),
    message(0, [0.9, 0.4], true),
    message(3, [0.7]),
    message(4, [0.8]),
  ],
};

/** Draws the picture of a tutorial slide, or returns undefined if there is no such slide. */
export function drawTutorial(name: string, platform: 'Desktop' | 'Mobile'): string | undefined {
  // A plain lookup would also find inherited members: "constructor" would give a function, which
  // passes the check below and then fails as a page.
  const page = Object.hasOwn(pages, name) ? pages[name] : undefined;
  if (!page) return undefined;
  const wide = platform === 'Desktop';
  const [width, height] = wide ? [391, 267] : [309, 346];
  // The screen is centred: 34 + 323 + 34 = 391 on the desktop and 46 + 217 + 46 = 309 on the
  // phone.
  const screen = wide ? { x: 34, y: 22, width: 323 } : { x: 46, y: 24, width: 217 };
  const margin = 12;
  // Starts below the window's title bar, which is 20 high, or below the dark pill at the top of
  // the phone, which ends at 21.
  let y = screen.y + (wide ? 32 : 40);
  // The callback moves `y` on after each block, so the blocks have to be drawn in page order.
  const blocks = page(wide).map((block) => {
    const drawn = block.draw(screen.x + margin, y, screen.width - 2 * margin);
    y += block.height;
    return drawn;
  });
  // Both frames are higher than the picture, so their lower edge lies outside it and the page
  // seems to continue.
  const frame = wide
    ? raised(box(screen.x, screen.y, screen.width, 400, 8, '#f4f4f4')) +
      `<path d="M${screen.x} ${screen.y + 20}v-12a8 8 0 0 1 8 -8h${screen.width - 16}a8 8 0 0 1 8 8v12Z" fill="${bar}"/>` +
      [0, 1, 2]
        .map(
          (dot) =>
            `<circle cx="${screen.x + 12 + dot * 10}" cy="${screen.y + 10}" r="3" fill="#656775"/>`,
        )
        .join('')
    : raised(box(screen.x - 7, screen.y - 7, screen.width + 14, 500, 30, bar)) +
      box(screen.x, screen.y, screen.width, 500, 24, '#f4f4f4') +
      box(screen.x + screen.width / 2 - 28, screen.y + 9, 56, 12, 6, bar);
  return svg(
    width,
    height,
    box(0, 0, width, height, 0, '#d6ebf5') +
      `<circle cx="${width - 30}" cy="40" r="120" fill="${white}" opacity=".35"/>` +
      frame +
      blocks.join(''),
  );
}
