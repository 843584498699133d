import { tryReadLenient } from '../../core/lenient-reader';

const MARKER = 'swiffyobject = {';

/** The animation in a converted page; absent when the page holds none that can be read. */
export function readConverted(page: string): object | undefined {
  const start = page.indexOf(MARKER);
  const end = start < 0 ? -1 : page.indexOf('};', start);
  if (end < 0) return undefined;
  return tryReadLenient<object>(page.slice(start + MARKER.length - 1, end + 1));
}

/** What the runtime script brings. */
export interface AnimationRuntime {
  /** Fails on an animation that it does not know. */
  Stage: new (holder: HTMLElement, animation: object) => { start(): void };
}

export function loadedRuntime(): AnimationRuntime {
  const { animationRuntime } = window as { animationRuntime?: AnimationRuntime };
  if (!animationRuntime) throw new Error('The runtime of older animations is missing.');
  return animationRuntime;
}
