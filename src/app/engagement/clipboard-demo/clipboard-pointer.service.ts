import { inject, Service } from '@angular/core';
import type { IDrill } from '../../core/records/drill';
import { InteractionMenuService } from '../../drills/drill-page/page-menus.service';
import { findShown } from '../../ui/find-shown';
import type { AnchorEvent } from '../daily-prompts/anchor';
import { UserHistory } from '../user-history.service';

/** What the hand does, one after the other: its class and for how long it keeps it; ms. */
const STEPS: [className: string, ms: number][] = [
  ['', 500],
  ['pointer-transform', 1900],
  ['pointer-press', 100],
];

/** A hand that presses the interaction button; the menu then fills the clipboard by itself. */
@Service()
export class ClipboardPointer {
  private readonly history = inject(UserHistory);
  private readonly menus = inject(InteractionMenuService);

  /** Settles once the menu has closed again. */
  async demonstrate(sample: readonly IDrill[], anchor: AnchorEvent): Promise<void> {
    const drill = sample[sample.length - 1];
    const [button] = findShown(`.interaction-fab-${drill.practiceVariantId}`);
    const hand = document.createElement('span');
    hand.className = 'pointer-clip';
    button?.append(hand);
    try {
      for (const [className, ms] of STEPS) {
        if (className) hand.classList.add(className);
        if (className === 'pointer-press') button?.classList.add('interact-button-flash');
        if (!(await this.history.stays(ms))) return;
      }
    } finally {
      hand.remove();
      button?.classList.remove('interact-button-flash');
    }
    const menu = { drill, showOpenInCat: false, clipboardTutSample: [...sample] };
    await this.menus.open(anchor as Event, menu, false);
  }
}
