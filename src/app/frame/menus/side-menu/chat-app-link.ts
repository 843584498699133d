import type { Settings } from '../../../core/settings';

/**
 * Returns a link to the team-chat product: to its app if there is one for the device, otherwise to
 * its web page.
 */
export function chatAppLink(settings: Settings): string | undefined {
  if (!settings.chatLinkService) return undefined;
  const link = new URL(settings.chatLinkService);
  link.searchParams.set('link', settings.chatWebApp);
  link.searchParams.set('ibi', settings.chatIosBundle);
  link.searchParams.set('isi', settings.chatIosStoreId);
  link.searchParams.set('apn', settings.chatAndroidPackage);
  return link.href;
}
