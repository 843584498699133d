import { InjectionToken, type Type } from '@angular/core';

/**
 * Brings the printing section's preview of a plan's pages, which makes the picture of a plan that
 * has none. Its inputs: `sessionEntityId`, `sessionData`, `generateThumbnail`, `inline`; its outputs:
 * `newThumbnail`, and `ownPicture` for a plan that the server does not know yet.
 */
export const PAGE_PREVIEW = new InjectionToken<() => Promise<Type<unknown>>>('page preview');
