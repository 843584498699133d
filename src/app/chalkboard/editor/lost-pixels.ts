/**
 * Calls `repaint` when a canvas may be empty or blurred: phones empty the canvases of hidden pages,
 * and the page can be zoomed or its window moved to a sharper screen. Returns a function that stops
 * this.
 */
export function followLostPixels(repaint: () => void): () => void {
  const listeners = new AbortController();
  const { signal } = listeners;
  document.addEventListener('visibilitychange', () => document.hidden || repaint(), { signal });
  const followSharpness = () => {
    const changed = () => {
      repaint();
      followSharpness();
    };
    const sharpness = matchMedia(`(resolution: ${devicePixelRatio}dppx)`);
    sharpness.addEventListener('change', changed, { once: true, signal });
  };
  followSharpness();
  return () => listeners.abort();
}
