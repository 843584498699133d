import { ChalkPicture, fixSize } from '../board/chalk-picture';
import { plus, times } from '../board/points';
import type { ChalkTool } from '../catalogue/chalk-tool';
import type { DrawingTool } from './drawing-tool';

const TURNABLE: ReadonlySet<string> = new Set([
  'player',
  'ballRugby',
  'goal',
  'ladder',
  'hurdles',
  'stumps',
  'stumpsAbove',
  'bolaMachine',
  'cricketBat',
  'speechBubble',
]);

export const isTurnable = ({ classCat }: ChalkTool): boolean => TURNABLE.has(classCat);

/** Offset in px that keeps a new picture visible beside the finger. */
const BESIDE_FINGER = { x: 12, y: 10 };

/** Returns the width of a piece of equipment in canvas units. */
export function equipmentWidth(
  { width, canvasScale }: { width: number; canvasScale?: number },
  toolScale: number,
  templateScale: number,
): number {
  return ((width / (canvasScale || 1)) * (toolScale / 90) * templateScale) / 100;
}

/** Places players, balls and everything else that has a picture in the catalogue. */
export const equipment: DrawingTool = {
  serves: ({ svg }) => !!svg,
  settings: ['picture'],
  async place({ canvas, shapes, inUse: { tool, settings }, press }) {
    const offset = times(BESIDE_FINGER, 1 / canvas.getZoom());
    const { x, y } = shapes.isTouchDevice ? plus(press, offset) : press;
    const canTurn = isTurnable(tool);
    // Stored drawings keep the tool and its settings in one object.
    const picture = await ChalkPicture.load({ ...tool, ...settings, rotateOption: canTurn });
    picture.set({ left: x, top: y, angle: canTurn ? (settings.angle ?? 0) : 0 });
    const templateScale = shapes.canvasTemplate?.getIconScale() ?? 0;
    picture.scaleToWidth(equipmentWidth(canvas, tool.iconScale ?? 0, templateScale));
    if (!tool.scalable) {
      fixSize(picture);
      picture.setControlVisible('mtr', canTurn);
    }
    picture.set({ lockRotation: !canTurn });
    shapes.finish(picture);
    return picture;
  },
};
