import { toPng } from 'html-to-image';
import type { Settings } from '../../core/settings';
import type { Size } from '../../plan/layout/page-sizes';
import { readPicture } from '../drawing/pictures';

/** Pixels of the captured picture for each px of the page. */
const PIXEL_RATIO = 2;
const SCALE = 1.51;
/** White margin at the top and left, in px. */
const MARGIN = 20;

/** Returns a picture of a rendered page as the Base64 text of a PNG. */
export async function pictureOf(
  page: HTMLElement,
  { width, height }: Size,
  hosts: Settings,
): Promise<string> {
  await embedPictures(page, hosts);
  const drawn = new Image();
  drawn.src = await toPng(page, {
    backgroundColor: 'white',
    cacheBust: true,
    width: page.clientWidth,
    height: page.clientHeight,
    pixelRatio: PIXEL_RATIO,
  });
  await drawn.decode();
  // A page that was closed has no layout, so the pictures on it have no positions.
  if (!page.isConnected) throw new Error('The page was closed.');
  const canvas = Object.assign(document.createElement('canvas'), {
    width: Math.floor(width * SCALE + MARGIN),
    height: Math.floor(height * SCALE + MARGIN),
  });
  const context = canvas.getContext('2d');
  if (!context) throw new Error('This browser draws no pictures.');
  Object.assign(context, { fillStyle: '#FFFFFF', imageSmoothingQuality: 'high' });
  context.fillRect(0, 0, canvas.width, canvas.height);
  const [across, down] = [width * PIXEL_RATIO, height * PIXEL_RATIO];
  context.drawImage(drawn, 0, 0, across, down, MARGIN, MARGIN, canvas.width, canvas.height);
  const sheet = page.getBoundingClientRect();
  const scale = [canvas.width / sheet.width, canvas.height / sheet.height];
  // Safari leaves pictures out of the capture if it has not decoded them in time.
  for (const picture of page.querySelectorAll('img')) {
    const box = picture.getBoundingClientRect();
    const { naturalWidth, naturalHeight } = picture;
    const size = Math.min(box.width / naturalWidth, box.height / naturalHeight);
    const [across, down] = [naturalWidth * size, naturalHeight * size];
    context.drawImage(
      picture,
      MARGIN + (box.left + (box.width - across) / 2 - sheet.left) * scale[0],
      MARGIN + (box.top + (box.height - down) / 2 - sheet.top) * scale[1],
      across * scale[0],
      down * scale[1],
    );
  }
  return canvas.toDataURL('image/png').split('base64,')[1];
}

/**
 * A transparent pixel. It replaces pictures that fail to load, because one of them would make the
 * whole capture fail.
 */
const TRANSPARENT_PIXEL =
  'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';

/**
 * Replaces the address of each picture by its data, because the capture can't load pictures from
 * other hosts.
 */
async function embedPictures(page: HTMLElement, hosts: Settings): Promise<void> {
  const pictures = [...page.querySelectorAll('img')];
  await Promise.all(
    pictures.map(async (picture) => {
      const dataUrl = await readPicture(picture.src, picture.width, hosts);
      if (dataUrl) picture.src = dataUrl;
      else picture.src = TRANSPARENT_PIXEL;
      await picture.decode();
    }),
  );
}
