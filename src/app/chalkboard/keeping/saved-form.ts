import type { ChalkCanvas } from '../board/chalk-canvas';
import type { DrawingDocument, TemplateRecord } from '../board/drawing-document';
import type { OpenDrawing } from '../editor/open-drawing';

/** Returns the template record to save, with the canvas's current size and zoom. */
export function templateOf(canvas: ChalkCanvas, { template }: DrawingDocument): TemplateRecord {
  const { width, height } = canvas.sheetSize;
  // Don't save a zoom that was only fitted to this screen.
  const zoom = canvas.fittedTo ? template?.canvasScale : canvas.canvasScale;
  const canvasScale = zoom || 1;
  return {
    name: '',
    ...template,
    isNew: true,
    actualWidth: width * canvasScale,
    actualHeight: height * canvasScale,
    canvasScale,
  };
}

export interface SavedDrawing {
  document: DrawingDocument;
  /** A PNG in base64. */
  picture: string;
  /** Width of the picture in px. */
  exportWidth: number;
  aspectRatio: number;
}

/** Returns the form that saves a drawing. The server expects the fields in this order. */
export function savedForm(
  { record, sportCodeId, userParams }: Pick<OpenDrawing, 'record' | 'sportCodeId' | 'userParams'>,
  saved: SavedDrawing,
): URLSearchParams {
  const { document, picture, exportWidth, aspectRatio } = saved;
  const id = record?.customPracticeId ?? -1;
  const isNew = id < 1;
  const fields: Record<string, string | number | boolean | undefined> = {
    // Lists display the picture at half its size, so that it is sharp on every screen.
    width: Math.ceil(exportWidth / 2),
    height: Math.ceil(exportWidth / aspectRatio / 2),
    template: JSON.stringify(document.template),
    canvasJson: JSON.stringify(document),
    image: picture,
    sfId: userParams?.psfId,
    title: record?.title || (isNew ? '' : undefined),
    ...(isNew && {
      // Empty, unless this is a copy of a stored drawing.
      description: record?.description ?? '',
      coachingPoints: record?.coachingPoints ?? '',
      sportCategoryId: -1,
      equipment: '',
    }),
    cpId: isNew ? -1 : id,
    ...(isNew && { sportCodeId }),
    userProfileId: userParams?.userProfileId,
    privateContent: true,
    customType: 'CHLK',
    forward: 'ajax',
    dec: 'none',
  };
  const given = Object.entries(fields).filter(([, value]) => value !== undefined);
  return new URLSearchParams(given.map(([name, value]) => [name, String(value)]));
}
