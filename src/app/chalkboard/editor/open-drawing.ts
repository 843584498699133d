import type { WritableSignal } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { DrawingDocument } from '../board/drawing-document';
import type { ExportArea } from './export-area';

/** The user's ids, as needed by the editor. */
export interface ChalkBoardUserParams {
  userAccountId?: number;
  /** Id of the user's own folder, where new drawings are saved. */
  psfId?: number;
  /** Set for students only. */
  userProfileId?: number;
}

/** What can be seen of a drawing. */
export type Drawn = Pick<DrawingDocument, 'objects' | 'background'>;

/** A drawing that was sent to the server, which hasn't confirmed it yet. */
export interface SentDrawing {
  /** Below 1 for a new drawing. */
  customPracticeId: number;
  title: string;
  /** In the form in which the server returns them. */
  objects: DrawingDocument['objects'];
  background?: string;
}

/** The drawing in the editor, with all that is needed to save it. */
export interface OpenDrawing {
  canvas: ChalkCanvas;
  exportArea: ExportArea;
  /** The document that the editor was opened with. Its template is saved again each time. */
  document: DrawingDocument;
  /** The record with the current title; its id is below 1 while the drawing is new. */
  record: CustomPracticeBean | undefined;
  /** Whether the title was changed in this editor. */
  isRenamed: boolean;
  sportCodeId: number;
  userParams: ChalkBoardUserParams | undefined;
  /**
   * The drawing on the server when it was last read or saved here; undefined if the editor continues
   * a draft that is based on an older one.
   */
  stored: WritableSignal<Drawn | undefined>;
  /** The last save, until the server answers it. */
  sent: WritableSignal<SentDrawing | undefined>;
  /** Stores the draft on the device, in case the page closes before the server answers. */
  keep(): Promise<void>;
  /**
   * Continues from the record that an unanswered save left on the server. Returns it with the
   * current title.
   */
  useStoredRecord(stored: CustomPracticeBean): CustomPracticeBean;
}
