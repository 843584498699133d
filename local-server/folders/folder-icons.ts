import { colour, element, svg } from '../pictures/svg.ts';

/** SVG content of the folder icons, on a background of 120 by 120 px. */
const signs: Record<string, string> = {
  whistle:
    element('path', {
      d: 'M30 52h56v14H70a20 20 0 1 1-40 0z',
      fill: colour.white,
    }) +
    element('circle', { cx: 50, cy: 68, r: 7, fill: colour.brandDeep }) +
    element('path', {
      d: 'M58 44V32M70 44l8-11M46 44l-8-11',
      stroke: colour.action,
      'stroke-width': 5,
      'stroke-linecap': 'round',
    }),
  cup:
    element('path', { d: 'M42 30h36v22a18 18 0 0 1-36 0z', fill: colour.action }) +
    element('path', {
      d: 'M42 36H31c0 14 5 20 13 21M78 36h11c0 14-5 20-13 21',
      fill: 'none',
      stroke: colour.action,
      'stroke-width': 5,
      'stroke-linecap': 'round',
    }) +
    element('path', { d: 'M56 68h8v12h10v8H46v-8h10z', fill: colour.white }),
};

/** Returns a folder icon as an SVG by its file name. */
export function folderIcon(file: string): string | undefined {
  const sign = signs[file.replace(/\.svg$/, '')];
  const ground = element('rect', { width: 120, height: 120, fill: colour.brandDeep });
  return sign && svg(120, 120, ground + sign);
}
