import type { ApiService } from '../../core/api.service';
import type { FeedbackService } from '../../core/diagnostics/feedback.service';
import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { DrawingDocument } from '../board/drawing-document';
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
  /** Below 1 for a new drawing. */
  customPracticeId: number;
  customPractice: CustomPracticeBean | undefined;
  newSketchTitle: string;
  sportCodeId: number;
  userParams: ChalkBoardUserParams | undefined;
  apiService: ApiService;
  feedbackService: FeedbackService;
}
