import { type Pitch, pitches } from './chalkboard-pitches.ts';
import { box, circle, placePath } from './place.ts';
import { type Surface, surfaces } from './surfaces.ts';
import { element } from './svg.ts';

/**
 * Pitches and courts in their real proportions, in metres, lying on their side: x runs along the
 * length from the left goal line, y across from the upper side line. Most are those of the
 * chalkboard. A view shows the whole field or a part of it in the frame of 120 by 80 units in which
 * diagrams are drawn.
 */

export type Mark =
  | string
  | { fill: string; opacity?: number; path: string }
  /** The length of dashes and gaps is in metres. */
  | { stroke: string; dash?: number[]; path: string };

export interface Field {
  length: number;
  width: number;
  surface: Surface;
  marks: Mark[];
  /** Outline of a field that isn't a rectangle. */
  outline?: string;
  stripes?: number;
}

/** Returns the marks of the left end and, mirrored, those of the right one. */
function bothEnds(length: number, marks: Mark[]): Mark[] {
  const mirror = (path: string) =>
    placePath(path, { scale: 1, mirrored: true, origin: [length, 0] });
  return marks.flatMap((mark) => [
    mark,
    typeof mark === 'string' ? mirror(mark) : { ...mark, path: mirror(mark.path) },
  ]);
}

/** Returns a pitch of the chalkboard. */
function fieldFrom({ marks = [], ends = [], scale, ...pitch }: Pitch): Field {
  const { length, outline, stripes, surface, width } = pitch;
  const read = (list: NonNullable<Pitch['marks']>) =>
    list.map((mark): Mark => {
      if (typeof mark === 'string') return mark;
      if ('area' in mark)
        return { fill: mark.paint.colour, opacity: mark.paint.opacity, path: mark.area };
      const { colour = surface.mark, dash, line } = mark;
      return { stroke: colour, dash: dash?.map((units) => units / scale), path: line };
    });
  const drawn = [...read(marks), ...bothEnds(length, read(ends))];
  return { length, outline, stripes, surface, width, marks: drawn };
}

const fields = {
  hockey: fieldFrom(pitches['hockey_outdoor_field']),
  netball: fieldFrom(pitches['netball_court']),
  football: fieldFrom(pitches['football_outdoor_field']),
  rugby: fieldFrom(pitches['rugby_outdoor_field']),
  basketball: fieldFrom(pitches['basketball_fiba_court']),
  tennis: fieldFrom(pitches['tennis_court']),
  cricket: fieldFrom(pitches['cricket_pitch']),
  iceHockey: fieldFrom(pitches['iceHockey_rink']),
  volleyball: fieldFrom(pitches['volleyball_court']),
  handball: fieldFrom(pitches['handball_court']),
  cricketPitch: {
    length: 23,
    width: 3.05,
    surface: { ...surfaces.cricket, ground: '#d9c48f', surround: '#5f9140' },
    marks: [
      ...bothEnds(23, [
        'M1.44 .2V2.85M2.66 -.3V3.35M.2 .2H2.66M.2 2.85H2.66',
        {
          fill: '#7a4a21',
          path: [1.41, 1.525, 1.64].map((y) => circle(1.44, y, 0.06)).join(''),
        },
      ]),
    ],
  },
  swimming: {
    length: 25,
    width: 15,
    surface: surfaces.swimming,
    marks: [
      // The dark line on the floor of each lane, with a T before the wall.
      ...[1.25, 3.75, 6.25, 8.75, 11.25, 13.75].map((y): Mark => ({
        fill: '#216e9b',
        opacity: 0.45,
        path:
          box(2, y - 0.12, 23, y + 0.12) +
          box(1.9, y - 0.5, 2.1, y + 0.5) +
          box(22.9, y - 0.5, 23.1, y + 0.5),
      })),
      ...[2.5, 5, 7.5, 10, 12.5].flatMap((y): Mark[] => [
        { stroke: surfaces.swimming.mark, path: `M0 ${y}H25` },
        { stroke: '#f89c0e', path: `M0 ${y}H5M20 ${y}H25` },
      ]),
    ],
  },
  track: {
    length: 176.9,
    width: 92.5,
    surface: surfaces.athletics,
    outline: 'M46.25 0H130.65A46.25 46.25 0 0 1 130.65 92.5H46.25A46.25 46.25 0 0 1 46.25 0Z',
    marks: [
      ...[1, 2, 3, 4, 5, 6, 7].map((lane) => {
        const inset = lane * 1.22;
        const r = 46.25 - inset;
        return `M46.25 ${inset}H130.65A${r} ${r} 0 0 1 130.65 ${92.5 - inset}H46.25A${r} ${r} 0 0 1 46.25 ${inset}Z`;
      }),
      {
        fill: surfaces.football.ground,
        path: 'M46.25 9.76H130.65A36.49 36.49 0 0 1 130.65 82.74H46.25A36.49 36.49 0 0 1 46.25 9.76Z',
      },
      'M46.25 9.76H130.65A36.49 36.49 0 0 1 130.65 82.74H46.25A36.49 36.49 0 0 1 46.25 9.76Z',
      'M130.65 82.74V92.5',
    ],
  },
  lanes: {
    length: 20,
    width: 9.76,
    surface: surfaces.athletics,
    marks: [
      'M0 1.22H20M0 2.44H20M0 3.66H20M0 4.88H20M0 6.1H20M0 7.32H20M0 8.54H20M2 0V9.76M18 0V9.76',
    ],
  },
  grass: { length: 24, width: 16, surface: surfaces.football, stripes: 8, marks: [] },
  hall: { length: 24, width: 16, surface: surfaces.hall, marks: [] },
  turf: { length: 24, width: 16, surface: surfaces.hockey, marks: [] },
} satisfies Record<string, Field>;

