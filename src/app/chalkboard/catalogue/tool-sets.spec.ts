/*
 * Tests the real catalogue instead of samples: which equipment each sport gets, whether tools are
 * separate objects, and whether line ids survive the conversion to a kind and back. The expected
 * lists follow the toolbar's order, so moving a group can fail a test.
 */
import { expect, it } from 'vitest';
import type { ChalkToolGroup } from './chalk-tool';
import { lineToolId, strokeKindOf } from './line-tools';
import { chalkToolSets, toolGroupsForSport } from './tool-sets';

/**
 * Taken by position: the freehand set is skipped, so the sets must keep their order.
 */
const [, lines, equipment] = chalkToolSets;
const groups = equipment.subOptions ?? [];
const isForAll = ({ sport, notSport }: ChalkToolGroup) => !sport && !notSport;

it.each([
  ['Hockey', ['keeper', 'ball', 'rugbyPl', 'misc']],
  ['Cricket', ['ball', 'rugbyPl', 'ladder']],
  ['Soccer', ['ball', 'overPl', 'rugbyPl', 'ladder']],
  ['Rugby-League', ['ball', 'rugbyPl', 'rugbyPlPres', 'rugbyTr', 'ladder']],
  ['Ice Hockey', ['ball', 'rugbyPl', 'ladder']],
  ['Netball', ['ball', 'netBLTeam', 'netWHTeam', 'ladder']],
  ['GAA', ['ball', 'ballF', 'rugbyPl', 'ladder']],
  ['Lacrosse', ['rugbyPl', 'ladder']],
])('shows %s the equipment that not all sports have', (sport, ids) => {
  // Drops groups without a condition, such as the arrow players, which would otherwise appear in
  // each row.
  const special = toolGroupsForSport(equipment, sport).filter((group) => !isForAll(group));
  expect(special.map(({ toolId }) => toolId)).toEqual(ids);
});

it('shows lines, areas and common equipment to all sports', () => {
  expect(toolGroupsForSport(lines, 'Squash')).toEqual(lines.subOptions);
  expect(toolGroupsForSport(equipment, 'Squash')).toEqual(
    expect.arrayContaining(groups.filter(isForAll)),
  );
});

it('every tool in the equipment list is a separate object, so that it can keep its own settings', () => {
  const entries = groups.flatMap(({ options }) => options);
  // A Set compares objects by identity. Two goals with equal contents count as two, but one object
  // in two groups makes the set smaller than the list.
  expect(new Set(entries).size).toBe(entries.length);
  expect(groups.find(({ sport }) => sport === 'Agility')?.options[0]).toMatchObject({
    id: 'single_ball',
    iconScale: 30,
    icon: 'assets/gfx/chalkBoard/objectIcons/tennisBall.png',
    svg: 'assets/gfx/chalkBoard/objectSVG/tennisBall.svg',
  });
});

it('converts line tools to kinds of lines and back', () => {
  // The four straight and three curved lines, without the areas.
  const tools = (lines.subOptions ?? []).slice(0, 2).flatMap(({ options }) => options);
  const kinds = tools.map(({ id }) => strokeKindOf(id));
  expect(kinds).toEqual(['solid', 'dashed', 'squiggle', 'shot', 'solid', 'dashed', 'squiggle']);
  // `straight_dribble` has the kind `squiggle`, which must turn back into `dribble`.
  const ids = tools.map(({ id }, index) => lineToolId(id.split('_')[0], kinds[index]));
  expect(ids).toEqual(tools.map(({ id }) => id));
  expect(strokeKindOf('rectangle_area')).toBe('unknown');
});
