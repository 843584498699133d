import type { NavigationExtras } from '@angular/router';
import type { Sport } from '../../core/sports/sport-definition';
import type { Tab } from './tab-list';
import type { TabOutlet } from './tab-outlet';

/** The tab that an address belongs to; none for the help centre and addresses outside the frame. */
export function tabOf(address: string, tabs: readonly Pick<Tab, 'name'>[]): string | undefined {
  // Help with the app is filed like a sport of the forum.
  if (address.includes('app/answers/Support')) return undefined;
  const named = tabs.find(({ name }) => address.includes(`app/${name}`))?.name;
  // The library's plans also have addresses below their sport's name.
  return named ?? (/app\/[^/]+\/sessionPlans\//.test(address) ? 'plans' : undefined);
}

/** Without the profile that a query opens over the page: who comes back wants the page. */
export function withoutProfile(address: string): string {
  const [path, query] = address.split('?');
  const kept = query?.split('&').filter((parameter) => !/^(profile|dt)=/.test(parameter));
  return kept?.length ? `${path}?${kept.join('&')}` : path;
}

/** The sport's folder in a drills address, as it is written there. */
export function drillsFolder(address: string): string | undefined {
  return /\/drills\/([^/?#;]+)/.exec(address)?.[1];
}

/** Addresses of drills name their sport by its hyphenated name or by its folder in the library. */
export function isFolderOf(sport: Sport, folder: string | undefined): boolean {
  const names = [sport.sportNameHypenated, sport.drillsDirectory];
  return names.some((name) => !!name && (name === folder || encodeURIComponent(name) === folder));
}

export interface FrameState {
  currentTab: string;
  /** The last address visited in each tab. */
  lastRoutes: ReadonlyMap<string, string>;
  /** The current sport's name in addresses. */
  sport: string | undefined;
  outlet: Pick<TabOutlet, 'activeTab' | 'lastView' | 'rootView'>;
}

/** Where to go as the new root of the tab, and whether the page comes in backwards. */
export interface Move {
  address: string;
  backwards?: boolean;
  extras?: NavigationExtras;
}

/** Where choosing a tab leads; nothing when its page is already there. */
export function moveTo(tab: string, state: FrameState): Move | undefined {
  const remembered = state.lastRoutes.get(tab);
  if (tab === 'drills') return moveToDrills(remembered, state);
  if (remembered) return { address: remembered.split('?')[0] };

  const { currentTab, outlet } = state;
  const start = `/app/${tab}`;
  const active = outlet.activeTab();
  if (active !== tab && currentTab !== 'drills') {
    const last = outlet.lastView(tab);
    return { address: last?.address ?? start, extras: last?.extras, backwards: true };
  }
  if (outlet.lastView(active)?.address === start) return undefined;
  const root = outlet.rootView(tab);
  return {
    address: start,
    extras: root?.address === start ? root.extras : undefined,
    backwards: true,
  };
}

function moveToDrills(
  remembered: string | undefined,
  { currentTab, sport, outlet }: FrameState,
): Move | undefined {
  const start = sport ? `/app/drills/${sport}` : '/app/drills';
  if (!remembered) return { address: start };
  if (currentTab !== 'drills') {
    return { address: remembered === '/app/drills' ? start : remembered, backwards: true };
  }
  const shown = outlet.lastView(outlet.activeTab())?.address;
  return shown === start ? undefined : { address: start, backwards: true };
}
