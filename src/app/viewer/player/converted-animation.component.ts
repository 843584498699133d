/*
 * Loads an older animation's page, reads the animation from it and plays it in an element of its
 * own. The work starts after the first render, because the stage needs the holder element. The
 * runtime script has to be loaded before the stage class is taken from it. A failure while
 * loading, reading or starting ends in the `failed` output, so the parent can react.
 */
import {
  afterNextRender,
  Component,
  DestroyRef,
  type ElementRef,
  inject,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { ApiService } from '../../core/api.service';
import type { IDrill } from '../../core/records/drill';
import { loadedRuntime, readConverted } from './converted-animation';

/** How long the server may cache the pages, in seconds. */
const DAY = 86_400;
/**
 * In px. Only the height is limited; the width is kept, so a drill of 400 by 500 gets a box of 400
 * by 240.
 */
const MAX_HEIGHT = 240;

/** Plays an older animation of the library. Its runtime script is loaded on first use. */
@Component({
  selector: 'app-converted-animation',
  host: {
    '[style.width.px]': 'size().width',
    '[style.height.px]': 'size().height',
    '[class.shape]': '!isRunning()',
    '(click)': 'clicker.emit(true)',
  },
  template: `<div #holder></div>`,
  styles: `
    :host {
      display: block;
      max-width: 100%;
      margin: 0 auto;
    }

    div {
      height: 100%;
    }
  `,
})
export class ConvertedAnimationComponent {
  readonly drill = input.required<IDrill>();
  readonly clicker = output<true>();
  readonly failed = output<void>();

  private readonly api = inject(ApiService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly holder = viewChild.required<ElementRef<HTMLElement>>('holder');
  /**
   * The size until the drill is read, equal to the fallbacks in `insertSVG`.
   */
  protected readonly size = signal({ width: 300, height: 200 });
  protected readonly isRunning = signal(false);

  constructor() {
    afterNextRender(() => void this.insertSVG());
  }

  private async insertSVG(): Promise<void> {
    const { baseDir = '', fileName = '', width, height } = this.drill();
    // Missing, zero or non-numeric sizes become NaN or 0 and so fall back to 300 and 200.
    this.size.set({
      width: Number(width) || 300,
      height: Math.min(Number(height) || 200, MAX_HEIGHT),
    });
    try {
      await this.api.loadScript('assets/runtime6.js', 'runtime6');
      // The path below adds its own slash, so "/lib/a" and "lib/a" both give "/lib/a/html5a/".
      const folder = baseDir.replace(/^\/+/, '');
      // Only spaces are encoded: "Pass 1" becomes "Pass%201.html".
      const path = `/${folder}/html5a/${fileName.replaceAll(' ', '%20')}.html?dec=none`;
      const page = this.api.getPage(path, {}, DAY, 'swiffyobject');
      const animation = readConverted(await firstValueFrom(page));
      // Thrown to reach the `catch` below, so an unreadable page is reported like a failed
      // download.
      if (!animation) throw new Error('The page holds no animation.');
      // The user may have left during the two waits; then no stage is started in a removed
      // element.
      if (this.destroyRef.destroyed) return;
      const { Stage } = loadedRuntime();
      new Stage(this.holder().nativeElement, animation).start();
      // Set after the start, so the host keeps its class `shape` until the animation runs, and
      // also if it fails.
      this.isRunning.set(true);
    } catch {
      this.failed.emit();
    }
  }
}
