import { DestroyRef, inject, Service, signal } from '@angular/core';

/**
 * Loads the drawings of all icons together, so that a button which appears while offline still has
 * its icon.
 */
@Service()
export class IconDrawings {
  private readonly sheet = signal('');
  /** Drawings that were parsed, by the icon's name. */
  private readonly drawn = new Map<string, Element | undefined>();
  private loading = false;

  constructor() {
    const again = () => void this.load();
    addEventListener('online', again);
    inject(DestroyRef).onDestroy(() => removeEventListener('online', again));
  }

  /** Returns a copy of an icon's shapes; empty until the drawings are loaded. */
  shapesOf(name: string): Node[] {
    const sheet = this.sheet();
    if (!sheet) void this.load();
    else if (!this.drawn.has(name)) this.drawn.set(name, drawingIn(sheet, name));
    return [...(this.drawn.get(name)?.childNodes ?? [])].map((shape) =>
      document.importNode(shape, true),
    );
  }

  /** After a failure, the next icon or the return of the connection tries again. */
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

/**
 * Parses a single drawing: parsing the whole file would slow down the start, which needs only a
 * few.
 */
function drawingIn(sheet: string, name: string): Element | undefined {
  const start = sheet.indexOf(`<symbol id="${name}"`);
  if (start < 0) return undefined;
  const symbol = sheet.slice(start, sheet.indexOf('</symbol>', start));
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg">${symbol}</symbol></svg>`;
  return (
    new DOMParser().parseFromString(drawing, 'image/svg+xml').querySelector('symbol') ?? undefined
  );
}
