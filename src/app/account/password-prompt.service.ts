import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Asks the signed-in user for the password when the server needs it again. */
@Service()
export class PasswordPromptService {
  private readonly alerts = inject(AlertController);
  private readonly overlays = inject(LoadingController);

  /** Resolves to the typed password; empty if the user cancels. */
  async ask(userName: string): Promise<string> {
    await (await this.overlays.getTop())?.dismiss();
    const alert = await this.alerts.create({
      message: `Please enter password for ${userName}`,
      inputs: [{ name: 'password', type: 'password' }],
      buttons: [
        { text: 'Cancel', role: 'cancel' },
        { text: 'Login', role: 'submit' },
      ],
    });
    await alert.present();
    const { role, data } = await alert.onDidDismiss();
    return role === 'submit' ? (data?.values?.password ?? '') : '';
  }
}
