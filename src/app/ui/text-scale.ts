import { Service, signal } from '@angular/core';

/** Usual size of the texts in px. Users can choose another one in their browser. */
const USUAL = 16;

/**
 * Measures how much larger than usual the texts are, by the settings of the phone or browser. Lists
 * that need the height of their rows in px multiply by it.
 */
@Service()
export class TextScale {
  private readonly measured = signal(1);
  readonly factor = this.measured.asReadonly();

  constructor() {
    const line = document.createElement('div');
    line.textContent = 'x';
    line.style.cssText = 'position: absolute; visibility: hidden; font-size: 1rem; line-height: 1';
    document.body.append(line);
    const sizes = new ResizeObserver(([{ contentRect }]) =>
      this.measured.set(Math.max(1, contentRect.height / USUAL)),
    );
    sizes.observe(line);
  }
}
