import { InjectionToken, type Type } from '@angular/core';
import type { MoreProps, SlideKind } from './content-item';

/** What the viewer steers in the section that opened it. */
export interface OpenerService {
  /** The open item's index in the section's list. */
  setCurrentIndex?(index: number): void;
  /** Opens or closes the section's detail column. */
  setChildRoot?(state: 'Open' | 'Closed'): void;
}

/** The parts of higher sections that the viewer uses, each loaded when it is first needed. */
export interface ViewerSections {
  slides: Partial<Record<SlideKind, () => Promise<Type<unknown>>>>;
  /** By the flag that the section sets when it opens the viewer. */
  openers: Partial<Record<keyof MoreProps, () => Promise<Type<OpenerService>>>>;
}

export const VIEWER_SECTIONS = new InjectionToken<ViewerSections>('viewer sections', {
  factory: () => ({ slides: {}, openers: {} }),
});
