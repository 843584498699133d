import {
  afterNextRender,
  Component,
  DestroyRef,
  effect,
  ElementRef,
  inject,
  Injector,
  input,
  output,
  signal,
} from '@angular/core';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { AlertService } from '../core/alert.service';
import type { AutoSave, Obstacle } from './auto-save';
import { hideFloatingMenu } from './menu-place';
import { closeOnBack } from './open-parts';

const LATER = 'We’ll try again after your next change, or when you press “Close”.';
const GONE = 'This was deleted, or is no longer shared with you';

/** For each obstacle: the bar's message, and the question before the editor closes. */
const MESSAGES: Record<Obstacle, [message: string, question: string]> = {
  refused: [`Not saved yet. ${LATER}`, 'Your last changes could not be saved. Leave without them?'],
  unsure: [
    `We could not confirm that this was saved. ${LATER}`,
    'We could not confirm that your last changes were saved. Leave all the same?',
  ],
  unread: [
    `Not saved yet. ${LATER}`,
    'Your last changes could not be saved yet. They stay on this device, and will be saved when you open this again. Leave now?',
  ],
  deleted: [
    `${GONE}, so your changes can’t be saved.`,
    `${GONE}. Leave without your last changes?`,
  ],
  choice: [
    'Not saved: a text was changed elsewhere, too. Please choose below which one to keep.',
    'A text was changed elsewhere, too, and you have not chosen which one to keep. Leave without yours?',
  ],
};

/**
 * Bar above texts that save themselves: shows whether they are saved, and has a button that closes
 * the editor.
 */
@Component({
  selector: 'app-auto-save-bar',
  imports: [IonSpinner],
  host: { '(window:beforeunload)': 'holdWindow($event)' },
  template: `
    <p role="status" [class.problem]="saver().obstacle()">
      @if (saver().saving()) {
        <ion-spinner aria-label="Saving" />
      } @else if (saver().obstacle(); as obstacle) {
        {{ messages[obstacle][0] }}
      }
    </p>
    <button
      type="button"
      class="wide-button main"
      aria-label="Close the editor"
      [disabled]="isClosing()"
      (click)="close()"
    >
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
  private readonly host: HTMLElement = inject(ElementRef).nativeElement;
  protected readonly messages = MESSAGES;
  protected readonly isClosing = signal(false);

  constructor() {
    hideFloatingMenu();
    closeOnBack(
      () => true,
      () => void this.close(),
    );
    // Also save when something else removes the editor, such as the viewer's next slide.
    inject(DestroyRef).onDestroy(() => void this.saver().flush());
    const injector = inject(Injector);
    effect(() => {
      if (this.saver().obstacle() === 'choice')
        afterNextRender(() => this.showChoice(), { injector });
    });
  }

  /** Scrolls to the first text that the user has to decide about. */
  private showChoice(): void {
    const choice = this.host.closest(':has(.to-choose)')?.querySelector('.to-choose');
    choice?.scrollIntoView({ block: 'nearest', behavior: 'smooth' });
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
    const obstacle = isSaved ? undefined : this.saver().obstacle();
    if (obstacle) {
      const [, question] = MESSAGES[obstacle];
      if (!(await this.alerts.confirm(question, 'Not saved', 'Leave', 'Stay')))
        return this.showChoice();
      // Keep the texts on the device if nothing could be sent.
      if (obstacle !== 'unread') this.saver().discard();
    }
    this.closed.emit();
  }
}
