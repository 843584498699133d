import type { NavigationExtras } from '@angular/router';
import type { Sport } from '../../core/sports/sport-definition';
import type { Tab } from './tab-list';
import type { TabOutlet } from './tab-outlet';

/** Returns the tab of an address; none for the help centre and for addresses outside the frame. */
export function tabOf(address: string, tabs: readonly Pick<Tab, 'name'>[]): string | undefined {
  // Help with the app has an address like that of a sport in the forum.
  if (address.includes('app/answers/Support')) return undefined;
  const named = tabs.find(({ name }) => address.includes(`app/${name}`))?.name;
  // The library's plans also have addresses below their sport's name.
  return named ?? (/app\/[^/]+\/sessionPlans\//.test(address) ? 'plans' : undefined);
}

/**
 * Removes the profile that an address opens over a page: a user who returns to a tab wants to see
 * the page.
 */
export function withoutProfile(address: string): string {
  const [path, query] = address.split('?');
  const parameters = query?.split('&').filter((parameter) => !/^(profile|dt)=/.test(parameter));
  return parameters?.length ? `${path}?${parameters.join('&')}` : path;
}

/** Returns the sport's folder in an address of drills, as it is written there. */
export function drillsFolder(address: string): string | undefined {
  return /\/drills\/([^/?#;]+)/.exec(address)?.[1];
}

/**
 * Whether a folder in an address belongs to a sport. It can be the sport's hyphenated name or its
 * folder in the library.
 */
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

/** Address to open as the tab's first page, and whether that is animated like Back. */
export interface Move {
  address: string;
  backwards?: boolean;
  extras?: NavigationExtras;
}

/** Returns where to go when a tab is chosen; nothing if its page is already shown. */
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
