import { inject, Service } from '@angular/core';
import type { LoadingOptions } from '@ionic/angular';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Covers the page while something runs that the user waits for. */
@Service()
export class LoadingOverlayService {
  private readonly overlays = inject(LoadingController);

  /** Runs the work at once, whatever the overlay takes to appear; nobody waits until it has faded. */
  async during<T>(work: () => Promise<T>, options: LoadingOptions = {}): Promise<T> {
    const shown = this.show(options).catch(() => undefined);
    try {
      return await work();
    } finally {
      void shown.then((overlay) => overlay?.dismiss());
    }
  }

  /** Without a line its code may be missing; the work goes on all the same. */
  private async show(options: LoadingOptions): Promise<HTMLIonLoadingElement> {
    const overlay = await this.overlays.create(options);
    await overlay.present();
    return overlay;
  }
}
