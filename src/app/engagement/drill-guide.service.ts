/*
 * Passes the moments at which a drill is opened and has arrived on to the services for tutorials,
 * bubbles, demonstrations and counting. The tutorial and the demonstration are started without
 * waiting for them.
 */
import { inject, Service } from '@angular/core';
import { GeneralUtilsService } from '../core/general-utils.service';
import type { IDrill } from '../core/records/drill';
import { anchorAt } from '../ui/modal/anchor';
import { ClipboardTutService } from './clipboard-demo/clipboard-tut.service';
import { CounterService } from './counter.service';
import { ToolTipService } from './daily-prompts/tool-tip.service';
import { OnboardingService } from './onboarding.service';

/** The newsfeed's tutorial is shown within this time after the swipe hint (ms). */
const AFTER_HINT = 360_000;

/** Starts the hints, tutorials and demonstrations that are due when the user opens a drill. */
@Service()
export class DrillGuide {
  private readonly counter = inject(CounterService);
  private readonly demonstration = inject(ClipboardTutService);
  private readonly general = inject(GeneralUtilsService);
  private readonly toolTips = inject(ToolTipService);
  private readonly tutorials = inject(OnboardingService);

  opened(button: Element | undefined, fromNewsfeed: boolean): void {
    // The limit is six minutes and is exclusive: a hint from five minutes ago counts, one from
    // exactly six minutes ago doesn't.
    const wasHinted = Date.now() - this.general.lastSwipeGestureReminder < AFTER_HINT;
    if (fromNewsfeed && wasHinted) void this.tutorials.checkForTutorial('newsfeed');
    if (button) this.toolTips.startDrillToolTipCheck(anchorAt(button));
  }

  arrived(drill: IDrill, button: Element | undefined, fromRelated: boolean): void {
    // Without a button, the drill isn't counted either. With `fromRelated`, the demonstration is
    // skipped but the drill still counts.
    if (!button) return;
    if (!fromRelated) void this.demonstration.checkIfUsed(drill, anchorAt(button));
    this.counter.countingDrills();
  }
}
