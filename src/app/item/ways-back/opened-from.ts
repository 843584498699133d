import type { MoreProps } from '../../viewer/content-item';

/** Which controls lead back from a drill's page. */
export type WayBack = 'folder' | 'newsfeed' | 'search';

type Flags = Pick<
  MoreProps,
  'fromNewsfeed' | 'fromOther' | 'fromRelated' | 'fromActivity' | 'fromClipboard' | 'inMediaBrowser'
>;

/**
 * What closes the page: its category in the library, else the detail column of the section that
 * opened it. Dialogs close as a whole.
 */
export function wayBack(
  flags: Flags,
  isInViewer: boolean,
  parentFolder: string,
): WayBack | undefined {
  const { fromNewsfeed, fromOther, fromRelated, fromActivity } = flags;
  if (fromActivity) return 'newsfeed';
  if (fromRelated || flags.fromClipboard || flags.inMediaBrowser) return undefined;
  if (fromNewsfeed) return 'newsfeed';
  if (fromOther) return 'search';
  return isInViewer && parentFolder ? 'folder' : undefined;
}
