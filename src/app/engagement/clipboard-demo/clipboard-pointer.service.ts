import { inject, Service } from '@angular/core';
import { ClipboardService } from '../../clipboard/clipboard.service';
import { AnalyticsService } from '../../core/analytics.service';
import type { IDrill } from '../../core/records/drill';
import { InteractionMenuService } from '../../item/interaction/interaction-menu.service';
import { type AnchorEvent, isInSight } from '../../ui/modal/anchor';
import { UserHistory } from '../user-history.service';

/** Steps of the hand's animation: the class to add, and how long the step takes in ms. */
const STEPS: [className: string, ms: number][] = [
  ['', 500],
  ['pointer-transform', 1900],
  ['pointer-press', 100],
];

/** How long the pressed button flashes, in ms. */
const FLASH = 500;

/** Time between two drills, so that the user can follow (ms). */
const BETWEEN = 1250;

/** Doesn't wait, so that the menu opens while the button still flashes. */
function flash(button: HTMLElement | undefined): void {
  button?.classList.add('interact-button-flash');
  setTimeout(() => button?.classList.remove('interact-button-flash'), FLASH);
}

/**
 * Plays the clipboard's demonstration: a hand presses the interaction button, the menu highlights
 * its clipboard button, and the clipboard fills.
 */
@Service()
export class ClipboardPointer {
  private readonly analytics = inject(AnalyticsService);
  private readonly clipboard = inject(ClipboardService);
  private readonly userHistory = inject(UserHistory);
  private readonly menus = inject(InteractionMenuService);

  /** Resolves to true after the menu has closed, or to false if the user has signed out. */
  async demonstrate(sample: readonly IDrill[], anchor: AnchorEvent): Promise<boolean> {
    const drill = sample[sample.length - 1];
    if (!(await this.press(anchor))) return false;
    this.analytics.logEvent('shown_clipboard_runthrough');
    const menu = { drill, showOpenInCat: false, clipboardTutSample: sample };
    await this.menus.open(anchor as Event, menu, false);
    return this.userHistory.waitWhileSignedIn(0);
  }

  /**
   * Shows the hand, unless the button is out of view. Resolves to false if the user has signed out.
   */
  private async press(anchor: AnchorEvent): Promise<boolean> {
    const button = isInSight(anchor) ? (anchor.target as HTMLElement) : undefined;
    const hand = document.createElement('span');
    hand.className = 'pointer-clip';
    button?.append(hand);
    try {
      for (const [className, ms] of STEPS) {
        if (className) hand.classList.add(className);
        if (className === 'pointer-press') flash(button);
        if (!(await this.userHistory.waitWhileSignedIn(ms))) return false;
      }
      return true;
    } finally {
      hand.remove();
    }
  }

  async fill(sample: readonly IDrill[]): Promise<void> {
    for (const drill of sample) {
      void this.clipboard.addDrillToClipboard(drill);
      if (!(await this.userHistory.waitWhileSignedIn(BETWEEN))) return;
    }
  }
}
