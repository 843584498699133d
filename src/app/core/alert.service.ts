import { inject, Service } from '@angular/core';
import type { AlertButton } from '@ionic/angular';
import { AlertController } from '@ionic/angular/alert-controller';

/**
 * Messages and questions that stay until the user answers. Line breaks are shown, markup isn't
 * rendered.
 */
@Service()
export class AlertService {
  private readonly alerts = inject(AlertController);
  /** Questions that are open or about to open. */
  private readonly asked = new Set<string>();

  /** Resolves when the alert is on the screen; its button only closes it. */
  async say(message: string, header?: string, button: string | AlertButton = 'OK'): Promise<void> {
    await this.ask(message, header, [button]);
  }

  /**
   * Resolves to whether the user agrees. Closing the alert in any other way means no, and so does a
   * second call while the same question is open.
   */
  async confirm(
    message: string,
    header: string | undefined,
    yes = 'Okay',
    no = 'Cancel',
  ): Promise<boolean> {
    if (this.asked.has(message)) return false;
    this.asked.add(message);
    try {
      const alert = await this.ask(message, header, [
        { text: no, role: 'cancel' },
        { text: yes, role: 'confirm' },
      ]);
      return (await alert.onDidDismiss()).role === 'confirm';
    } finally {
      this.asked.delete(message);
    }
  }

  /**
   * Resolves to the value of the pressed button; undefined if the alert is closed in any other way.
   */
  async choose<T>(question: string, choices: [text: string, value: T][]): Promise<T | undefined> {
    const buttons = choices.map(([text, value]) => ({
      text,
      handler: () => void (chosen = value),
    }));
    let chosen: T | undefined;
    const alert = await this.ask(question, undefined, buttons);
    await alert.onDidDismiss();
    return chosen;
  }

  /**
   * Says that the browser has blocked a window, and offers to open it. Browsers only open one while
   * they handle a press, so `open` is called at once. Resolves to whether the user wants it.
   */
  async offerWindow(open: () => void): Promise<boolean> {
    const alert = await this.ask('Your browser has blocked a new window.', undefined, [
      { text: 'Cancel', role: 'cancel' },
      { text: 'Open', role: 'open', handler: () => open() },
    ]);
    return (await alert.onDidDismiss()).role === 'open';
  }

  async ask(
    message: string,
    header: string | undefined,
    buttons: (string | AlertButton)[],
  ): Promise<HTMLIonAlertElement> {
    const alert = await this.alerts.create({ header, message, buttons });
    await alert.present();
    return alert;
  }
}
