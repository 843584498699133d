import { computed, inject, type Signal } from '@angular/core';
import { injectSport } from '../account/signed-in';
import { AnalyticsService } from '../core/analytics.service';
import { SETTINGS } from '../core/settings';
import type { IconName } from '../ui/icon/icon-name';

export interface Store {
  name: string;
  page: string;
  icon: IconName;
  /** Picture of the store's button on phones. */
  badge: string;
  /** Name of the analytics event for a press on the button. */
  event: string;
}

/** Returns the app stores for which the settings have an address. */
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

/** Returns a function that logs which store the user opens. */
export function injectStoreTrack(): (store: Store) => void {
  const analytics = inject(AnalyticsService);
  return ({ event }) => analytics.logEvent(event);
}

/** Returns the number of drills in the sport's library as text; empty if there are only samples. */
export function injectBoast(): Signal<string> {
  const sport = injectSport();
  return computed(() => {
    const { drillsBoast = '' } = sport();
    return drillsBoast === 'Sample' ? '' : drillsBoast;
  });
}
