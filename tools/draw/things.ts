/*
 * Builds SVG markup for sports equipment in a pitch drawing. Places are given in the scene's
 * coordinates, with height as the third one, and the scene turns them into picture coordinates.
 * The goal leaves all of this to the scene, while the cone and the ring project one point and
 * scale flat shapes around it by its depth. Markup that comes later in a returned string covers
 * what comes before it.
 */
import type { Kit } from '../../local-server/pictures/figure.ts';
import { colour, element, round } from '../../local-server/pictures/svg.ts';
import type { Point3D, Scene } from './scene.ts';

const skins = { light: '#e9b89c', mid: '#c98d5f', dark: '#7f4e30' };

export const kit = (
  shirt: string,
  shorts: string,
  skin: keyof typeof skins,
  hair = '#26211f',
): Kit => ({ shirt, shorts, socks: shirt, skin: skins[skin], hair });

export function cone(scene: Scene, at: Point3D): string {
  const [x, y] = scene.project(at);
  // Picture units per metre at this depth, so that distant cones shrink: with zoom 1000 and depth
  // 20 it is 50, and the foot's half-width of 0.17 becomes 8.5.
  const metre = scene.camera.zoom / scene.depth(at);
  // Heights are subtracted because y grows downwards in SVG. `wide` and `narrow` are half-widths
  // at the lower and upper edge.
  const band = (low: number, wide: number, high: number, narrow: number, fill: string): string =>
    `<path d="M${round(x - wide * metre)} ${round(y - low * metre)}L${round(x - narrow * metre)} ${round(y - high * metre)}H${round(x + narrow * metre)}L${round(x + wide * metre)} ${round(y - low * metre)}Z" fill="${fill}"/>`;
  // The shadow comes first and the white stripe last. The stripe's half-widths follow the cone's
  // slope: at height 0.16 the cone measures about 0.117, the stripe 0.115.
  return (
    element('ellipse', {
      cx: x,
      cy: y,
      rx: 0.26 * metre,
      ry: 0.07 * metre,
      fill: colour.bar,
      opacity: 0.4,
    }) +
    band(0, 0.17, 0.42, 0.03, colour.action) +
    band(0.16, 0.115, 0.28, 0.075, '#fff')
  );
}

/** Draws a goal that opens towards smaller x. */
export function goalFrame(
  scene: Scene,
  [x, y]: Point3D,
  width: number,
  height: number,
  deep: number,
  bar = 0.12,
): string {
  // The given point is the middle of the goal line: y 10 and width 4 put the posts at 8 and 12.
  const [left, right] = [y - width / 2, y + width / 2];
  const net: string[] = [];
  for (let step = 0; step <= 12; step++) {
    const at = left + (width * step) / 12;
    net.push(
      scene.path([
        [x, at, height],
        [x + deep, at, height * 0.9],
        [x + deep, at, 0],
      ]),
    );
  }
  // Starts at 1, because step 0 would lie on the ground. Step 6 meets the net's upper back edge,
  // at 0.9 of the height.
  for (let step = 1; step <= 6; step++) {
    const z = (height * 0.9 * step) / 6;
    net.push(
      scene.path([
        [x, left, z],
        [x + deep, left, z],
        [x + deep, right, z],
        [x, right, z],
      ]),
    );
  }
  return (
    scene.area(
      [
        [x + deep, left, 0],
        [x + deep, left, height * 0.9],
        [x + deep, right, height * 0.9],
        [x + deep, right, 0],
      ],
      '#ffffff',
      0.08,
    ) +
    element('path', {
      d: net.join(''),
      stroke: '#ffffff',
      'stroke-width': 1.4,
      fill: 'none',
      opacity: 0.4,
    }) +
    scene.bar([x, left, 0], [x, left, height], bar, '#ffffff') +
    scene.bar([x, right, 0], [x, right, height], bar, '#ffffff') +
    scene.bar([x, left, height], [x, right, height], bar, '#ffffff')
  );
}

export function hoop(scene: Scene, at: Point3D): string {
  const [x, y] = scene.project(at);
  const r = (0.19 * scene.camera.zoom) / scene.depth(at);
  // Five strings hang from the ring and draw together to 55% of its width, 2.2 radii further down.
  const net = [-1, -0.5, 0, 0.5, 1].map(
    (side) => `M${round(x + r * side)} ${y}L${round(x + r * side * 0.55)} ${round(y + r * 2.2)}`,
  );
  return `<path d="${net.join('')}" stroke="#fff" stroke-width="2" opacity=".8"/><ellipse cx="${x}" cy="${y}" rx="${round(r)}" ry="${round(r * 0.22)}" fill="none" stroke="${colour.action}" stroke-width="5"/>`;
}

/** Draws a netball post with its ring. */
export function hoopPost(scene: Scene, [x, y]: Point3D): string {
  return scene.bar([x, y, 0], [x, y, 3.05], 0.08, '#f4f4f4') + hoop(scene, [x, y, 3.05]);
}
