import { tryReadLenient } from '../../core/lenient-reader';

const MARKER = 'swiffyobject = {';

/**
 * Returns the animation of a converted page, or undefined if the page has none that can be parsed.
 */
export function readConverted(page: string): object | undefined {
  const start = page.indexOf(MARKER);
  const end = start < 0 ? -1 : page.indexOf('};', start);
  if (end < 0) return undefined;
  return tryReadLenient<object>(page.slice(start + MARKER.length - 1, end + 1));
}

/** What the runtime script puts on `window`. */
export interface AnimationRuntime {
  /** Throws if it can't play the animation. */
  Stage: new (holder: HTMLElement, animation: object) => { start(): void };
}

export function loadedRuntime(): AnimationRuntime {
  const { animationRuntime } = window as { animationRuntime?: AnimationRuntime };
  if (!animationRuntime) throw new Error('The runtime of older animations is missing.');
  return animationRuntime;
}
