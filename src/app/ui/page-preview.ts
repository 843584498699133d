import { InjectionToken, type Type } from '@angular/core';

/**
 * Loads the printing section's preview of a plan's pages. It makes the picture of a plan that has
 * none, or shows a small first page if the plan isn't on the server yet. Inputs: `sessionEntityId`,
 * `sessionData`, `generateThumbnail`, `inline`; output: `newThumbnail`.
 */
export const PAGE_PREVIEW = new InjectionToken<() => Promise<Type<unknown>>>('page preview');
