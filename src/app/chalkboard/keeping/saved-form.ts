import type { ChalkCanvas } from '../board/chalk-canvas';
import type { DrawingDocument, TemplateRecord } from '../board/drawing-document';
import type { OpenDrawing } from '../editor/open-drawing';

/** The canvas as it is at the save, on the record that travels with the drawing. */
export function templateOf(canvas: ChalkCanvas, { template }: DrawingDocument): TemplateRecord {
  const { width, height } = canvas.sheetSize;
  // A zoom that only suits this screen is none of the drawing's: it keeps the one it came with.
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
  /** Base64 text of a PNG. */
  picture: string;
  /** Of the picture in its export zone. */
  exportWidth: number;
  aspectRatio: number;
}

/** What the server stores, in the order in which it is sent. */
export function savedForm(
  { record, sportCodeId, userParams }: Pick<OpenDrawing, 'record' | 'sportCodeId' | 'userParams'>,
  saved: SavedDrawing,
): URLSearchParams {
  const { document, picture, exportWidth, aspectRatio } = saved;
  const id = record?.customPracticeId ?? -1;
  const isNew = id < 1;
  const fields: Record<string, string | number | boolean | undefined> = {
    // Lists show the picture at half its size, which is sharp on every screen.
    width: Math.ceil(exportWidth / 2),
    height: Math.ceil(exportWidth / aspectRatio / 2),
    template: JSON.stringify(document.template),
    canvasJson: JSON.stringify(document),
    image: picture,
    sfId: userParams?.psfId,
    title: record?.title || (isNew ? '' : undefined),
    ...(isNew && {
      // Only the copy of a stored drawing has some already.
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
