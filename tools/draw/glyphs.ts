/**
 * Icons that the icon set doesn't have, on its grid of 256 units. One drawing serves all weights:
 * `body` is a closed shape, outlined in line icons and filled in solid ones; `line` is always
 * stroked, `dot` always filled. `solid` replaces all three in solid icons, where something must be
 * cut out of a shape.
 */
export interface Glyph {
  /**
   * The duotone weight also paints this shape as its pale layer, and takes `solid` for that when
   * there is no body.
   */
  body?: string;
  /**
   * One string may hold several separate strokes, each beginning with its own M, such as the three
   * dashes above the whistle.
   */
  line?: string;
  /**
   * Painted after the other two, so it lies on top where they overlap.
   */
  dot?: string;
  /**
   * Filled with the even-odd rule: a shape inside another one becomes a hole, whichever way round
   * it is drawn.
   */
  solid?: string;
}

/**
 * Takes the centre. The path starts at the leftmost point and needs two half arcs, because an SVG
 * arc that ends where it starts draws nothing. circle(108, 96, 56) starts at 52 96, goes 112 to
 * the right and 112 back.
 */
const circle = (x: number, y: number, r: number): string =>
  `M${x - r} ${y}a${r} ${r} 0 1 0 ${2 * r} 0a${r} ${r} 0 1 0 ${-2 * r} 0Z`;
/**
 * Takes the top left corner, unlike `circle`: square(40, 40, 112) reaches from 40 to 152 in both
 * directions.
 */
const square = (x: number, y: number, side: number): string =>
  `M${x} ${y}h${side}v${side}h${-side}Z`;

/**
 * Goes round the centre in ten steps of 36 degrees, switching between tips and notches, and joins
 * the points with straight lines.
 */
function star(x: number, y: number, radius: number): string {
  const points = Array.from({ length: 10 }, (_, index) => {
    // Even indexes are tips. With a radius of 84 the notches lie 38.6 from the centre.
    const r = index % 2 ? radius * 0.46 : radius;
    // The quarter turn taken off puts the first tip at the top, since y grows downwards: star(104,
    // 144, 84) starts at 104.0 60.0.
    const angle = (Math.PI / 5) * index - Math.PI / 2;
    return `${(x + r * Math.cos(angle)).toFixed(1)} ${(y + r * Math.sin(angle)).toFixed(1)}`;
  });
  return `M${points.join('L')}Z`;
}

/** A rugby ball, tilted, in three pieces with two open stripes between them. */
function rugbyBall(): string {
  // Half the length and half the width of the ball, before it is tilted.
  const [long, wide] = [112, 70];
  // Traces one piece: down its left boundary `from`, then back up its right boundary `to`. Both
  // take a height from -1 (top) to 1 (bottom) and return an x relative to the centre of the ball.
  const piece = (from: (y: number) => number, to: (y: number) => number): string => {
    // Steps of a twelfth, so the curves consist of 24 short straight lines.
    const heights = Array.from({ length: 25 }, (_, index) => -1 + index / 12);
    // Half the length of the ellipse at a height: 112 in the middle, 0 at the top and bottom.
    // Math.max keeps a height outside -1 to 1 from giving NaN.
    const edge = (y: number) => long * Math.sqrt(Math.max(0, 1 - y * y));
    // Holds a boundary within the ellipse. This gives the outer pieces their round ends, although
    // they just pass -long and long.
    const inside = (x: number, y: number) => Math.max(-edge(y), Math.min(edge(y), x));
    const outline = [
      ...heights.map((y) => [inside(from(y), y), y * wide]),
      ...heights.toReversed().map((y) => [inside(to(y), y), y * wide]),
    ];
    // Turns each point by 45 degrees and moves the centre to 128 128. The right end, 112 0, lands
    // on 207.2 48.8, so the ball points to the top right.
    const turned = outline.map(
      ([x, y]) => `${(128 + (x + y) * 0.7071).toFixed(1)} ${(128 + (y - x) * 0.7071).toFixed(1)}`,
    );
    return `M${turned.join('L')}Z`;
  };
  // A boundary that starts and ends at `x` and is pushed sideways by `bulge` at mid-height. There,
  // band(-58, -14) gives -72 and band(-42, -14) gives -56, which leaves a stripe 16 wide between
  // two pieces.
  const band = (x: number, bulge: number) => (y: number) => x + bulge * (1 - y * y);
  return (
    piece(() => -long, band(-58, -14)) +
    piece(band(-42, -14), band(42, 14)) +
    piece(band(58, 14), () => long)
  );
}

/**
 * A circle of radius 96 round 128 128, open at the bottom left for a tail with a rounded tip.
 */
const bubble = 'M79.9 211.1A96 96 0 1 0 44.9 176.1L32.4 213.5A8 8 0 0 0 42.5 223.6Z';
/**
 * Serves as an outline and also as the first shape of some `solid` drawings, where the shapes
 * after it are cut out of it.
 */
const box =
  'M40 48H216A8 8 0 0 1 224 56V184A8 8 0 0 1 216 192H156L128 224L100 192H40A8 8 0 0 1 32 184V56A8 8 0 0 1 40 48Z';
