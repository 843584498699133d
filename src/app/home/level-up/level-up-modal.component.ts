/*
 * Shows the level-up card in a dialog with a close button. The card gets the user as passed in and
 * `isDesktop` as false, and the host scrolls if the card is taller than the dialog.
 */
import { Component, input } from '@angular/core';
import type { UserDetails } from '../../account/user-details';
import type { LevelUpTask } from '../../engagement/level-up-tasks';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';
import { LevelUpComponent } from './level-up.component';

/** The level-up card in a dialog. */
@Component({
  selector: 'app-level-up-modal',
  imports: [IconComponent, LevelUpComponent],
  template: `
    <button type="button" class="bare-button" aria-label="Close" (click)="close()">
      <app-icon name="fal-times" />
    </button>
    <app-level-up [currentUser]="currentUser()" [isDesktop]="false" />
  `,
  styles: `
    :host {
      justify-content: flex-start;
      padding: env(safe-area-inset-top) var(--space-4) var(--space-4);
      overflow-y: auto;
    }

    button {
      align-self: flex-end;
      font-size: var(--text-xl);
    }
  `,
})
export class LevelUpModalComponent {
  /**
   * The empty default means that the card receives a user object even if the caller passes none.
   */
  readonly currentUser = input<UserDetails>({});
  /** Callers may pass these, but the card loads the tasks itself. */
  readonly doneLength = input(0);
  readonly levelUp = input<LevelUpTask[]>();

  protected readonly close = injectClose();
}
