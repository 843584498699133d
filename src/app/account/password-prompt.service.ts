import { inject, Service } from '@angular/core';
import { LoadingController } from '@ionic/angular/loading-controller';
import { AlertService } from '../core/alert.service';

/** Asks the signed-in user for the password when the server needs it again. */
@Service()
export class PasswordPromptService {
  private readonly alerts = inject(AlertService);
  private readonly overlays = inject(LoadingController);

  /** Resolves to the typed password; empty if the user cancels. */
  async ask(userName: string, wasRefused = false): Promise<string> {
    await (await this.overlays.getTop())?.dismiss();
    const { data } = await this.alerts.open<{ password: string }>({
      ...(wasRefused && { header: 'Login failed, are your details correct?' }),
      message: `Please enter password for ${userName}`,
      inputs: [{ name: 'password', type: 'password' }],
      buttons: [{ text: 'Cancel', role: 'cancel' }, 'Login'],
    });
    return data?.password ?? '';
  }
}
