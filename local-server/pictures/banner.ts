import { attack, ball, defend, type Diagram, diagram, drawDiagram, pass, run } from './diagram.ts';
import { groundOf } from './media.ts';
import { type PitchName, surfaceOf } from './pitches.ts';
import { colour } from './svg.ts';

/** Returns a short move that suits every sport, right of the centre. */
function play(pitch: PitchName): Diagram {
  if (pitch === 'swimming-pool') return diagram(pitch);
  if (pitch === 'athletics-track') return diagram('athletics-lanes');
  return diagram(
    pitch,
    attack(48, 47),
    attack(72, 36),
    defend(60, 31),
    defend(85, 42),
    ball(48, 47),
    pass([48, 47], [72, 36]),
    run([48, 47], [62, 51], [76, 47]),
    run([72, 36], [80, 28], [94, 27]),
  );
}

/**
 * Draws the background behind a sport's name: its pitch at an angle, darker on the left behind the
 * text. It can be cropped to any wide shape.
 */
export function drawBanner(sport: string): string {
  const pitch = groundOf(sport) ?? 'grass';
  const { surround } = surfaceOf(pitch);
  const ground = drawDiagram(play(pitch), { inside: { x: 0, y: 0, width: 120 } });
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1200 400" width="1200" height="400" preserveAspectRatio="xMidYMid slice"><defs><linearGradient id="shade"><stop offset="0" stop-color="${colour.bar}" stop-opacity=".86"/><stop offset=".45" stop-color="${colour.bar}" stop-opacity=".45"/><stop offset="1" stop-color="${colour.bar}" stop-opacity=".05"/></linearGradient></defs><rect width="1200" height="400" fill="${surround}"/><g transform="translate(150 -190) rotate(9) scale(8.6)">${ground}</g><rect width="1200" height="400" fill="url(#shade)"/></svg>`;
}
