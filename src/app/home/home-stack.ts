import { findShown } from '../ui/find-shown';

/**
 * What is opened from the home page lies on one stack: over the feed on a phone, beside it on a wide
 * screen. Others find it by its class.
 */
export function homeStack(): HTMLIonNavElement | undefined {
  const shown = findShown('ion-nav.newsfeedNav') as HTMLIonNavElement[];
  return shown[0] ?? document.querySelector<HTMLIonNavElement>('ion-nav.newsfeedNav') ?? undefined;
}
