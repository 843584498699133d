import { inject, Service } from '@angular/core';
import { AlertController } from '@ionic/angular/alert-controller';
import { LoadingController } from '@ionic/angular/loading-controller';

/** Asks for the password of the signed-in user, where the server wants it again. */
@Service()
export class PasswordPromptService {
  private readonly alerts = inject(AlertController);
  private readonly overlays = inject(LoadingController);

  /** Resolves with what was typed; cancelling gives an empty text. */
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
