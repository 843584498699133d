import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { DescribedSketch } from '../item/description/described-item';

/** A user-made item with the fields that its page needs. */
export type Sketch = DescribedSketch & {
  sportDetail?: { sportName?: string };
  /** The canvas of a drawing; null if it has none. */
  template?: unknown;
  /** Id and picture of a video that a search has found. */
  kvVidId?: string;
  thumb?: string;
  owner?: boolean;
  waitingForTranscode?: boolean;
};

/** Returns whether the item is stored on the server, which gives every item an id. */
export function isStored(sketch: Partial<CustomPracticeBean> | undefined): boolean {
  return Number(sketch?.customPracticeId) > 0;
}
