import type { Type } from '@angular/core';
import type { Routes } from '@angular/router';
import type { UserDetails } from './account/user-details';
import type { FramePages, FrameServices } from './frame/sections';
import type { Tab } from './frame/tabs/tab-list';
import type { ItemSections } from './item/sections';
import type { ViewerSections } from './viewer/sections';

/**
 * What a section of the app declares about itself, in `SECTION/SECTION.section.ts`. It only
 * contains functions that load code, so that nothing of the section is loaded before its first use.
 */
export interface Section {
  /** Its entry in the tab bar and the round menu. */
  tab?: Tab;
  /** Routes inside the tab frame. The first segment of the path names the tab. */
  tabRoutes?: Routes;
  /** Routes outside the tab frame. Those for signed-in users need `authGuard`. */
  routes?: Routes;
  /** Pages that the frame opens. */
  pages?: Partial<FramePages>;
  /** Services that the frame uses. */
  services?: { [Name in keyof FrameServices]?: () => Promise<Type<FrameServices[Name]>> };
  /** What the content viewer uses of the section, such as the slides that show its items. */
  viewer?: Partial<ViewerSections>;
  /** What the items' pages use of the section, such as the services that items can be added to. */
  item?: Partial<ItemSections>;
}

/**
 * Reads a page's first data while its code is still loading, and is therefore part of the app's
 * start. A route names its reader in its data, as `ahead`.
 */
export interface ReadsAhead {
  /** Reads what is stored on this device; settles when that is done. */
  readAhead(record: UserDetails): Promise<unknown>;
  /** Asks the server if nothing is stored on the device. */
  askAhead(record: UserDetails): void;
}
