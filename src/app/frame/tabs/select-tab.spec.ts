import { expect, it } from 'vitest';
import { drillsFolder, isFolderOf, moveTo, tabOf, withoutProfile } from './select-tab';
import type { TabView } from './tab-outlet';

const TABS = ['home', 'drills', 'plans', 'community', 'search'].map((name) => ({ name }));

interface Case {
  name: string;
  choose: string;
  on: string;
  lastRoutes?: Record<string, string>;
  /** The pages of each tab, the root first. */
  stacks?: Record<string, TabView[]>;
  to: string | undefined;
  extras?: object;
}

const extras = { queryParams: { open: '1' } };

it.each<Case>([
  {
    name: 'a tab where it was left, without its query',
    choose: 'plans',
    on: 'home',
    lastRoutes: { plans: '/app/plans/x?tab=2' },
    to: '/app/plans/x',
  },
  {
    name: 'drills where they were left, with their query',
    choose: 'drills',
    on: 'home',
    lastRoutes: { drills: '/app/drills/Netball?open=1' },
    to: '/app/drills/Netball?open=1',
  },
  {
    name: 'drills that were left before a sport was known',
    choose: 'drills',
    on: 'home',
    lastRoutes: { drills: '/app/drills' },
    to: '/app/drills/Netball',
  },
  {
    name: 'drills for the first time',
    choose: 'drills',
    on: 'home',
    to: '/app/drills/Netball',
  },
  {
    name: 'the start of the drills, from a category',
    choose: 'drills',
    on: 'drills',
    lastRoutes: { drills: '/app/drills/Netball/passing' },
    stacks: { drills: [{ address: '/app/drills/Netball/passing' }] },
    to: '/app/drills/Netball',
  },
  {
    name: 'nothing, at the start of the drills',
    choose: 'drills',
    on: 'drills',
    lastRoutes: { drills: '/app/drills/Netball' },
    stacks: { drills: [{ address: '/app/drills/Netball' }] },
    to: undefined,
  },
  {
    name: 'the last page of a tab that is forgotten but still there',
    choose: 'home',
    on: 'plans',
    stacks: { plans: [{ address: '/app/plans' }], home: [{ address: '/app/home', extras }] },
    to: '/app/home',
    extras,
  },
  {
    name: 'the start of a tab that was never opened',
    choose: 'folders',
    on: 'plans',
    stacks: { plans: [{ address: '/app/plans' }] },
    to: '/app/folders',
  },
  {
    name: 'the start of a forgotten tab, from the drills',
    choose: 'home',
    on: 'drills',
    stacks: {
      drills: [{ address: '/app/drills/Netball' }],
      home: [{ address: '/app/home', extras }, { address: '/app/home/feed' }],
    },
    to: '/app/home',
    extras,
  },
  {
    name: 'nothing, at the start of the current tab',
    choose: 'plans',
    on: 'plans',
    stacks: { plans: [{ address: '/app/plans' }] },
    to: undefined,
  },
])('opens $name', ({ choose, on, lastRoutes = {}, stacks = {}, to, extras }) => {
  const move = moveTo(choose, {
    currentTab: on,
    lastRoutes: new Map(Object.entries(lastRoutes)),
    sport: 'Netball',
    outlet: {
      activeTab: () => on,
      lastView: (tab) => stacks[tab ?? '']?.at(-1),
      rootView: (tab) => stacks[tab]?.[0],
    },
  });
  expect(move?.address).toBe(to);
  expect(move?.extras).toEqual(extras);
});

it.each([
  ['/app/drills/netball/1', 'drills'],
  ['/app/home?next=app/search', 'home'],
  ['/app/helpCenter', undefined],
  ['/app/answers/Support/General/how-do-i-1.jsp', undefined],
  ['/welcome', undefined],
])('finds the tab of %s', (address, tab) => expect(tabOf(address, TABS)).toBe(tab));

it.each([
  ['/app/drills/Hockey?dt=1&profile=12', '/app/drills/Hockey'],
  ['/app/drills/Hockey?open=1&profile=12', '/app/drills/Hockey?open=1'],
  ['/app/drills/Hockey', '/app/drills/Hockey'],
])('removes the profile from the address %s', (address, kept) =>
  expect(withoutProfile(address)).toBe(kept),
);

it.each([
  ['/app/drills/Ice-Hockey', true],
  ['/app/drills/iceHockey/passing/x.jsp', true],
  ['/app/drills/Ice-Hockey-Indoor', false],
  ['/app/drills', false],
])('finds whether %s belongs to a sport', (address, expected) => {
  const sport = { sportNameHypenated: 'Ice-Hockey', drillsDirectory: 'iceHockey' };
  expect(isFolderOf(sport, drillsFolder(address))).toBe(expected);
});
