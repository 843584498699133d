/** Size of a plan's picture in px; anything beyond it is cut off. */
const WIDTH = 1024;
const HEIGHT = 783;

/**
 * Returns the picture as Base64 text of a PNG, the format in which the server stores plans'
 * pictures.
 */
export async function pagePicture(file: Blob): Promise<string> {
  const picture = await createImageBitmap(file);
  const canvas = Object.assign(document.createElement('canvas'), { width: WIDTH, height: HEIGHT });
  canvas.getContext('2d')!.drawImage(picture, 0, 0);
  picture.close();
  return canvas.toDataURL('image/png').split('base64,')[1];
}
