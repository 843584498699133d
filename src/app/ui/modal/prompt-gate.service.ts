import { inject, Service } from '@angular/core';
import { MenuController } from '@ionic/angular/menu-controller';
import { fieldInUse } from '../../core/focus/in-use';
import { isNarrow } from '../screen-width';
import { OverlayService } from './overlay.service';

/** How long what finds the gate shut waits until it tries again; ms. */
export const AGAIN = 30_000;

/**
 * The one way in for everything that opens by itself: one at a time, and only while nothing lies over
 * the page and nobody types. What finds the gate shut waits, or, where it belongs to the moment, has its
 * turn at the next occasion.
 */
@Service()
export class PromptGate {
  private readonly overlays = inject(OverlayService);
  private readonly menus = inject(MenuController);
  private isTaken = false;
  private isAwaited = false;

  /** Tries again until it has had its turn, or `mayGoOn`, which takes its time, says no. */
  async passLater(
    present: () => Promise<unknown>,
    mayGoOn: () => Promise<boolean>,
  ): Promise<boolean> {
    while (!(await this.pass(present))) if (!(await mayGoOn())) return false;
    return true;
  }

  /** The same, and whatever else wants to open waits. */
  async passFirst(
    present: () => Promise<unknown>,
    over: string,
    mayGoOn: () => Promise<boolean>,
  ): Promise<void> {
    this.isAwaited = true;
    try {
      while (!(await this.enter(present, over)) && (await mayGoOn()));
    } finally {
      this.isAwaited = false;
    }
  }

  /** `present` brings the prompt up and settles once it is closed. Tells whether it had its turn. */
  async pass(present: () => Promise<unknown>, over?: string): Promise<boolean> {
    return !this.isAwaited && this.enter(present, over);
  }

  private async enter(present: () => Promise<unknown>, over?: string): Promise<boolean> {
    if (this.isTaken) return false;
    this.isTaken = true;
    try {
      if (await this.isShut(over)) return false;
      await present();
      return true;
    } finally {
      this.isTaken = false;
    }
  }

  /** A dialog of the class `over` may stay open below the prompt. */
  private async isShut(over?: string): Promise<boolean> {
    // The panel at the right edge lies beside the page, except on a phone.
    if ((await this.menus.isOpen('start')) || (isNarrow() && (await this.menus.getOpen())))
      return true;
    const top = await this.overlays.top();
    return over && top?.classList.contains(over) ? false : !!top || !!fieldInUse();
  }
}
