import { tryReadLenient } from '../../core/lenient-reader';

export interface AnimationFrame {
  /** The item's middle in drawing units, before the offsets. */
  X: number;
  Y: number;
  /** Scale. */
  S: number;
  /** Rotation in degrees. */
  A: number;
}

export interface AnimationItem {
  /** Its element is "i" and this. */
  Id: number | string;
  W: number;
  H: number;
  Frames: AnimationFrame[];
}

/** Where everything stands in each frame. */
export interface AnimationInfo {
  Items: AnimationItem[];
  TotalFrames: number;
  OffsetX: number;
  OffsetY: number;
}

/** In ms: 60 frames in a second. */
export const FRAME_TIME = 16.66666;

const DATA_START = 'var animationInfo = ';
const DATA_END = '}]}]};';

/** An animation file is a drawing with its frames in a script, which is read and never run. */
export function readAnimation(file: string): { drawing: string; info?: AnimationInfo } | undefined {
  const text = decoded(file);
  const start = text.indexOf('<svg');
  if (start < 0) return undefined;
  const from = text.indexOf(DATA_START);
  const to = from < 0 ? -1 : text.indexOf(DATA_END, from);
  const data = to < 0 ? '' : text.slice(from + DATA_START.length, to + DATA_END.length - 1);
  const info = data ? tryReadLenient<AnimationInfo>(data) : undefined;
  return { drawing: text.slice(start), info: info?.Items ? info : undefined };
}

/** Files are encoded as a whole; one with a bare "%" never was. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The attributes that put an item in its place. */
export function placeOf(
  { W, H }: Pick<AnimationItem, 'W' | 'H'>,
  { X, Y, S, A }: AnimationFrame,
  { OffsetX = 0, OffsetY = 0 }: Partial<AnimationInfo>,
): Record<'width' | 'height' | 'x' | 'y' | 'transform', string> {
  const width = W * S;
  const height = H * S;
  const middle = [OffsetX + X, OffsetY + Y];
  return {
    width: String(width),
    height: String(height),
    x: String(middle[0] - width / 2),
    y: String(middle[1] - height / 2),
    transform: `rotate(${A}, ${middle[0]}, ${middle[1]})`,
  };
}

/** Counted from the start, so that every screen shows the same speed however fast it redraws. */
export function frameAt(first: number, msSincePlay: number): number {
  return first + Math.round(msSincePlay / FRAME_TIME);
}
