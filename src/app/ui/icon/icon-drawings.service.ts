import { DestroyRef, inject, Service, signal } from '@angular/core';

/**
 * Holds the drawings of all icons from the first one on: a button that appears after the connection
 * is lost has its icon all the same.
 */
@Service()
export class IconDrawings {
  private readonly sheet = signal('');
  /** Drawings that have been shown. */
  private readonly drawn = new Map<string, Element | undefined>();
  private loading = false;

  constructor() {
    const again = () => void this.load();
    addEventListener('online', again);
    inject(DestroyRef).onDestroy(() => removeEventListener('online', again));
  }

  /** A copy of an icon's shapes; none until the drawings are there. */
  shapesOf(name: string): Node[] {
    const sheet = this.sheet();
    if (!sheet) void this.load();
    else if (!this.drawn.has(name)) this.drawn.set(name, drawingIn(sheet, name));
    return [...(this.drawn.get(name)?.childNodes ?? [])].map((shape) =>
      document.importNode(shape, true),
    );
  }

  /** After a failure the next icon asks again, or the connection when it is back. */
  private async load(): Promise<void> {
    if (this.loading || this.sheet()) return;
    this.loading = true;
    try {
      const reply = await fetch(new URL('assets/icon/icons.svg', document.baseURI));
      if (!reply.ok) return;
      this.sheet.set(await reply.text());
    } catch (error) {
      console.warn('The icons did not load', error);
    } finally {
      this.loading = false;
    }
  }
}

/** Reads one drawing alone: few of them show at a start, which the whole sheet would hold up. */
function drawingIn(sheet: string, name: string): Element | undefined {
  const start = sheet.indexOf(`<symbol id="${name}"`);
  if (start < 0) return undefined;
  const symbol = sheet.slice(start, sheet.indexOf('</symbol>', start));
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg">${symbol}</symbol></svg>`;
  return (
    new DOMParser().parseFromString(drawing, 'image/svg+xml').querySelector('symbol') ?? undefined
  );
}
