import { inject, Service, type Type } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { FabService } from '../fab.service';

type Dialog = Omit<ModalOptions, 'component'> & { component: Type<unknown> };

/** Dialogs over the page, and the floating menu that must not lie over them. */
@Service()
export class OverlayService {
  private readonly modals = inject(ModalController);
  private readonly fab = inject(FabService);

  async isModalOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  /** Resolves when no dialog is open; more may open while one waits. */
  async allClosed(): Promise<void> {
    for (let top; (top = await this.modals.getTop());) await top.onDidDismiss();
  }

  /** Opens a dialog without the floating menu over it; resolves with what it was closed with. */
  async open<Data = unknown>(dialog: Dialog): Promise<{ data?: Data; role?: string }> {
    this.fab.setVisilibility('hidden');
    try {
      const modal = await this.modals.create(dialog);
      await modal.present();
      return await modal.onDidDismiss<Data>();
    } finally {
      this.fab.setVisilibility('visible');
    }
  }
}
