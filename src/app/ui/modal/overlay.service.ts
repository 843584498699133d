import { inject, Service, type Type } from '@angular/core';
import type { ModalOptions, PopoverOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { pause } from '../../core/pause';
import { fieldInUse } from '../../core/focus/in-use';
import type { AnchorEvent } from './anchor';

type Dialog = Omit<ModalOptions & Pick<PopoverOptions, 'translucent'>, 'component'> & {
  component: Type<unknown>;
};

/** How often it is looked whether the page is free again; ms. */
const LOOK = 250;

/** Dialogs over the page. */
@Service()
export class OverlayService {
  private readonly modals = inject(ModalController);
  private readonly popovers = inject(PopoverController);

  async isModalOpen(): Promise<boolean> {
    return !!(await this.modals.getTop());
  }

  /** The dialog, or else the popover, that lies over everything else. */
  async top(): Promise<HTMLIonModalElement | HTMLIonPopoverElement | undefined> {
    return (await this.modals.getTop()) ?? (await this.popovers.getTop());
  }

  /** Whether something lies over the page, or the user types: nothing may open by itself then. */
  async isBusy(): Promise<boolean> {
    return !!fieldInUse() || !!(await this.top());
  }

  /**
   * Resolves when nothing lies over the page and the user doesn't type. It looks now and then: a layer
   * on its way out tells nobody any more that it goes.
   */
  async whenFree(): Promise<void> {
    while (await this.isBusy()) await pause(LOOK);
  }

  /** Closes the dialog of that class, if it is open, with everything that lies over it. */
  async closeDownTo(cssClass: string): Promise<void> {
    const dialog = document.querySelector(`ion-modal.${cssClass}`);
    while (dialog?.isConnected) {
      const top = await this.modals.getTop();
      if (!(await top?.dismiss())) return;
    }
  }

  /**
   * Opens a dialog, or a menu beside what was pressed if that is named. Resolves with what it is closed
   * with, as soon as it begins to leave: what follows doesn't wait for its way out.
   */
  async open<Data = unknown>(
    dialog: Dialog,
    beside?: AnchorEvent,
  ): Promise<{ data?: Data; role?: string }> {
    const overlay = beside
      ? await this.popovers.create({ ...dialog, event: beside as Event } as PopoverOptions)
      : await this.modals.create(dialog);
    await overlay.present();
    return overlay.onWillDismiss<Data>();
  }

  /** The choice in a menu of options, or nothing when somebody presses elsewhere. */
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
