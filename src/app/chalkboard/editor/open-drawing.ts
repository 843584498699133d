import type { WritableSignal } from '@angular/core';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { DrawingDocument } from '../board/drawing-document';
import type { SentDrawing } from '../keeping/unanswered-saves.service';
import type { ExportArea } from './export-area';

/** What the editor knows of its user. */
export interface ChalkBoardUserParams {
  userAccountId?: number;
  /** The user's own folder, where new drawings go. */
  psfId?: number;
  /** Of a student only. */
  userProfileId?: number;
}

/** The drawing in the editor, as saving it needs it. */
export interface OpenDrawing {
  canvas: ChalkCanvas;
  exportArea: ExportArea;
  /** What the editor was opened with; its template record travels from save to save. */
  document: DrawingDocument;
  /** With the title as it is now; its id is below 1 while the drawing is new. */
  record: CustomPracticeBean | undefined;
  /** Whether the title was changed in this editor. */
  isRenamed: boolean;
  sportCodeId: number;
  userParams: ChalkBoardUserParams | undefined;
  /** The last save, as long as it got no answer. */
  sent: WritableSignal<SentDrawing | undefined>;
  /** Has the device keep all this for the next start, should the page be gone before the answer. */
  keep(): Promise<void>;
  /** Goes on from what such a save has left on the server; gives the record of the drawing as it is now. */
  takeOver(stored: CustomPracticeBean): CustomPracticeBean;
}
