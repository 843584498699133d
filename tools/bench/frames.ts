/**
 * Records the duration of each frame since the last press, in ms, as `window.frameTimes`. Runs in
 * the page.
 */
export function watchFrames(): void {
  const page = window as unknown as { frameTimes: number[] };
  page.frameTimes = [];
  let last = performance.now();
  const next = (now: number) => {
    page.frameTimes.push(now - last);
    last = now;
    requestAnimationFrame(next);
  };
  requestAnimationFrame(next);
  addEventListener('pointerdown', () => (page.frameTimes = []), { capture: true });
}

export const readFrames = (): number[] =>
  (window as unknown as { frameTimes: number[] }).frameTimes;
