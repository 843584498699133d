import { type Diagram, type Item, itemPen, layer } from './diagram.ts';
import { framesOf, movement } from './motion.ts';
import { drawPitch, frame } from './pitches.ts';
import { colour, element, round } from './svg.ts';

/** Pixels of the animation for a unit of the diagram. */
const SCALE = 5;
/** A player with shadow, in units. */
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

/**
 * The diagram in motion, in the library's own file format: a drawing whose moving items are pictures
 * named "i1", "i2" and so on, and after it their places in each frame.
 */
export function animate(of: Diagram): string {
  const draw = itemPen(of);
  const drawAlone = itemPen({ ...of, items: [] });
  const movers = movement(of);
  const moving = new Set<Item>(movers.map(({ item }) => item));
  const layers = [...of.items]
    .filter((item) => !moving.has(item))
    .sort((a, b) => layer(a) - layer(b));
  const group = (inside: string, id?: string) =>
    element('g', { id, transform: `scale(${SCALE})` }, inside);
  const part = (wanted: (item: Item) => boolean) => layers.filter(wanted).map(draw).join('');
  const isLine = ({ kind }: Item) => kind === 'line';
  const isText = ({ kind }: Item) => kind === 'text';
  const size = BOX * SCALE;
  // The ball lies above whoever has it.
  const sorted = movers.sort((a, b) => layer(a.item) - layer(b.item));
  const tracks = sorted.map((mover) => {
    const isBall = mover.item.kind === 'thing';
    const aside = isBall ? [2.4, 2] : [0, 0];
    return framesOf(mover).map(([x, y]) => [
      round((x + aside[0]) * SCALE),
      round((y + aside[1]) * SCALE),
    ]);
  });
  const images = sorted.map(({ item }, index) => {
    const [x, y] = tracks[index][0];
    return element('image', {
      id: `i${index + 1}`,
      x: x - size / 2,
      y: y - size / 2,
      width: size,
      height: size,
      href: picture(drawAlone({ ...item, at: [0, 0] }), `${-BOX / 2} ${-BOX / 2} ${BOX} ${BOX}`),
    });
  });
  const drawing = element(
    'svg',
    {
      xmlns: 'http://www.w3.org/2000/svg',
      viewBox: `0 0 ${frame.width * SCALE} ${frame.height * SCALE}`,
    },
    [
      group(drawPitch(of.pitch) + part((item) => !isLine(item) && !isText(item))),
      group(part(isLine), 'line'),
      group(part(isText), 'labels'),
      ...images,
      button('btStop', '<path d="M-4 -4H4V4H-4Z" fill="#fff"/>'),
      button('btPlay', '<path d="M-3 -5.5L6 0L-3 5.5Z" fill="#fff"/>'),
      element('script', {}, `var animationInfo = ${frameData(tracks, size)};`),
    ].join(''),
  );
  // Readers decode the file as a whole.
  return drawing.replaceAll('%', '%25');
}

/** `Items` ends the data and `Frames` each item: readers find the end by it. */
function frameData(tracks: number[][][], size: number): string {
  const items = tracks.map((track, index) => {
    const frames = track.map(([x, y]) => `{X:${x},Y:${y},S:1,A:0}`);
    return `{Id:${index + 1},W:${size},H:${size},Frames:[${frames.join()}]}`;
  });
  const total = Math.max(0, ...tracks.map(({ length }) => length)) + 30;
  return `{OffsetX:0,OffsetY:0,TotalFrames:${total},Items:[${items.join()}]}`;
}
