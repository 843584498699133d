/** Notes in the page how long its frames take since the last press, in ms: `window.frameTimes`. */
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
