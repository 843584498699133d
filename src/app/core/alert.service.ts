import { inject, Service } from '@angular/core';
import type { AlertButton, AlertOptions } from '@ionic/angular';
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

  /**
   * Opens an alert. Resolves as soon as it begins to close, to the role of the pressed button and to
   * what the user has entered: an object with the names of the fields, or the chosen value. "Cancel"
   * and a press beside the alert give no data. `prepare` gets the alert before it appears.
   */
  async open<Data = unknown>(
    options: AlertOptions,
    prepare?: (alert: HTMLIonAlertElement) => void,
  ): Promise<{ data?: Data; role?: string }> {
    const alert = await this.alerts.create(options);
    prepare?.(alert);
    // Listen before it appears, because a quick answer comes while it is still opening.
    const answer = alert.onWillDismiss<{ values?: Data }>();
    await alert.present();
    const { data, role } = await answer;
    return { data: role === 'cancel' ? undefined : data?.values, role };
  }

  /** Resolves when the alert is on the screen; its button only closes it. */
  async say(message: string, header?: string, button: string | AlertButton = 'OK'): Promise<void> {
    const alert = await this.alerts.create({ message, header, buttons: [button] });
    await alert.present();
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
    const buttons = [
      { text: no, role: 'cancel' },
      { text: yes, role: 'confirm' },
    ];
    try {
      return (await this.open({ message, header, buttons })).role === 'confirm';
    } finally {
      this.asked.delete(message);
    }
  }

  /**
   * Resolves to the value of the pressed button; undefined if the alert is closed in any other way.
   */
  async choose<T>(message: string, choices: [text: string, value: T][]): Promise<T | undefined> {
    const buttons = choices.map(([text], index) => ({ text, role: `choice ${index}` }));
    const { role } = await this.open({ message, buttons });
    return choices[buttons.findIndex((button) => button.role === role)]?.[1];
  }

  /**
   * Says that the browser has blocked a window, and offers to open it. Browsers only open one while
   * they handle a press, so `open` is called at once. Resolves to whether the user wants it.
   */
  async offerWindow(open: () => void): Promise<boolean> {
    const buttons = [
      { text: 'Cancel', role: 'cancel' },
      { text: 'Open', role: 'open', handler: () => open() },
    ];
    const message = 'Your browser has blocked a new window.';
    return (await this.open({ message, buttons })).role === 'open';
  }
}
