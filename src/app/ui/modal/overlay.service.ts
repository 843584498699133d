import { inject, Service, type Type } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { ModalController } from '@ionic/angular/modal-controller';
import { PopoverController } from '@ionic/angular/popover-controller';
import { pause } from '../../core/pause';
import { fieldInUse } from '../../core/focus/in-use';
import type { AnchorEvent } from './anchor';

type Dialog = Omit<ModalOptions, 'component'> & { component: Type<unknown> };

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
   * Opens a dialog. Resolves with what it is closed with, as soon as it begins to leave: what follows
   * doesn't wait for its way out.
   */
  async open<Data = unknown>(dialog: Dialog): Promise<{ data?: Data; role?: string }> {
    const modal = await this.modals.create(dialog);
    await modal.present();
    return modal.onWillDismiss<Data>();
  }

  /** The same for a menu beside what was pressed: the choice, or nothing when somebody presses elsewhere. */
  async choose<Choice>(
    event: AnchorEvent,
    component: Type<unknown>,
    componentProps: object = {},
    label = 'Options for staff',
  ): Promise<Choice | undefined> {
    const menu = await this.popovers.create({
      component,
      componentProps,
      event: event as Event,
      mode: 'ios',
      cssClass: 'sessionOptions',
      htmlAttributes: { 'aria-label': label },
    });
    await menu.present();
    return (await menu.onWillDismiss<Choice>()).data;
  }
}
