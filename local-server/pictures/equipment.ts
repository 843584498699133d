/*
 * Holds the equipment of a drill diagram as SVG fragments, each drawn around (0, 0) so that the
 * caller can place, turn and scale it with a transform. Ten are fixed strings, looked up by name;
 * the ladder and the ball are built on request, because one depends on a length and the other on
 * the pitch. Shadows are part of the fragments, so they turn along with them.
 */
import type { PitchName } from './pitches.ts';
import { colour, element, round } from './svg.ts';

/**
 * A new name also needs a drawing in `things`, or the compiler complains, unless it is excluded
 * there like the ladder and the ball and gets a function of its own.
 */
export type Thing =
  | 'ball'
  | 'cone'
  | 'disc'
  | 'pole'
  | 'hurdle'
  | 'ladder'
  | 'hoop'
  | 'goal'
  | 'dummy'
  | 'mat'
  | 'bag'
  | 'stumps';

/**
 * Comes before its shape in each fragment, since SVG paints later elements over earlier ones. The
 * paths lie slightly to the lower right, as if lit from the upper left.
 */
const shadow = (d: string): string => element('path', { d, fill: colour.bar, opacity: 0.25 });

/**
 * The origin is the point that lands on the item's position and the centre of its rotation. For
 * the goal that is the middle of its open side: the net reaches from there up to y = -3.
 */
export const things: Record<Exclude<Thing, 'ladder' | 'ball'>, string> = {
  cone:
    shadow('M-1.5 1.5a1.9 .8 0 1 0 4 0a1.9 .8 0 1 0 -4 0') +
    `<path d="M-1.7 1.5L-.35 -1.9H.35L1.7 1.5Z" fill="${colour.action}"/><path d="M-1.08 .05H1.08L.72 -.95H-.72Z" fill="#fff"/>`,
  disc: `<circle r="1.3" fill="#ffe14d" stroke="${colour.ink}" stroke-opacity=".35" stroke-width=".25"/><circle r=".45" fill="${colour.ink}" opacity=".45"/>`,
  pole:
    shadow('M-.2 .2L3.2 2.4L2.9 2.8L-.4 .6Z') +
    `<circle r="1.1" fill="${colour.bad}" stroke="#fff" stroke-width=".5"/>`,
  hurdle:
    shadow('M-2.6 .6H3.4V1.5H-2.6Z') +
    `<path d="M-3 0H3M-3 -1V1.1M3 -1V1.1" fill="none" stroke="#ffe14d" stroke-width=".9" stroke-linecap="round"/>`,
  hoop: `<circle r="2.4" fill="none" stroke="#ffe14d" stroke-width=".75"/>`,
  goal: `<path d="M-5 0V-3H5V0" fill="#fff" fill-opacity=".3" stroke="#fff" stroke-width=".8" stroke-linejoin="round"/><path d="M-3 0V-3M-1 0V-3M1 0V-3M3 0V-3M-5 -1.5H5" stroke="#fff" stroke-opacity=".6" stroke-width=".25"/>`,
  dummy:
    shadow('M-1.8 2.2a2.2 .8 0 1 0 4.6 0a2.2 .8 0 1 0 -4.6 0') +
    `<path d="M-1.5 2.2V-.6Q-1.5 -1.6 -.6 -1.7A1.2 1.2 0 1 1 .6 -1.7Q1.5 -1.6 1.5 -.6V2.2Z" fill="#ffe14d" stroke="${colour.ink}" stroke-opacity=".4" stroke-width=".25"/>`,
  mat: `<rect x="-6" y="-3" width="12" height="6" rx=".6" fill="${colour.brand}" stroke="#fff" stroke-width=".4"/>`,
  bag:
    shadow('M-1.4 -2.2H3V3.2H-1.4Z') +
    `<rect x="-2" y="-3" width="4" height="6" rx="1.4" fill="${colour.bad}" stroke="#fff" stroke-width=".4"/><path d="M-2 -1H2M-2 1H2" stroke="#fff" stroke-width=".4"/>`,
  stumps: `<path d="M-1.1 -1.9V1.9M0 -1.9V1.9M1.1 -1.9V1.9M-1.4 -1.9H1.4" stroke="#7a4a21" stroke-width=".6" stroke-linecap="round"/>`,
};

export function drawLadder(length: number): string {
  const half = length / 2;
  // Gaps between rungs are kept near 3.25 units, with two gaps at least. A length of 26 gives 8
  // gaps, a length of 5 gives 2.
  const rungs = Math.max(2, Math.round(length / 3.25));
  // One rung more than there are gaps, so that both ends are closed: 9 rungs from -13 to 13 for a
  // length of 26.
  const across = Array.from(
    { length: rungs + 1 },
    (_, index) => `M${round(-half + (length * index) / rungs)} -2.2V2.2`,
  );
  return `<path d="M${-half} -2.2H${half}M${-half} 2.2H${half}${across.join('')}" fill="none" stroke="#ffe14d" stroke-width=".6" stroke-linecap="round"/>`;
}

export function drawBall(pitch: PitchName): string {
  // The part before the first hyphen decides, so 'hockey-half' gets the ball of 'hockey'.
  const sport = pitch.split('-')[0];
  const under = shadow('M-.9 .6a1.4 1.2 0 1 0 2.8 0a1.4 1.2 0 1 0 -2.8 0');
  const plain = (fill: string, r: number, more = '') =>
    `${under}<circle r="${r}" fill="${fill}" stroke="${colour.ink}" stroke-width=".3"/>${more}`;
  switch (sport) {
    case 'rugby':
      return `${under}<ellipse rx="1.9" ry="1.25" fill="#fff" stroke="${colour.ink}" stroke-width=".3"/><path d="M-.8 0H.8" stroke="${colour.ink}" stroke-width=".3"/>`;
    case 'basketball':
      return plain(
        '#e8742c',
        1.5,
        `<path d="M-1.5 0H1.5M0 -1.5V1.5" stroke="${colour.ink}" stroke-width=".25"/>`,
      );
    case 'tennis':
      return plain('#d8ec4a', 1.1);
    case 'cricket':
      return plain('#b3261e', 1.1);
    // A flat puck, the only one drawn without the shadow.
    case 'ice':
      return `<ellipse rx="1.5" ry="1.1" fill="${colour.bar}"/>`;
    case 'football':
      return plain(
        '#fff',
        1.5,
        `<path d="M0 -.75L.7 -.2L.45 .6H-.45L-.7 -.2Z" fill="${colour.ink}"/>`,
      );
    case 'hockey':
      return plain('#fff', 1.1);
    // Also serves pitches that name no sport, such as 'grass'.
    default:
      return plain(
        '#fff',
        1.4,
        `<path d="M-1.3 -.3Q0 .5 1.3 -.3" fill="none" stroke="${colour.ink}" stroke-width=".25"/>`,
      );
  }
}
