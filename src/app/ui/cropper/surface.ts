import type { CropPlan } from './crop-view';

/** Draws the planned part of a picture on a new canvas. */
export function drawCrop(
  picture: HTMLImageElement,
  { width, height, transform }: CropPlan,
  fill?: string,
): HTMLCanvasElement {
  const { surface, context } = newSurface(width, height);
  if (fill) {
    context.fillStyle = fill;
    context.fillRect(0, 0, width, height);
  }
  context.setTransform(...transform);
  context.drawImage(picture, -picture.naturalWidth / 2, -picture.naturalHeight / 2);
  return surface;
}

/** Returns a copy that is cut to the largest circle in its middle. */
export function getRoundedCanvas(picture: HTMLCanvasElement): HTMLCanvasElement {
  const { width, height } = picture;
  const { surface, context } = newSurface(width, height);
  context.drawImage(picture, 0, 0);
  context.globalCompositeOperation = 'destination-in';
  context.beginPath();
  context.arc(width / 2, height / 2, Math.min(width, height) / 2, 0, 2 * Math.PI);
  context.fill();
  return surface;
}

function newSurface(width: number, height: number) {
  const surface = document.createElement('canvas');
  Object.assign(surface, { width, height });
  const context = surface.getContext('2d');
  if (!context) throw new Error('!context');
  context.imageSmoothingEnabled = true;
  context.imageSmoothingQuality = 'high';
  return { surface, context };
}

/** Returns the picture as a PNG in Base64. */
export function toImageData(surface: HTMLCanvasElement): string {
  return surface.toDataURL('image/png').replace('data:image/png;base64,', '');
}
