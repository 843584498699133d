import type { ChalkCanvas } from '../board/chalk-canvas';
import { isPitch, ChalkPicture } from '../board/chalk-picture';
import type { CanvasTemplate } from '../catalogue/canvas-template';
import { chalkFields } from '../catalogue/chalk-fields';
import type { ChalkTool } from '../catalogue/chalk-tool';

/** Canvas colours on which the blue selection frame would be hard to see. */
const BLUISH = ['#0000FF', '#0099FF', '#6600FF', '#CC00FF', '#66CC00', '#00FF00', '#999999'];

export function changeCanvasBackground(sheet: ChalkCanvas, colour: string): void {
  sheet.discardActiveObject();
  sheet.backgroundColor = colour;
  sheet.look = BLUISH.includes(colour) ? 'orange' : 'blue';
  sheet.redraw();
}

/** Adds the template's pitch to an empty drawing. */
export async function addFieldToCanvas(
  sheet: ChalkCanvas,
  template: CanvasTemplate,
): Promise<void> {
  const field = chalkFields.find(({ id }) => id === template.backgroundId);
  if (!field) return;
  const pitch = await ChalkPicture.load({ ...field, ...template } as ChalkTool);
  // Measure before rotating, since the template's scale refers to the unrotated pitch.
  const size = pitch[template.pitchScaleDirection];
  pitch.set({
    originX: 'left',
    originY: 'top',
    left: template.getLeft(sheet),
    top: template.getTop(sheet),
    angle: template.angle,
    imageType: 'background',
    lockRotation: true,
    lockMovementX: true,
    lockMovementY: true,
    selectable: false,
    evented: false,
  });
  pitch.scale(template.getPitchScale(sheet) / size);
  pitch.setCoords();
  sheet.insertAt(0, pitch);
}

/** Moves the pitch below all other objects. */
export function keepPitchLowest(sheet: ChalkCanvas): void {
  const [pitch, ...others] = sheet.getObjects().filter(isPitch);
  if (pitch && !others.length) sheet.sendObjectToBack(pitch);
}