interface View {
  field: keyof typeof fields;
  /** Units of the frame per metre. */
  scale: number;
  /** Whether the field stands upright, with the goal line at the top. */
  upright?: boolean;
  /** y of the field's top edge in the frame; centred if absent. */
  top?: number;
}

/**
 * What a diagram can be drawn on. The frame is 120 x 80 units. To place players, look at the pitch's
 * picture first.
 */
export const views = {
  'hockey-full': { field: 'hockey', scale: 1.2 },
  'hockey-half': { field: 'hockey', scale: 1.5, upright: true, top: 7 },
  'hockey-circle': { field: 'hockey', scale: 2.4, upright: true, top: 9 },
  'netball-full': { field: 'netball', scale: 3.6 },
  'netball-third': { field: 'netball', scale: 6.4, upright: true, top: 7 },
  'football-full': { field: 'football', scale: 1.04 },
  'football-half': { field: 'football', scale: 1.35, upright: true, top: 6 },
  'football-box': { field: 'football', scale: 2.18, upright: true, top: 8 },
  'rugby-full': { field: 'rugby', scale: 0.93 },
  'rugby-half': { field: 'rugby', scale: 1.18, upright: true, top: 5 },
  'rugby-22': { field: 'rugby', scale: 1.9, upright: true, top: 1 },
  'basketball-full': { field: 'basketball', scale: 3.9 },
  'basketball-half': { field: 'basketball', scale: 5, upright: true, top: 5 },
  'tennis-full': { field: 'tennis', scale: 4.05 },
  'tennis-half': { field: 'tennis', scale: 5.1, upright: true, top: -55 },
  'cricket-oval': { field: 'cricket', scale: 0.52 },
  'cricket-pitch': { field: 'cricketPitch', scale: 4.47 },
  'swimming-pool': { field: 'swimming', scale: 4.1 },
  'ice-hockey-full': { field: 'iceHockey', scale: 1.8 },
  'ice-hockey-zone': { field: 'iceHockey', scale: 2.9, upright: true, top: 6 },
  'volleyball-full': { field: 'volleyball', scale: 5.6 },
  'handball-full': { field: 'handball', scale: 2.7 },
  'handball-half': { field: 'handball', scale: 3.5, upright: true, top: 8 },
  'athletics-track': { field: 'track', scale: 0.6 },
  'athletics-lanes': { field: 'lanes', scale: 5.7 },
  grass: { field: 'grass', scale: 5 },
  hall: { field: 'hall', scale: 5 },
  'hockey-open': { field: 'turf', scale: 5 },
  'football-open': { field: 'grass', scale: 5 },
  'rugby-open': { field: 'grass', scale: 5 },
} satisfies Record<string, View>;

export type PitchName = keyof typeof views;

export const frame = { width: 120, height: 80 };

/** Returns a whole field in metres. */
export function fieldOf(pitch: PitchName): Field {
  return fields[views[pitch].field];
}

export function surfaceOf(pitch: PitchName): Surface {
  return fields[views[pitch].field].surface;
}

/** Returns where the field begins in the frame: along its length, and across. */
function cornerOf({ field, scale, top, upright }: View): { start: number; side: number } {
  const { length, width } = fields[field];
  const across = upright ? frame.width : frame.height;
  return {
    start: top ?? (frame.width - length * scale) / 2,
    side: (across - width * scale) / 2,
  };
}

/**
 * Converts a position in the frame to metres on the field: along its length, and across from its
 * left side.
 */
export function metresAt(pitch: PitchName, [x, y]: readonly [number, number]): [number, number] {
  const view: View = views[pitch];
  const { start, side } = cornerOf(view);
  const [along, across] = view.upright ? [y, x] : [x, y];
  const metres = (across - side) / view.scale;
  return [(along - start) / view.scale, view.upright ? fields[view.field].width - metres : metres];
}

/** Draws a pitch that fills the frame. `weight` is the width of its lines in units. */
export function drawPitch(name: PitchName, weight = 0.5): string {
  const view: View = views[name];
  const field: Field = fields[view.field];
  const { scale } = view;
  const { ground, surround, tone, mark } = field.surface;
  const { start, side } = cornerOf(view);
  // Swap x and y for upright views. That also mirrors the field, which doesn't show.
  const transform = view.upright
    ? `matrix(0 ${scale} ${scale} 0 ${side} ${start})`
    : `matrix(${scale} 0 0 ${scale} ${start} ${side})`;
  const outline = field.outline ?? box(0, 0, field.length, field.width);
  const stripe = field.length / (field.stripes ?? 1);
  const stripes = Array.from({ length: Math.floor((field.stripes ?? 0) / 2) }, (_, index) =>
    box(stripe * (2 * index + 1), 0, stripe * (2 * index + 2), field.width),
  ).join('');
  const lines = { fill: 'none', 'stroke-width': weight / scale, 'stroke-linejoin': 'round' };
  const drawn = (field.marks.length ? [outline, ...field.marks] : []).map((entry) => {
    if (typeof entry === 'string')
      return element('path', { d: entry, stroke: mark, 'stroke-opacity': 0.85, ...lines });
    if ('stroke' in entry)
      return element('path', {
        d: entry.path,
        stroke: entry.stroke,
        'stroke-dasharray': entry.dash?.join(' '),
        ...lines,
      });
    return element('path', { d: entry.path, fill: entry.fill, opacity: entry.opacity });
  });
  return (
    element('rect', { width: frame.width, height: frame.height, fill: surround }) +
    element(
      'g',
      { transform },
      element('path', { d: outline, fill: ground }) +
        (stripes && element('path', { d: stripes, fill: tone })) +
        drawn.join(''),
    )
  );
}
