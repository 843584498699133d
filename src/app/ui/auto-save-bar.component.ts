import { Component, DestroyRef, inject, input, output, signal } from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { AlertService } from '../core/alert.service';
import type { AutoSave } from './auto-save';
import { takeMenuPlace } from './menu-place';
import { closeByStepBack } from './open-parts';

/**
 * Bar above texts that save themselves: shows whether they are saved, and has a button that closes
 * the editor.
 */
@Component({
  selector: 'app-auto-save-bar',
  imports: [IonSpinner],
  host: { '(window:beforeunload)': 'holdWindow($event)' },
  template: `
    <p role="status" [class.problem]="saver().failed()">
      @if (saver().saving()) {
        <ion-spinner aria-label="Saving" />
      } @else if (saver().failed()) {
        {{ saver().isUnsure() ? 'We could not confirm that this was saved.' : 'Not saved yet.' }}
        We’ll try again after your next change, or when you press “Close”.
      }
    </p>
    <button type="button" class="wide-button main" [disabled]="isClosing()" (click)="close()">
      Close
    </button>
  `,
  styles: `
    :host {
      display: flex;
      min-height: var(--target);
      align-items: center;
      justify-content: space-between;
      gap: var(--space-4);
    }

    .wide-button {
      width: auto;
      min-height: var(--target);
      flex: none;
      padding: 0 var(--space-6);
    }

    .problem {
      color: var(--bad);
      font-size: var(--text-s);
    }
  `,
})
export class AutoSaveBarComponent {
  readonly saver = input.required<AutoSave<object>>();
  /** Emits when everything is saved, or when the user chose to leave without saving. */
  readonly closed = output();

  private readonly alerts = inject(AlertService);
  protected readonly isClosing = signal(false);

  constructor() {
    takeMenuPlace();
    closeByStepBack(
      () => true,
      () => void this.close(),
    );
    // Also save when something else removes the editor, such as the viewer's next slide.
    inject(DestroyRef).onDestroy(() => void this.saver().flush());
  }

  /** Makes the browser ask before it closes a page with unsaved changes. */
  protected holdWindow(event: Event): void {
    if (this.saver().isUnsaved) event.preventDefault();
  }

  protected async close(): Promise<void> {
    if (this.isClosing()) return;
    this.isClosing.set(true);
    const isSaved = await this.saver().flush();
    this.isClosing.set(false);
    if (!isSaved) {
      const question = this.saver().isUnsure()
        ? 'We could not confirm that your last changes were saved. Leave all the same?'
        : 'Your last changes could not be saved. Leave without them?';
      if (!(await this.alerts.confirm(question, 'Not saved', 'Leave', 'Stay'))) return;
      this.saver().discard();
    }
    this.closed.emit();
  }
}
