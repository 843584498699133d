import { InjectionToken, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { MoreProps, SlideKind } from './content-item';

/** What the viewer steers in the section that opened it. */
export interface OpenerService {
  /** The open item's index in the section's list. */
  setCurrentIndex?(index: number): void;
  /** Opens or closes the section's detail column. */
  setChildRoot?(state: 'Open' | 'Closed'): void;
}

/** Follows uploads that the server still works on. */
export interface UploadsService {
  /** Nothing for an item without an id; else its entry while there is one. */
  getPendingSketch(customPracticeId: number): Observable<PendingUpload | undefined> | undefined;
}

export interface PendingUpload {
  /** "Processing...", "Resized" or "Done" */
  status: string;
  /** The item's record as the latest notice has it. */
  sketch?: CustomPracticeBean;
}

/** The parts of higher sections that the viewer uses, each loaded when it is first needed. */
export interface ViewerSections {
  slides: Partial<Record<SlideKind, () => Promise<Type<unknown>>>>;
  /** By the flag that the section sets when it opens the viewer. */
  openers: Partial<Record<keyof MoreProps, () => Promise<Type<OpenerService>>>>;
  uploads?: () => Promise<Type<UploadsService>>;
}

export const VIEWER_SECTIONS = new InjectionToken<ViewerSections>('viewer sections', {
  factory: () => ({ slides: {}, openers: {} }),
});
