import { type Diagram, type Item, itemPen, layer } from './diagram.ts';
import { framesOf, movement } from './motion.ts';
import { drawPitch, frame } from './pitches.ts';
import { colour, element, round } from './svg.ts';

/** Pixels for each unit of the diagram. */
const SCALE = 5;
/** Size of a player with shadow, in units. */
const BOX = 10;

const picture = (inside: string, viewBox: string) => {
  const svg = element('svg', { xmlns: 'http://www.w3.org/2000/svg', viewBox }, inside);
  return `data:image/svg+xml;base64,${Buffer.from(svg).toString('base64')}`;
};

const button = (id: string, mark: string) =>
  element('image', {
    id,
    x: 0,
    y: 0,
    width: 46,
    height: 46,
    href: picture(`<circle r="11" fill="${colour.bar}" opacity=".75"/>${mark}`, '-12 -12 24 24'),
  });

/** A diagram, split into what stands still and what moves. */
interface Scene {
  ground: string;
  lines: string;
  labels: string;
  /** Width and height of every moving picture, in px. */
  size: number;
  movers: { picture: string; points: [x: number, y: number][] }[];
}

function sceneOf(of: Diagram): Scene {
  const draw = itemPen(of);
  const drawAlone = itemPen({ ...of, items: [] });
  const movers = movement(of);
  const moving = new Set<Item>(movers.map(({ item }) => item));
  const layers = [...of.items]
    .filter((item) => !moving.has(item))
    .sort((a, b) => layer(a) - layer(b));
  const part = (wanted: (item: Item) => boolean) => layers.filter(wanted).map(draw).join('');
  const isLine = ({ kind }: Item) => kind === 'line';
  const isText = ({ kind }: Item) => kind === 'text';
  // Draw the ball above its player.
  const sorted = movers.sort((a, b) => layer(a.item) - layer(b.item));
  return {
    ground: drawPitch(of.pitch) + part((item) => !isLine(item) && !isText(item)),
    lines: part(isLine),
    labels: part(isText),
    size: BOX * SCALE,
    movers: sorted.map((mover) => {
      const { item } = mover;
      const [right, down] = item.kind === 'thing' ? [2.4, 2] : [0, 0];
      return {
        picture: picture(
          drawAlone({ ...item, at: [0, 0] }),
          `${-BOX / 2} ${-BOX / 2} ${BOX} ${BOX}`,
        ),
        points: framesOf(mover).map(([x, y]) => [
          round((x + right) * SCALE),
          round((y + down) * SCALE),
        ]),
      };
    }),
  };
}

/**
 * Returns a diagram as an animation in the library's format: an SVG with moving pictures named
 * "i1", "i2" and so on, followed by their positions in each frame.
 */
export function animate(of: Diagram): string {
  const { ground, lines, labels, size, movers } = sceneOf(of);
  const group = (inside: string, id?: string) =>
    element('g', { id, transform: `scale(${SCALE})` }, inside);
  const images = movers.map(({ picture: href, points: [[x, y]] }, index) =>
    element('image', {
      id: `i${index + 1}`,
      x: x - size / 2,
      y: y - size / 2,
      width: size,
      height: size,
      href,
    }),
  );
  const drawing = element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: `0 0 ${frame.width * SCALE} ${frame.height * SCALE}`,
    },
    [
      group(ground),
      group(lines, 'line'),
      group(labels, 'labels'),
      ...images,
      button('btStop', '<path d="M-4 -4H4V4H-4Z" fill="#fff"/>'),
      button('btPlay', '<path d="M-3 -5.5L6 0L-3 5.5Z" fill="#fff"/>'),
      element(
        'script',
        {},
        `var animationInfo = ${frameData(
          movers.map(({ points }) => points),
          size,
        )};`,
      ),
    ].join(''),
  );
  // The app decodes percent escapes in the whole file.
  return drawing.replaceAll('%', '%25');
}

/**
 * Returns the page of an older, converted animation. It contains an object with pictures and their
 * positions in each frame.
 */
export function convertedPage(of: Diagram): string {
  const { ground, lines, size, movers } = sceneOf(of);
  // The script that plays it, src/assets/runtime6.js, reads these fields.
  const animation = {
    format: 'pictures-1',
    width: frame.width * SCALE,
    height: frame.height * SCALE,
    frameRate: 60,
    background: picture(ground + lines, `0 0 ${frame.width} ${frame.height}`),
    pictures: movers.map(({ picture: address, points }) => ({
      address,
      width: size,
      height: size,
      places: points,
    })),
  };
  return `<!doctype html><html><body><script>
swiffyobject = ${JSON.stringify(animation)};
</script></body></html>`;
}

/**
 * Returns the positions as text. The app finds their end by the order of the names: `Frames` is
 * last in each item, and `Items` is last of all.
 */
function frameData(tracks: number[][][], size: number): string {
  const items = tracks.map((track, index) => {
    const frames = track.map(([x, y]) => `{X:${x},Y:${y},S:1,A:0}`);
    return `{Id:${index + 1},W:${size},H:${size},Frames:[${frames.join()}]}`;
  });
  const total = Math.max(0, ...tracks.map(({ length }) => length)) + 30;
  return `{OffsetX:0,OffsetY:0,TotalFrames:${total},Items:[${items.join()}]}`;
}
