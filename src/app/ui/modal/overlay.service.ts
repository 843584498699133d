import { inject, Service, type Type } from '@angular/core';
import type { ModalOptions, PopoverOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { focusedField } from '../../core/focus/in-use';
import { sleep } from '../../core/timing';
import type { AnchorEvent } from './anchor';

type Dialog = Omit<ModalOptions & Pick<PopoverOptions, 'translucent'>, 'component'> & {
  component: Type<unknown>;
};

interface Opened<Data> {
  closed: Promise<{ data?: Data; role?: string }>;
}

/** Time in ms between two checks whether the page is free. */
const LOOK = 250;

/** Opens and closes dialogs and menus. */
@Service()
export class OverlayService {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);
  /** Dialogs that are not completely open yet, by their component. */
  private readonly opening = new Map<unknown, Promise<Opened<unknown>>>();

  /** Returns the topmost dialog, or the topmost popover if no dialog is open. */
  async top(): Promise<HTMLIonModalElement | HTMLIonPopoverElement | undefined> {
    return (await this.modals.getTop()) ?? (await this.popovers.getTop());
  }

  /** Whether something covers the page or the user is typing. Nothing may open by itself then. */
  async isBusy(): Promise<boolean> {
    return !!focusedField() || !!(await this.top());
  }

  /**
   * Resolves when nothing covers the page and the user isn't typing. Checks repeatedly, because a
   * dialog that is already closing sends no more events.
   */
  async whenFree(): Promise<void> {
    while (await this.isBusy()) await sleep(LOOK);
  }

  /** Closes the dialog with this class, if it is open, and everything above it. */
  async closeDownTo(cssClass: string): Promise<void> {
    const dialog = document.querySelector(`ion-modal.${cssClass}`);
    while (dialog?.isConnected) {
      const top = await this.modals.getTop();
      if (!(await top?.dismiss())) return;
    }
  }

  /**
   * Opens a dialog; with `beside`, a menu at that element. Resolves with the result as soon as the
   * dialog begins to close, so that the next step doesn't wait for the animation.
   *
   * On a slow line, users press again while the dialog's code is loading. The second press opens
   * nothing, and has no result.
   */
  async open<Data = unknown>(
    dialog: Dialog,
    beside?: AnchorEvent,
  ): Promise<{ data?: Data; role?: string }> {
    // Messages open by themselves, and several may do so at once.
    const key = dialog.cssClass?.includes('glimpse') ? dialog : dialog.component;
    const first = this.opening.get(key);
    if (first) {
      const { closed } = await first;
      await closed;
      return {};
    }
    const opening = this.present<Data>(dialog, beside).finally(() => this.opening.delete(key));
    this.opening.set(key, opening);
    return (await opening).closed;
  }

  private async present<Data>(dialog: Dialog, beside?: AnchorEvent): Promise<Opened<Data>> {
    const overlay = beside
      ? await this.popovers.create({ ...dialog, event: beside as Event } as PopoverOptions)
      : await this.modals.create(dialog);
    // The user may choose something before the dialog is completely open.
    const closed = overlay.onWillDismiss<Data>();
    await overlay.present();
    return { closed };
  }

  /**
   * Shows a menu of options. Resolves to the user's choice, or to nothing if they press elsewhere.
   */
  async choose<Choice>(
    event: AnchorEvent,
    component: Type<unknown>,
    componentProps: object = {},
    label = 'Options for staff',
  ): Promise<Choice | undefined> {
    const htmlAttributes = { 'aria-label': label };
    const menu = {
      ...{ component, componentProps, cssClass: 'sessionOptions', htmlAttributes },
      ...(event.isUnasked && { focusTrap: false, keyboardClose: false }),
    };
    return (await this.open<Choice>(menu, event)).data;
  }
}
