/*
 * Shows whether the user watches a question, and changes that on a click. The state is computed
 * from the user's record and never set here, so a failed request leaves the label as it was.
 * Starting goes through a dialog that sends the request itself. Stopping is sent from here, with a
 * spinner in place of the button and an alert if it fails.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { injectUser } from '../../../account/signed-in';
import { AlertService } from '../../../core/alert.service';
import { failureMessage } from '../../../core/http/send-and-confirm';
import { IconComponent } from '../../../ui/icon/icon.component';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { WatchModalComponent } from './watch-modal.component';
import { WatchService } from './watch.service';

/** Button to get notifications of new answers to a question, or to stop them. */
@Component({
  selector: 'app-watch-button',
  imports: [IconComponent, IonSpinner],
  template: `
    @if (busy()) {
      <ion-spinner aria-label="Please wait" />
    } @else {
      <button
        type="button"
        [class.on]="isWatching()"
        [attr.aria-label]="(isWatching() ? 'Watching' : 'Watch') + ' this question'"
        (click)="toggle()"
      >
        <app-icon [name]="isWatching() ? 'far-eye' : 'far-eye-slash'" />
        {{ isWatching() ? 'Watching' : 'Watch' }}
      </button>
    }
  `,
  styles: `
    :host {
      display: grid;
      min-width: 108px;
      min-height: var(--target);
      place-items: center end;
    }

    button {
      display: inline-flex;
      min-height: var(--target);
      align-items: center;
      padding: 0 var(--space-3);
      border: 1px solid var(--line-strong);
      border-radius: var(--pill);
      background: var(--card);
      color: var(--ink);
      gap: var(--space-2);

      &.on {
        border-color: var(--brand-text);
        background: var(--brand-soft);
        color: var(--brand-text);
      }
    }
  `,
})
export class WatchButtonComponent {
  private readonly alerts = inject(AlertService);
  private readonly overlays = inject(OverlayService);
  private readonly watching = inject(WatchService);
  private readonly user = injectUser();

  readonly threadId = input.required<number>();

  protected readonly busy = signal(false);
  /**
   * A user record without a list counts as not watching. The result follows both the record and
   * the thread id.
   */
  protected readonly isWatching = computed(
    () => !!this.user().watchedThreads?.includes(this.threadId()),
  );

  protected async toggle(): Promise<void> {
    if (!this.isWatching()) {
      // The dialog's result isn't used, because the label depends on the user's record alone.
      await this.overlays.open({
        component: WatchModalComponent,
        componentProps: { threadId: this.threadId() },
        cssClass: 'watch-modal',
      });
      return;
    }
    // The spinner replaces the button, so a second click can't send the request again.
    this.busy.set(true);
    try {
      await this.watching.stop(this.threadId());
    } catch (error) {
      const refused = 'There was an error when removing this answer from your watch list';
      const text = failureMessage(error, refused, 'this answer has left your watch list');
      // Not awaited, so the button comes back without waiting for the user to dismiss the message.
      void this.alerts.say(text, 'Remove Watch Failed');
    } finally {
      this.busy.set(false);
    }
  }
}
