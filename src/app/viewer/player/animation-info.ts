import { tryReadLenient } from '../../core/lenient-reader';

export interface AnimationFrame {
  /** X and Y are the item's centre in drawing units, before the offsets are added. */
  X: number;
  Y: number;
  /** Scale. */
  S: number;
  /** Rotation in degrees. */
  A: number;
}

export interface AnimationItem {
  /** The id of the item's SVG element is "i" followed by this. */
  Id: number | string;
  W: number;
  H: number;
  Frames: AnimationFrame[];
}

/** The position of every item in each frame. */
export interface AnimationInfo {
  Items: AnimationItem[];
  TotalFrames: number;
  OffsetX: number;
  OffsetY: number;
}

/** Duration of a frame in ms, at 60 frames per second. */
export const FRAME_TIME = 16.66666;

const DATA_START = 'var animationInfo = ';
const DATA_END = '}]}]};';

/**
 * Splits an animation file into its drawing and the frames, which stand in a script. The script is
 * parsed, never run.
 */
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

/** Files are URL-encoded as a whole, so a file that can't be decoded was never encoded. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Returns the SVG attributes that position an item. */
export function boxOf(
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

/**
 * Returns the current frame. It depends on the time since the start, so the speed is the same at
 * every refresh rate.
 */
export function frameAt(first: number, msSincePlay: number): number {
  return first + Math.round(msSincePlay / FRAME_TIME);
}
