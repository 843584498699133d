/*
 * Starting shows a countdown that ticks once a second and then closes the dialog with 'start'.
 * ClipboardTutService plays the demonstration only for that result, so closing in another way
 * skips it.
 */
import { Component, DestroyRef, inject, signal } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** Offers a demonstration of the clipboard and counts down to its start. */
@Component({
  selector: 'app-clipboard-tut-modal',
  imports: [IconComponent],
  templateUrl: './clipboard-tut-modal.component.html',
  styleUrl: './clipboard-tut-modal.component.scss',
  host: { '(document:keydown.escape)': 'close()' },
})
export class ClipboardTutModalComponent {
  protected readonly close = injectClose<'start'>();
  protected readonly showCountDown = signal(false);
  protected readonly timeLeft = signal(3);
  private timer: ReturnType<typeof setInterval> | undefined;

  constructor() {
    // Ends a countdown that is still running when the dialog is closed early, or it would go on to
    // call `close` again.
    inject(DestroyRef).onDestroy(() => clearInterval(this.timer));
  }

  protected start(): void {
    // A second press would start another interval, doubling the speed and losing the first one's
    // handle.
    if (this.timer) return;
    this.showCountDown.set(true);
    this.timer = setInterval(() => this.count(), 1000);
  }

  private count(): void {
    this.timeLeft.update((seconds) => seconds - 1);
    // The ticks give 2, 1 and 0, so the dialog closes three seconds after the press.
    if (this.timeLeft() > 0) return;
    clearInterval(this.timer);
    void this.close('start');
  }
}
