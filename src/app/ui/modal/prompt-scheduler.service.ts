import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { focusedField } from '../../core/focus/in-use';
import { isNarrow } from '../screen-width';
import { OverlayService } from './overlay.service';

/** Time in ms after which a prompt that could not open tries again. */
export const AGAIN = 30_000;
/** Minimum time in ms between two prompts that ask the user for something. */
const REST = 300_000;

/**
 * Everything that opens by itself has to ask here first. It opens one prompt at a time, and only
 * while nothing covers the page and the user isn't typing. Otherwise the prompt waits, or is
 * skipped until its next occasion.
 */
@Service()
export class PromptScheduler {
  private readonly overlays = inject(OverlayService);
  private readonly menus = inject(MenuController);
  private isShowing = false;
  private isReserved = false;
  /** When the user last closed a prompt that asked for something; epoch ms. */
  private askedAt = 0;

  /**
   * Tries again until the prompt was shown. `mayGoOn` waits between two tries, and resolves to
   * false to give up.
   */
  async showLater(
    present: () => Promise<unknown>,
    mayGoOn: () => Promise<boolean>,
  ): Promise<boolean> {
    while (!(await this.show(present))) if (!(await mayGoOn())) return false;
    return true;
  }

  /**
   * Like `showLater`, for prompts that ask the user for something, such as a rating. After one of
   * them, the others wait some minutes.
   */
  async askLater(present: () => Promise<unknown>, mayGoOn: () => Promise<boolean>): Promise<void> {
    const ask = async () => {
      await present();
      this.askedAt = Date.now();
    };
    const mayAsk = () => Date.now() - this.askedAt > REST;
    while (!(mayAsk() && (await this.show(ask)))) if (!(await mayGoOn())) return;
  }

  /** Like `showLater`, but no other prompt opens meanwhile. */
  async showFirst(
    present: () => Promise<unknown>,
    over: string,
    mayGoOn: () => Promise<boolean>,
  ): Promise<void> {
    this.isReserved = true;
    try {
      while (!(await this.tryToShow(present, over)) && (await mayGoOn()));
    } finally {
      this.isReserved = false;
    }
  }

  /**
   * Shows a prompt if the page is free; `present` must resolve when the prompt is closed. Resolves
   * to whether it was shown.
   */
  async show(present: () => Promise<unknown>, over?: string): Promise<boolean> {
    return !this.isReserved && this.tryToShow(present, over);
  }

  private async tryToShow(present: () => Promise<unknown>, over?: string): Promise<boolean> {
    if (this.isShowing) return false;
    this.isShowing = true;
    try {
      if (await this.isBlocked(over)) return false;
      await present();
      return true;
    } finally {
      this.isShowing = false;
    }
  }

  /** Whether no prompt may open now. A dialog with the class `over` doesn't count. */
  private async isBlocked(over?: string): Promise<boolean> {
    // The panel at the right edge is beside the page, except on phones, where it covers it.
    if ((await this.menus.isOpen('start')) || (isNarrow() && (await this.menus.getOpen())))
      return true;
    const top = await this.overlays.top();
    return over && top?.classList.contains(over) ? false : !!top || !!focusedField();
  }
}
