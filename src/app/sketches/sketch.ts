import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { DescribedSketch } from '../item/description/described-item';

/** A user-made item as its own page reads it. */
export type Sketch = DescribedSketch & {
  sportDetail?: { sportName?: string };
  /** The canvas of a drawing; null says that there is none. */
  template?: unknown;
  /** A film that a search has found: its id, and its picture. */
  kvVidId?: string;
  thumb?: string;
  owner?: boolean;
  waitingForTranscode?: boolean;
};

/** Whether the record came from the server, which gives every stored item an id. */
export function isStored(sketch: Partial<CustomPracticeBean> | undefined): boolean {
  return Number(sketch?.customPracticeId) > 0;
}
