import { InjectionToken, type Type } from '@angular/core';
import type { Observable } from 'rxjs';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { MoreProps, SlideKind } from './content-item';

/** Lets the viewer notify the section that opened it. */
export interface OpenerService {
  /** Receives the index of the open item in the section's list. */
  setCurrentIndex?(index: number): void;
}

/** Reports the status of uploads that the server is still processing. */
export interface UploadsService {
  /** Returns undefined if the item has no id. Emits undefined while no upload is pending. */
  getPendingSketch(customPracticeId: number): Observable<PendingUpload | undefined> | undefined;
}

export interface PendingUpload {
  /** "Processing...", "Resized" or "Done" */
  status: string;
  /** The item's record from the latest notice of the server. */
  sketch?: CustomPracticeBean;
}

/** What the viewer needs from the sections above it, loaded on first use. */
export interface ViewerSections {
  slides: Partial<Record<SlideKind, () => Promise<Type<unknown>>>>;
  /** Keyed by the flag that the section sets when it opens the viewer. */
  openers: Partial<Record<keyof MoreProps, () => Promise<Type<OpenerService>>>>;
  pendingUploads?: () => Promise<Type<UploadsService>>;
}

export const VIEWER_SECTIONS = new InjectionToken<ViewerSections>('viewer sections', {
  factory: () => ({ slides: {}, openers: {} }),
});
