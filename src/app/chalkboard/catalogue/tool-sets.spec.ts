import { expect, it } from 'vitest';
import { lineToolId, strokeKindOf } from './line-tools';
import { chalkToolSets, toolGroupsForSport } from './tool-sets';

const [, lines, equipment] = chalkToolSets;
const groups = equipment.subOptions ?? [];

it.each([
  ['Hockey', [1, 2, 3, 7, 28, 31]],
  ['Cricket', [1, 3, 4, 28, 36]],
  ['Soccer', [1, 3, 25, 27, 28, 36]],
  ['Rugby-League', [1, 3, 19, 28, 30, 33, 36]],
  ['Ice Hockey', [1, 3, 15, 28, 36]],
  ['Netball', [1, 3, 22, 34, 35, 36]],
  ['GAA', [1, 3, 9, 26, 28, 36]],
  ['Lacrosse', [1, 3, 28, 36]],
])('shows the equipment for %s', (sport, numbers) => {
  const seen = toolGroupsForSport(equipment, sport).map((group) => groups.indexOf(group) + 1);
  expect(seen).toEqual(numbers);
  expect(toolGroupsForSport(lines, sport)).toEqual(lines.subOptions);
});

it('every tool in the equipment list is a separate object, so that it can keep its own settings', () => {
  const entries = groups.flatMap(({ options }) => options);
  expect(entries).toHaveLength(116);
  expect(new Set(entries).size).toBe(116);
  expect(new Set(entries.map(({ id }) => id)).size).toBe(77);
  expect(entries.filter(({ scalable }) => scalable)).toHaveLength(8);
  expect(groups.find(({ sport }) => sport === 'Agility')?.options[0]).toMatchObject({
    id: 'single_ball',
    iconScale: 30,
    icon: 'assets/gfx/chalkBoard/objectIcons/tennisBall.png',
    svg: 'assets/gfx/chalkBoard/objectSVG/tennisBall.svg',
  });
});

it('converts line tools to kinds of lines and back', () => {
  const tools = (lines.subOptions ?? []).slice(0, 2).flatMap(({ options }) => options);
  const kinds = tools.map(({ id }) => strokeKindOf(id));
  expect(kinds).toEqual(['solid', 'dashed', 'squiggle', 'shot', 'solid', 'dashed', 'squiggle']);
  const ids = tools.map(({ id }, index) => lineToolId(id.split('_')[0], kinds[index]));
  expect(ids).toEqual(tools.map(({ id }) => id));
  expect(strokeKindOf('rectangle_area')).toBe('unknown');
});
