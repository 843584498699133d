import { TestBed } from '@angular/core/testing';
import { expect, it } from 'vitest';
import type { FeaturedDrill } from '../drill';
import { topDrills } from './top-drills';
import { TopDrillsService } from './top-drills.service';
import { weekPlans } from './week-plans';

const RUGBY = 1009;
const [first, second] = topDrills.filter(({ sportCodeId }) => sportCodeId === RUGBY);
const seen = (...files: string[]) => files.map((fileName) => ({ fileName }) as FeaturedDrill);

it.each([
  [
    'puts them first and third',
    seen('A', 'B', 'C'),
    [first, ...seen('A'), second, ...seen('B', 'C')],
  ],
  ['shows each once', [...seen('A'), { ...first }], [first, ...seen('A'), second]],
  ['shows them alone', [], [first, second]],
])('adds the best drills of the sport for new users: %s', (_, list, expected) => {
  const before = [...list];
  expect(TestBed.inject(TopDrillsService).checkForBestDrills(list, RUGBY)).toEqual(expected);
  expect(list).toEqual(before);
});

it('adds nothing for a sport without chosen drills', () => {
  expect(TestBed.inject(TopDrillsService).checkForBestDrills(seen('A'), 1003)).toEqual(seen('A'));
});

it('has two drills for each of seven sports', () => {
  const sports = topDrills.map(({ sportCodeId }) => sportCodeId);
  expect([...new Set(sports)].sort()).toEqual([1001, 1002, 1008, 1009, 1010, 1011, 1012]);
  expect(sports).toHaveLength(14);
});

it('lists the sessions of the week without the first entry of each list, which is no plan', () => {
  const plan = (sessionEntityId: number) => ({
    sessionEntityId,
    sessionTitle: `Plan ${sessionEntityId}`,
    publishedSessionUrl: `/kv/drills/Hockey/sessionPlans/${sessionEntityId}.jsp`,
  });
  const data = {
    sessionsOfWeek: [plan(0), plan(1)],
    recentSessionsOfWeek: [plan(0), plan(2), plan(3)],
  };
  const { all, recent } = weekPlans({ sportCodeId: 1001, data });
  expect(all.map(({ address }) => address)).toEqual([
    '/app/plans/Hockey/sessionPlans/1.jsp',
    '/app/plans/Hockey/sessionPlans/2.jsp',
    '/app/plans/Hockey/sessionPlans/3.jsp',
  ]);
  expect(recent).toBe(2);
  expect(
    weekPlans({ sportCodeId: 1001, data: { ...data, sessionsOfWeek: [plan(0)] } }).all,
  ).toEqual([]);
});
