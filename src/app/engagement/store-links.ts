import { computed, inject, type Signal } from '@angular/core';
import { injectSport } from '../account/signed-in';
import { AnalyticsService } from '../core/analytics.service';
import { SETTINGS } from '../core/settings';
import type { IconName } from '../ui/icon/icon-name';

export interface Store {
  name: string;
  page: string;
  icon: IconName;
  /** The button that stands for the store on phones. */
  badge: string;
  /** What the analytics call a press on it. */
  event: string;
}

/** The stores' pages of the phone app, as far as the deployment has them. */
export function injectStores(): Store[] {
  const { androidStorePage, iosStorePage } = inject(SETTINGS);
  const stores: Store[] = [
    {
      name: 'Google Play',
      page: androidStorePage,
      icon: 'fab-google-play',
      badge: './assets/gfx/googlePlay1.png',
      event: 'app_advert_click_play_store',
    },
    {
      name: 'App Store',
      page: iosStorePage,
      icon: 'fab-apple',
      badge: './assets/gfx/iosStore.png',
      event: 'app_advert_click_ios',
    },
  ];
  return stores.filter(({ page }) => !!page);
}

/** Tells the analytics which store somebody goes to. */
export function injectStoreTrack(): (store: Store) => void {
  const analytics = inject(AnalyticsService);
  return ({ event }) => analytics.logEvent(event);
}

/** How many drills the sport's library has, in its own words; empty where it is only a sample. */
export function injectBoast(): Signal<string> {
  const sport = injectSport();
  return computed(() => {
    const { drillsBoast = '' } = sport();
    return drillsBoast === 'Sample' ? '' : drillsBoast;
  });
}
