import { type Field } from '../../local-server/pictures/pitches.ts';
import { element, round } from '../../local-server/pictures/svg.ts';
import { type Point, type Renderer } from './browser.ts';

/** A position in metres: x along the field, y across it, z up. */
export type Point3D = [x: number, y: number, z: number];

export interface Camera {
  from: Point3D;
  /** Direction of view in degrees: 0 looks along the field, 90 across it. */
  heading: number;
  /** Size in pixels of one metre at a distance of one metre. */
  zoom: number;
  /** The point on the horizon at which the camera looks, in pixels. */
  middle: Point;
}

/** Draws things on a field in perspective, seen by somebody who stands beside it. */
export class Scene {
  readonly camera: Camera;

  constructor(camera: Camera) {
    this.camera = camera;
  }

  /** Returns the distance from the camera. Things closer than half a metre are not drawn. */
  depth([x, y]: Point3D | Point): number {
    const { from, heading } = this.camera;
    const turn = (heading * Math.PI) / 180;
    return (x - from[0]) * Math.cos(turn) + (y - from[1]) * Math.sin(turn);
  }

  project(point: Point3D): Point {
    const { from, heading, zoom, middle } = this.camera;
    const turn = (heading * Math.PI) / 180;
    const depth = Math.max(0.5, this.depth(point));
    const side = -(point[0] - from[0]) * Math.sin(turn) + (point[1] - from[1]) * Math.cos(turn);
    return [
      round(middle[0] + (zoom * side) / depth),
      round(middle[1] + (zoom * (from[2] - point[2])) / depth),
    ];
  }

  path(points: readonly Point3D[]): string {
    return `M${points.map((point) => this.project(point).join(' ')).join('L')}`;
  }

  area(points: readonly Point3D[], fill: string, opacity?: number): string {
    return element('path', { d: `${this.path(points)}Z`, fill, opacity });
  }

  /** Draws a post or bar, thinner the further away it is. */
  bar(from: Point3D, to: Point3D, thickness: number, stroke: string): string {
    const depth = Math.max(0.5, (this.depth(from) + this.depth(to)) / 2);
    const width = Math.max(1, (thickness * this.camera.zoom) / depth);
    return element('path', {
      d: this.path([from, to]),
      stroke,
      'stroke-width': width,
      'stroke-linecap': 'round',
    });
  }

  /** Draws the field with its stripes and lines. */
  async field(field: Field, renderer: Renderer, line = 0.14): Promise<string> {
    const { length, width, surface, stripes = 0, marks } = field;
    const ground = (x1: number, x2: number, fill: string) =>
      this.area(this.edges(x1, x2, width), fill);
    const mown = Array.from({ length: Math.floor(stripes / 2) }, (_, index) =>
      ground(
        ((2 * index + 1) * length) / stripes,
        ((2 * index + 2) * length) / stripes,
        surface.tone,
      ),
    );
    const drawn = [`M0 0H${length}V${width}H0Z`, ...marks];
    const paths = drawn.map((mark) => (typeof mark === 'string' ? mark : mark.path));
    const flat = await renderer.flatten(paths, 0.4);
    const marked = drawn.map((mark, index) => {
      if (typeof mark !== 'string' && 'fill' in mark) {
        return flat[index]
          .map((row) => this.area(this.visible(row), mark.fill, mark.opacity))
          .join('');
      }
      const stroke = typeof mark === 'string' ? surface.mark : mark.stroke;
      return flat[index].map((row) => this.stroke(row, line, stroke)).join('');
    });
    return ground(0, length, surface.ground) + mown.join('') + marked.join('');
  }

  /**
   * Returns the outline of a stripe across the field. It has many points, so that leaving out those
   * behind the camera doesn't distort it.
   */
  private edges(x1: number, x2: number, width: number): Point3D[] {
    const steps = Array.from({ length: 41 }, (_, index) => index / 40);
    const row = (at: (share: number) => Point) => steps.map(at);
    return this.visible([
      ...row((share) => [x1, share * width]),
      ...row((share) => [x1 + (x2 - x1) * share, width]),
      ...row((share) => [x2, (1 - share) * width]),
      ...row((share) => [x2 - (x2 - x1) * share, 0]),
    ]);
  }

  private visible(row: Point[]): Point3D[] {
    return row.filter((point) => this.depth(point) > 0.5).map(([x, y]) => [x, y, 0]);
  }

  private stroke(row: Point[], width: number, fill: string): string {
    const seen = row.filter((point) => this.depth(point) > 0.6);
    if (seen.length < 2) return '';
    const side = (half: number): Point3D[] =>
      seen.map(([x, y], index) => {
        const [bx, by] = seen[Math.max(0, index - 1)];
        const [ax, ay] = seen[Math.min(seen.length - 1, index + 1)];
        const length = Math.hypot(ax - bx, ay - by) || 1;
        return [x - ((ay - by) / length) * half, y + ((ax - bx) / length) * half, 0];
      });
    return this.area([...side(width / 2), ...side(-width / 2).reverse()], fill, 0.92);
  }
}
