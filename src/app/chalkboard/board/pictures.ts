import { fileAddress } from '../../core/http/own-addresses';

/** The folder of the drawings that may stand on a sheet; a stored address counts from here on. */
const FOLDER = 'assets/gfx/chalkBoard/';

/** Sharpness steps of small pictures: each is kept once for many sizes. */
const STEP = Math.SQRT2;
/** From this width in device pixels on a picture is kept as large as it is shown. */
const LARGE = 256;
const LARGE_KEPT = 2;

/** The app's own file behind an address in a drawing; none for any other. */
export function chalkPictureFile(address: string): string | undefined {
  const path = address.slice(address.indexOf(FOLDER) + FOLDER.length);
  return address.includes(FOLDER) && /^(?:[\w-]+\/)*[\w-]+\.svg$/.test(path)
    ? FOLDER + path
    : undefined;
}

/** A vector drawing that paints quickly: it is kept as a bitmap for the sizes in use. */
export class Picture {
  private readonly bitmaps = new Map<number, HTMLCanvasElement>();

  private edge: string | undefined;

  constructor(private readonly image: HTMLImageElement) {}

  get width(): number {
    return this.image.naturalWidth || 1;
  }

  get height(): number {
    return this.image.naturalHeight || 1;
  }

  /** The colour in its corner. */
  get edgeColour(): string {
    this.edge ??= edgeOf(this.image);
    return this.edge;
  }

  /** Paints it in the middle of where the pen stands. */
  paint(ctx: CanvasRenderingContext2D, width: number, height: number): void {
    const { a, b } = ctx.getTransform();
    const bitmap = this.bitmapFor(width * Math.hypot(a, b));
    ctx.drawImage(bitmap, -width / 2, -height / 2, width, height);
  }

  private bitmapFor(pixels: number): HTMLCanvasElement {
    const step = STEP ** Math.ceil(Math.log(Math.max(16, pixels)) / Math.log(STEP));
    const width = Math.min(4096, Math.ceil(pixels > LARGE ? pixels : step));
    let bitmap = this.bitmaps.get(width);
    if (bitmap) return bitmap;
    bitmap = document.createElement('canvas');
    bitmap.width = width;
    bitmap.height = Math.max(1, Math.round((width * this.height) / this.width));
    bitmap.getContext('2d')?.drawImage(this.image, 0, 0, bitmap.width, bitmap.height);
    const large = [...this.bitmaps.keys()].filter((size) => size > LARGE);
    if (width > LARGE && large.length >= LARGE_KEPT) this.bitmaps.delete(large[0]);
    this.bitmaps.set(width, bitmap);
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

/** The picture at an address, loaded once however often it stands on the sheet. */
export function loadPicture(address: string): Promise<Picture> {
  const file = chalkPictureFile(address);
  if (!file) return Promise.reject(new Error(`No picture of the chalkboard: ${address}`));
  let picture = pictures.get(file);
  if (!picture) {
    picture = load(file);
    pictures.set(file, picture);
    // What did not arrive is asked for again the next time.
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
