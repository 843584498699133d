import { toPng } from 'html-to-image';
import type { Size } from '../../planner/layout/page-sizes';

/** Dots for each px of the page while it is drawn: the picture is larger than the page. */
const SHARPNESS = 2;
const SCALE = 1.51;
/** White above and at the left. */
const MARGIN = 20;

/** A picture of a drawn page, as the base64 text of a PNG. */
export async function pictureOf(page: HTMLElement, { width, height }: Size): Promise<string> {
  const drawn = new Image();
  drawn.src = await toPng(page, {
    backgroundColor: 'white',
    cacheBust: true,
    width: page.clientWidth,
    height: page.clientHeight,
    pixelRatio: SHARPNESS,
  });
  await drawn.decode();
  const canvas = Object.assign(document.createElement('canvas'), {
    width: Math.floor(width * SCALE + MARGIN),
    height: Math.floor(height * SCALE + MARGIN),
  });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser draws no pictures.');
  Object.assign(context, { fillStyle: '#FFFFFF', imageSmoothingQuality: 'high' });
  context.fillRect(0, 0, canvas.width, canvas.height);
  const [across, down] = [width * SHARPNESS, height * SHARPNESS];
  context.drawImage(drawn, 0, 0, across, down, MARGIN, MARGIN, canvas.width, canvas.height);
  return canvas.toDataURL('image/png').split('base64,')[1];
}
