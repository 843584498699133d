/** Form for uploading a picture to a web site. The server depends on the order of its fields. */
export interface SiteImageUpload {
  directoryFromId: number | string;
  fileName: string;
  fileExtension: string;
  mainName: string;
  thumbName: string;
  imageDataString?: string;
  thumbImageDataString?: string;
}

export interface CompressionTarget {
  /** Form field that carries the picture. */
  type: 'imageDataString' | 'thumbImageDataString';
  fileType: 'image/png' | 'image/jpeg';
  fileExtension?: '.png' | '.jpeg';
  initialQuality: number;
  /** Maximum length of the longer side in px. */
  maxWidthOrHeight?: number;
  /** Size in bytes to aim for. */
  targetSize: number;
}

/** Returns the name without folder and extensions, in letters, digits and "_" only. */
export function getJustFileName(fileName = '/upload'): string {
  const name = fileName.slice(fileName.lastIndexOf('/') + 1).split('.')[0];
  return name.replace(/\W+/g, '_');
}

/** Only "name.png" counts as PNG, not "a.b.png" or "name.PNG". */
export function getSiteCoverOpts(fileName = ''): CompressionTarget[] {
  const [, ending, more] = fileName.split('.');
  const isPng = ending === 'png' && more === undefined;
  const fileType = isPng ? 'image/png' : 'image/jpeg';
  return [
    {
      type: 'imageDataString',
      fileType,
      fileExtension: isPng ? '.png' : '.jpeg',
      initialQuality: 0.8,
      targetSize: 150_000,
    },
    {
      type: 'thumbImageDataString',
      fileType,
      fileExtension: '.jpeg',
      initialQuality: 1,
      maxWidthOrHeight: 240,
      targetSize: 15_000,
    },
  ];
}

export function getSponsorLogoOpts(longerSide: number): CompressionTarget[] {
  return [
    {
      type: 'imageDataString',
      fileType: 'image/png',
      initialQuality: 1,
      maxWidthOrHeight: longerSide,
      targetSize: 20_000,
    },
  ];
}

interface Compressed {
  base64: string;
  type: CompressionTarget['type'];
  fileExtension?: string;
}

export function processOptimizationData(
  results: Compressed[],
  directoryFromId: number | string,
  stem: string,
  fileExtension: string,
): SiteImageUpload {
  const upload: SiteImageUpload = {
    directoryFromId,
    fileName: stem,
    fileExtension,
    mainName: stem,
    thumbName: `${stem}-thumb`,
  };
  for (const result of results) {
    if (result.fileExtension === '.png') upload.fileExtension = '.png';
    upload[result.type] = result.base64;
  }
  return upload;
}

/**
 * Returns the upload form of a cropped picture, with its files compressed to about their target
 * size.
 */
export async function makeSiteImage(
  kind: 'cover' | 'logo',
  surface: HTMLCanvasElement,
  fileName: string | undefined,
  directoryFromId: number | string,
): Promise<{ fields: SiteImageUpload; compressedSize: number }> {
  const isCover = kind === 'cover';
  const targets = isCover
    ? getSiteCoverOpts(fileName)
    : getSponsorLogoOpts(Math.max(surface.width, surface.height));
  let compressedSize = 0;
  const results = await Promise.all(
    targets.map(async (target): Promise<Compressed> => {
      const file = await compress(surface, target);
      compressedSize = file.size;
      const { type, fileExtension } = target;
      return { base64: encodeURIComponent(await toBase64(file)), type, fileExtension };
    }),
  );
  const stem = getJustFileName(fileName);
  const ending = isCover ? '.jpeg' : '.png';
  return {
    fields: processOptimizationData(results, directoryFromId, stem, ending),
    compressedSize,
  };
}

/** Makes at most five passes, each from the original picture and stronger than the last. */
async function compress(surface: HTMLCanvasElement, target: CompressionTarget): Promise<Blob> {
  let file = await toFile(surface, target.fileType, 1);
  const longerSide = Math.max(surface.width, surface.height);
  const most = Math.min(1, (target.maxWidthOrHeight ?? longerSide) / longerSide);
  for (let pass = 0; pass < 5 && file.size > target.targetSize; pass++) {
    const strength = 0.8 ** pass;
    // Quality has no effect on a PNG: only fewer pixels make it smaller.
    const scale = target.fileType === 'image/png' || pass > 2 ? most * strength : most;
    const smaller = shrink(surface, scale);
    file = await toFile(smaller, target.fileType, target.initialQuality * strength);
  }
  return file;
}

function shrink(surface: HTMLCanvasElement, scale: number): HTMLCanvasElement {
  const smaller = document.createElement('canvas');
  smaller.width = Math.max(1, Math.round(surface.width * scale));
  smaller.height = Math.max(1, Math.round(surface.height * scale));
  smaller.getContext('2d')?.drawImage(surface, 0, 0, smaller.width, smaller.height);
  return smaller;
}

function toFile(surface: HTMLCanvasElement, type: string, quality: number): Promise<Blob> {
  return new Promise((resolve, reject) => {
    const take = (file: Blob | null) => (file ? resolve(file) : reject(new Error('No picture')));
    surface.toBlob(take, type, quality);
  });
}

function toBase64(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result).replace(/^data:[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}
