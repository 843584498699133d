import { DestroyRef, inject, Service, signal } from '@angular/core';

/**
 * Holds the drawings of all icons from the first one on: a button that appears after the connection
 * is lost has its icon all the same.
 */
@Service()
export class IconDrawings {
  private readonly sheet = signal<Document | undefined>(undefined);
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
    return [...(sheet?.getElementById(name)?.childNodes ?? [])].map((shape) =>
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
      this.sheet.set(new DOMParser().parseFromString(await reply.text(), 'image/svg+xml'));
    } catch (error) {
      console.warn('The icons did not load', error);
    } finally {
      this.loading = false;
    }
  }
}
