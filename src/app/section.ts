import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { UserDetails } from './account/user-details';
import type { FramePages, FrameServices } from './frame/sections';
import type { Tab } from './frame/tabs/tab-list';
import type { ItemSections } from './item/sections';
import type { ViewerSections } from './viewer/sections';

/**
 * What a section tells the house about itself, in `SECTION/SECTION.section.ts`. It holds loaders only,
 * so that nothing of the section is fetched before its first use.
 */
export interface Section {
  /** Its place in the tab rail and the round menu. */
  tab?: Tab;
  /** Addresses inside the tab frame; the first word of the path names the tab. */
  tabRoutes?: Routes;
  /** Addresses that stand alone. Those of signed-in users name `authGuard`. */
  routes?: Routes;
  /** Pages that the frame opens. */
  pages?: Partial<FramePages>;
  /** Services that the frame uses. */
  services?: { [Name in keyof FrameServices]?: () => Promise<Type<FrameServices[Name]>> };
  /** The slides that show the section's items in the content viewer, and who follows it. */
  viewer?: Partial<ViewerSections>;
  /** Who takes items, and what else the pages of items show of the section. */
  item?: Partial<ItemSections>;
}

/**
 * Reads what a page begins with while its code is still on the way, and so is part of the app's start.
 * A route names its reader in its data, as `ahead`.
 */
export interface ReadsAhead {
  /** Reads what this device keeps of it; settles once that is done. */
  readAhead(record: UserDetails): Promise<unknown>;
  /** Asks the server for it, where the device knows nothing yet. */
  askAhead(record: UserDetails): void;
}
