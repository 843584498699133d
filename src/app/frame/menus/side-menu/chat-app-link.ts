import type { Settings } from '../../../core/settings';

/** Leads to the team-chat product: its app where there is one for the device, else its web page. */
export function chatAppLink(settings: Settings): string | undefined {
  if (!settings.chatLinkService) return undefined;
  const link = new URL(settings.chatLinkService);
  link.searchParams.set('link', settings.chatWebApp);
  link.searchParams.set('ibi', settings.chatIosBundle);
  link.searchParams.set('isi', settings.chatIosStoreId);
  link.searchParams.set('apn', settings.chatAndroidPackage);
  return link.href;
}
