import { inject, Service } from '@angular/core';
import type { LoadingOptions } from '@ionic/angular';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Covers the page while the user waits for something. */
@Service()
export class LoadingOverlayService {
  private readonly overlays = inject(LoadingController);

  /**
   * Starts the work without waiting for the overlay to appear, and returns without waiting for it
   * to fade.
   */
  async during<T>(
    work: () => Promise<T>,
    options: LoadingOptions = {},
    onLeave?: () => void,
  ): Promise<T> {
    const shown = this.show(options, onLeave).catch(() => undefined);
    try {
      return await work();
    } finally {
      void shown.then((overlay) => overlay?.dismiss());
    }
  }

  /**
   * Like `during`, but a step back or Escape ends the wait. Resolves to "left" then, and the result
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

  /** Fails if the overlay's code can't be loaded; the work goes on without it. */
  private async show(
    options: LoadingOptions,
    onLeave?: () => void,
  ): Promise<HTMLIonLoadingElement> {
    const overlay = await this.overlays.create(options);
    // A step back reaches the overlay as this key.
    overlay.addEventListener('keydown', ({ key }) => {
      if (key === 'Escape') onLeave?.();
    });
    await overlay.present();
    return overlay;
  }
}
