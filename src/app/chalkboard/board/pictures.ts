import { fileAddress } from '../../core/http/own-addresses';

/**
 * Folder of the pictures that a sheet can show. Whatever precedes it in a stored address is
 * ignored.
 */
const FOLDER = 'assets/gfx/chalkBoard/';

/** Small pictures are cached in sizes that differ by this factor. */
const STEP = Math.SQRT2;
/** Pictures wider than this (device px) are cached in the exact size shown. */
const LARGE = 256;
const LARGE_KEPT = 2;

/**
 * Returns the path of the app's own picture file for a stored address; undefined for any other
 * address.
 */
export function chalkPictureFile(address: string): string | undefined {
  const path = address.slice(address.indexOf(FOLDER) + FOLDER.length);
  return address.includes(FOLDER) && /^(?:[\w-]+\/)*[\w-]+\.svg$/.test(path)
    ? FOLDER + path
    : undefined;
}

/** The bitmaps of each picture, by width. */
let cache = new WeakMap<Picture, Map<number, HTMLCanvasElement>>();

/** Forgets all bitmaps, which may be empty after the page was hidden. */
export function forgetBitmaps(): void {
  cache = new WeakMap();
}

/** An SVG picture that is cached as bitmaps in the sizes in use, because those paint faster. */
export class Picture {
  private edge: string | undefined;

  constructor(private readonly image: HTMLImageElement) {}

  get width(): number {
    return this.image.naturalWidth || 1;
  }

  get height(): number {
    return this.image.naturalHeight || 1;
  }

  /** The colour of its upper left pixel. */
  get edgeColour(): string {
    this.edge ??= edgeOf(this.image);
    return this.edge;
  }

  /** Paints the picture centred on the context's origin. */
  paint(ctx: CanvasRenderingContext2D, width: number, height: number): void {
    const { a, b } = ctx.getTransform();
    const bitmap = this.bitmapFor(width * Math.hypot(a, b));
    ctx.drawImage(bitmap, -width / 2, -height / 2, width, height);
  }

  private bitmapFor(pixels: number): HTMLCanvasElement {
    const step = STEP ** Math.ceil(Math.log(Math.max(16, pixels)) / Math.log(STEP));
    const width = Math.min(4096, Math.ceil(pixels > LARGE ? pixels : step));
    const bitmaps = cache.get(this) ?? new Map<number, HTMLCanvasElement>();
    cache.set(this, bitmaps);
    let bitmap = bitmaps.get(width);
    if (bitmap) return bitmap;
    bitmap = document.createElement('canvas');
    bitmap.width = width;
    bitmap.height = Math.max(1, Math.round((width * this.height) / this.width));
    bitmap.getContext('2d')?.drawImage(this.image, 0, 0, bitmap.width, bitmap.height);
    const large = [...bitmaps.keys()].filter((size) => size > LARGE);
    if (width > LARGE && large.length >= LARGE_KEPT) bitmaps.delete(large[0]);
    bitmaps.set(width, bitmap);
    return bitmap;
  }
}

function edgeOf(image: HTMLImageElement): string {
  const pixel = document.createElement('canvas');
  pixel.width = pixel.height = 1;
  const pen = pixel.getContext('2d');
  pen?.drawImage(image, 0, 0, 1, 1, 0, 0, 1, 1);
  const [red, green, blue, alpha] = pen?.getImageData(0, 0, 1, 1)?.data ?? [0, 0, 0, 0];
  return `rgba(${red}, ${green}, ${blue}, ${alpha / 255})`;
}

const pictures = new Map<string, Promise<Picture>>();

/** Loads a picture once, even if it is on the sheet several times. */
export function loadPicture(address: string): Promise<Picture> {
  const file = chalkPictureFile(address);
  if (!file) return Promise.reject(new Error(`No picture of the chalkboard: ${address}`));
  let picture = pictures.get(file);
  if (!picture) {
    picture = load(file);
    pictures.set(file, picture);
    // Forget a failed picture, so that the next call loads it again.
    picture.catch(() => pictures.delete(file));
  }
  return picture;
}

async function load(file: string): Promise<Picture> {
  const image = new Image();
  image.src = fileAddress(new URL(file, document.baseURI).href);
  await image.decode();
  return new Picture(image);
}
