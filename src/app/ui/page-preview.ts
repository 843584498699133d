import { InjectionToken, type Type } from '@angular/core';

/**
 * Brings the printing section's preview of a plan's pages, which makes the picture of a plan that
 * has none, or shows its first page in small where the server does not know it yet. Its inputs: `sessionEntityId`, `sessionData`, `generateThumbnail`, `inline`; its output:
 * `newThumbnail`.
 */
export const PAGE_PREVIEW = new InjectionToken<() => Promise<Type<unknown>>>('page preview');
