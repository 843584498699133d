/*
 * Puts two kinds of alert on the screen through Ionic's controller, creating each one and then
 * presenting it. The restart warning appears on each call, while the lock-out notice is held back
 * by a flag once it has been requested. The flag stays set until forget() runs, so that call has
 * to come between two users for the second one's lock to be shown.
 */
import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '../../core/settings';

/** Tells everybody of a coming restart, and a locked-out user of the lock. */
@Service()
export class AnnouncementsService {
  private readonly alerts = inject(AlertController);
  private readonly texts = inject(TranslateService);
  private readonly support = inject(SETTINGS).feedbackRecipient;
  private lockOutShown = false;

  async warnOfRestart(time: string, duration?: string): Promise<void> {
    const text = (key: string) => this.texts.instant(`restartWarning.langres_admin_${key}`);
    // An empty duration counts as none: '' leads to the translated text, while '20 minutes' goes
    // into the English sentence.
    const effect = duration
      ? `The site will be unusable for around ${duration}.`
      : text('brieflyUnusable');
    const alert = await this.alerts.create({
      header: 'Kestrova',
      subHeader: `${text('scheduledUpdate')}... ${time}.`,
      message: `${effect}\n\n${text('beAware')}`,
      cssClass: 'normal-alert',
      buttons: [text('continue')],
    });
    await alert.present();
  }

  async showLockOut(): Promise<void> {
    if (this.lockOutShown) return;
    // Set before the first await, so that a second call made while the alert is still being
    // created returns early.
    this.lockOutShown = true;
    const alert = await this.alerts.create({
      header: 'Your account has been locked',
      message:
        "I'm sorry, but your account is currently locked. This is due to Kestrova having detected some inappropriate activity from your account.\n\n" +
        `Please contact Kestrova on ${this.support} for technical support.`,
      cssClass: 'lockUser',
      backdropDismiss: false,
    });
    await alert.present();
  }

  /** The next user's lock is told anew. */
  forget(): void {
    this.lockOutShown = false;
  }
}
