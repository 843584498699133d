import { inject, Service } from '@angular/core';
import type { LoadingOptions } from '@ionic/angular';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Covers the page while the user waits for something. */
@Service()
export class LoadingOverlayService {
  private readonly overlays = inject(LoadingController);

  /**
   * Starts the work and returns its result, without waiting for the overlay to appear or fade.
   * `onLeave` is called on Back or Escape.
   */
  during<T>(
    work: () => Promise<T>,
    options: LoadingOptions = {},
    onLeave?: () => void,
  ): Promise<T> {
    const result = work();
    // If the overlay's code can't be loaded, the work goes on without it.
    this.cover(result, options, onLeave).catch(() => undefined);
    return result;
  }

  /**
   * Like `during`, but Back or Escape ends the wait. Resolves to "left" then, and the result
   * of the work is ignored. A tap doesn't end it, because it may be the second one of a double tap.
   */
  duringUnlessLeft<T>(work: () => Promise<T>): Promise<T | 'left'> {
    let leave: (answer: 'left') => void;
    const left = new Promise<'left'>((resolve) => (leave = resolve));
    return this.during(
      () => Promise.race([work(), left]),
      {},
      () => leave('left'),
    );
  }

  private async cover(
    work: Promise<unknown>,
    options: LoadingOptions,
    onLeave?: () => void,
  ): Promise<void> {
    let isDone = false;
    const end = () => void (isDone = true);
    const done = work.then(end, end);
    const overlay = await this.overlays.create(options);
    if (isDone) return overlay.remove();
    // The overlay also gets this key when the user presses Back.
    overlay.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') onLeave?.();
    });
    // The user may already be typing in what the work has opened while the overlay still appears.
    void done.then(() => (overlay.keyboardClose = false));
    await overlay.present();
    await done;
    await overlay.dismiss();
  }
}
