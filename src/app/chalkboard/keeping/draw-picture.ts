import type { FabricObject } from 'fabric/es';
import { isCropArea } from '../board/areas';
import type { ChalkCanvas } from '../board/chalk-canvas';
import type { Picture } from '../board/pictures';
import type { Box } from '../board/points';

const LOGO_OPACITY = 0.4;

/**
 * Renders a part of the sheet as a PNG in base64, with the logo, if given, in the lower right
 * corner.
 */
export function drawPicture(canvas: ChalkCanvas, area: Box, exportWidth: number, logo?: Picture) {
  const zoom = canvas.getZoom();
  const [, , , , x, y] = canvas.viewportTransform;
  const scale = exportWidth / area.width;
  const pixels = {
    width: Math.round(exportWidth),
    height: Math.round(area.height * scale),
  };
  // Fabric expects the area in screen px and rounds sizes down, so add a little.
  const onScreen = zoom / scale;
  const picture = canvas.toCanvasElement(1 / onScreen, {
    left: area.left * zoom + x,
    top: area.top * zoom + y,
    width: (pixels.width + 0.01) * onScreen,
    height: (pixels.height + 0.01) * onScreen,
    filter: (object) => !isCropArea(object as FabricObject),
  });
  const pen = picture.getContext('2d');
  if (pen && logo) {
    const { width, height } = logo;
    pen.globalAlpha = LOGO_OPACITY;
    pen.translate(pixels.width - width * (1 / 2 + 1 / 9), pixels.height - height * (1 / 2 + 1 / 5));
    logo.paint(pen, width, height);
  }
  return picture.toDataURL('image/png').split(',')[1];
}
