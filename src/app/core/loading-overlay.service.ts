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
  async during<T>(work: () => Promise<T>, options: LoadingOptions = {}): Promise<T> {
    const shown = this.show(options).catch(() => undefined);
    try {
      return await work();
    } finally {
      void shown.then((overlay) => overlay?.dismiss());
    }
  }

  /** Fails if the overlay's code can't be loaded; the work goes on without it. */
  private async show(options: LoadingOptions): Promise<HTMLIonLoadingElement> {
    const overlay = await this.overlays.create(options);
    await overlay.present();
    return overlay;
  }
}
