import { inject, Service } from '@angular/core';
import { ToastController } from '@ionic/angular/toast-controller';
import { TranslateService } from '@ngx-translate/core';

const SHOWN_FOR_MS = 5000;
const TEXTS = 10;

/**
 * Asks the user to wait while the live server recovers: one toast at a time, in one of ten
 * wordings.
 */
@Service()
export class ConflictWithRecoveryService {
  private readonly toasts = inject(ToastController);
  private readonly texts = inject(TranslateService);
  private showing = false;

  wsReport(frame: { responseBody?: unknown }, silent = false): void {
    console.log('conflict with recovery', String(frame.responseBody).slice(0, 99));
    if (this.showing || silent) return;
    this.showing = true;
    void this.show();
  }

  private async show(): Promise<void> {
    const toast = await this.toasts.create({
      message: this.texts.instant(`recoveryConflict.${Math.floor(Math.random() * TEXTS)}`),
      position: 'middle',
      buttons: [{ text: 'Ok', role: 'cancel' }],
    });
    setTimeout(() => {
      this.showing = false;
      toast.dismiss().catch(() => undefined);
    }, SHOWN_FOR_MS);
    await toast.present();
  }
}