const pencil = 'M96 160V134L144 86L170 112L122 160Z';
const head = circle(108, 96, 56);

/**
 * `drawIcon` looks here first, by the whole name, so an entry hides an icon of the same name in
 * the set.
 */
export const glyphs: Record<string, Glyph> = {
  whistle: {
    body: 'M92 92H224A8 8 0 0 1 232 100V132H149.7A60 60 0 1 1 92 92Z',
    line: 'M128 60V36M92 60L84 40M164 60L172 40',
    solid:
      'M92 84H224A16 16 0 0 1 240 100V132A8 8 0 0 1 232 140H156A66 66 0 1 1 92 84ZM92 126A26 26 0 1 0 92.1 126ZM128 68A8 8 0 0 1 120 60V36A8 8 0 0 1 136 36V60A8 8 0 0 1 128 68ZM94.6 67.5A8 8 0 0 1 84.5 62.7L76.5 42.7A8 8 0 0 1 91.5 37.3L99.5 57.3A8 8 0 0 1 94.6 67.5ZM161.4 67.5A8 8 0 0 1 156.5 57.3L164.5 37.3A8 8 0 0 1 179.5 42.7L171.5 62.7A8 8 0 0 1 161.4 67.5Z',
  },
  stars: { body: `${star(104, 144, 84)}${star(204, 60, 32)}` },
  'bring-forward': { dot: square(40, 40, 112), line: 'M176 104H216V216H104V176' },
  'send-backward': {
    line: `${square(40, 40, 112)}M176 104H216V216H104V176`,
    dot: 'M176 104H216V216H104V176H176Z',
  },
  'bring-front': { dot: square(80, 80, 96), line: 'M56 120H32V32H120V56M200 136H224V224H136V200' },
  'send-back': {
    line: `${square(32, 32, 88)}${square(136, 136, 88)}`,
    dot: 'M144 80H176V112H144ZM80 144H112V176H80Z',
  },
  laugh: {
    body: circle(128, 128, 96),
    dot: `${circle(92, 108, 12)}${circle(164, 108, 12)}M80 140H176A48 48 0 0 1 80 140Z`,
  },
  'sad-tear': {
    line: `${circle(128, 128, 96)}M88 172C98 156 112 148 126 148`,
    dot: `${circle(92, 108, 12)}${circle(164, 108, 12)}M168 136C178 150 184 158 184 168A16 16 0 0 1 152 168C152 158 158 150 168 136Z`,
  },
  'comment-smile': {
    line: box,
    solid: `${box}${circle(96, 100, 12)}${circle(160, 100, 12)}M84 124H172A44 44 0 0 1 84 124Z`,
  },
  'comment-edit': { body: bubble, line: pencil },
  'comment-alt-edit': { body: box, line: 'M96 156V130L140 86L166 112L122 156Z' },
  'comment-alt-plus': { body: box, line: 'M128 84V156M92 120H164' },
  'comment-exclamation': {
    line: `${box}M128 84V124`,
    dot: circle(128, 154, 10),
    solid: `${box}M120 80H136V128H120Z${circle(128, 152, 11)}`,
  },
  'user-lock': {
    body: `${head}M160 176H224V224H160Z`,
    line: 'M16 208C36 172 70 152 108 152C118 152 128 153.5 136 156M176 176V156A16 16 0 0 1 208 156V176',
  },
  'video-plus': {
    line: 'M32 64H168V192H32ZM168 112L240 72V184L168 144M100 100V156M72 128H128',
    solid:
      'M32 56H168A8 8 0 0 1 176 64V192A8 8 0 0 1 168 200H32A8 8 0 0 1 24 192V64A8 8 0 0 1 32 56ZM92 92V120H64V136H92V164H108V136H136V120H108V92ZM192 108L236 74A8 8 0 0 1 248 80V176A8 8 0 0 1 236 182L192 148Z',
  },
  'field-hockey': {
    line: 'M196 28L112 180A34 34 0 0 1 48 164',
    dot: circle(188, 196, 28),
    solid:
      'M189 20A14 14 0 0 1 209 39L125 190A48 48 0 0 1 34 165A14 14 0 0 1 62 163A20 20 0 0 0 100 175Z' +
      circle(188, 200, 26),
  },
  netball: {
    line: 'M32 128A72 20 0 1 0 176 128A72 20 0 1 0 32 128M36 138L66 224M172 138L142 224M72 148L142 224M136 148L66 224',
    dot: circle(184, 56, 40),
  },
  rugby: { solid: rugbyBall(), line: '' },
  /** A hurling stick and its ball. */
  hurley: {
    body: 'M190 24L212 40L122 170C118 206 82 230 54 216C28 200 38 158 82 148Z',
    dot: circle(188, 196, 28),
  },
  'korf-basket': {
    body: 'M84 76H172L162 130H94Z',
    line: 'M128 130V232M96 232H160',
    dot: circle(128, 36, 24),
  },
  'lacrosse-stick': {
    line: 'M32 224L128 128C104 84 136 36 204 28C228 92 188 152 128 128M140 72L184 116M172 44L206 78M132 104L190 46M156 132L212 76',
  },
};
