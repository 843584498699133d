import { inject, Service } from '@angular/core';
import type { ToastOptions } from '@ionic/angular';
import { ToastController } from '@ionic/angular/toast-controller';

type Position = 'top' | 'middle' | 'bottom';

/** Short messages. In a narrow window they appear at the top, where thumbs don't cover them. */
@Service()
export class ToastService {
  private readonly toasts = inject(ToastController);
  private shown: Promise<HTMLIonToastElement> | undefined;
  /** Ids of the offers that have not been withdrawn. */
  private readonly offers = new Set<string>();

  async presentToast(
    message: string,
    header?: string,
    position = defaultPosition(),
    duration = 2000,
  ): Promise<void> {
    const toast = await this.toasts.create({ header, message, duration, position });
    // Several parts of a page may fail at once.
    const isSame = (other: HTMLIonToastElement) =>
      other !== toast && other.message === message && other.header === header;
    if ([...document.querySelectorAll('ion-toast')].some(isSame)) return toast.remove();
    // Two messages would cover each other.
    void this.shown?.then((former) => former.dismiss());
    this.shown = toast.present().then(() => toast);
  }

  /** Closes a short message at once, because the user needs what it covers. */
  hide(): void {
    void this.shown?.then((toast) => toast.dismiss());
  }

  /** Shows at the top of the page that something was saved. */
  async presentSuccess(message: string, duration = 3000): Promise<void> {
    await (await this.toasts.create(success(message, duration))).present();
  }

  /** The same, just before the page reloads. */
  presentFarewell(message: string): Promise<void> {
    return this.presentLasting(success(message, 3000));
  }

  /** Shows a message, and shows it again if the page reloads before it has closed. */
  async presentLasting(options: ToastOptions): Promise<void> {
    store(JSON.stringify(options));
    const toast = await this.toasts.create({ position: defaultPosition(), ...options });
    await toast.present();
    void toast.onDidDismiss().then(() => store(''));
  }

  presentStored(): void {
    const stored = readStored();
    if (stored) void this.presentLasting(JSON.parse(stored));
  }

  /**
   * Resolves when the message is closed. A dismissible one without a duration stays until its
   * button is pressed.
   */
  async presentToastWithOptions(
    message: string,
    header = '',
    position?: Position,
    duration?: number,
    dismissible = true,
    color?: string,
    id?: string,
    button = 'Ok',
  ): Promise<unknown> {
    const toast = await this.toasts.create({
      header,
      message,
      position: position ?? defaultPosition(),
      duration: duration ?? (dismissible ? undefined : 2000),
      buttons: [{ text: button, role: 'cancel' }],
      animated: true,
      keyboardClose: true,
      translucent: !color,
      color,
      ...(id && { id }),
    });
    await toast.present();
    return toast.onDidDismiss();
  }

  /** Offers an action; resolves to whether the user accepts it. */
  async offer(message: string, header: string, offered: string, id: string): Promise<boolean> {
    this.offers.add(id);
    const toast = await this.toasts.create({
      header,
      message,
      position: defaultPosition(),
      buttons: [
        { text: offered, role: 'selected' },
        { text: 'Ok', role: 'cancel' },
      ],
      id,
    });
    if (!this.offers.has(id)) {
      toast.remove();
      return false;
    }
    await toast.present();
    return (await toast.onDidDismiss()).role === 'selected';
  }

  /** Closes the message with this id, or stops it if it is about to appear. */
  takeBack(id: string): void {
    this.offers.delete(id);
    void document.querySelector<HTMLIonToastElement>(`ion-toast#${id}`)?.dismiss();
  }
}

const success = (message: string, duration: number): ToastOptions => ({
  message,
  duration,
  position: 'top',
  cssClass: 'success-toast',
});

const STORAGE_KEY = 'toast';

function readStored(): string | null {
  try {
    return sessionStorage.getItem(STORAGE_KEY);
  } catch {
    return null;
  }
}

function store(toast: string): void {
  try {
    sessionStorage.setItem(STORAGE_KEY, toast);
  } catch {
    // Without storage, the message ends with its page.
  }
}

function defaultPosition(): Position {
  return innerWidth < 568 ? 'top' : 'bottom';
}
