/*
 * Shows a list of entries and closes with the `choice` of the one that is tapped. `createMenu`
 * decides between two lists: the things to create, filtered by sport, user and window width, or
 * the fixed sources of an attachment. Whoever opens the dialog acts on the choice.
 */
import { Component, computed, inject, input } from '@angular/core';
import { UserAccountService } from '../account/user-account.service';
import type { Sport } from '../core/sports/sport-definition';
import { IconComponent } from '../ui/icon/icon.component';
import { ModalBarComponent } from '../ui/modal/modal-bar.component';
import { injectClose } from '../ui/modal/own-overlay';
import { isNarrow } from '../ui/screen-width';
import { CREATIONS, type MenuEntry, PLAN, SOURCES } from './menu-entries';

/**
 * The menu of everything that a coach can create, or of the sources for an attachment. It closes
 * with the chosen entry.
 */
@Component({
  selector: 'app-answer-attachment-modal',
  imports: [IconComponent, ModalBarComponent],
  template: `
    <app-modal-bar [heading]="heading()" (closed)="close()" />
    <ul>
      @for (entry of entries(); track entry.heading) {
        <li>
          <button type="button" (click)="close(entry.choice)">
            <app-icon [name]="entry.icon" />
            <span>
              <strong>{{ entry.heading }}</strong>
              {{ entry.line }}
            </span>
          </button>
        </li>
      }
    </ul>
  `,
  styleUrls: ['./create-dialog.scss', './answer-attachment-modal.component.scss'],
})
export class AnswerAttachmentModalComponent {
  /**
   * The bar calls it without a value, so the opener gets no choice when the user just leaves.
   */
  protected readonly close = injectClose<MenuEntry['choice']>();
  private readonly account = inject(UserAccountService);

  readonly createMenu = input(false);
  readonly currentSport = input<Sport>();
  /**
   * Leaves out the animator even where the sport and the user would allow it.
   */
  readonly hideAnim = input(false);

  /**
   * Read once when the dialog is created, so the heading and the entries keep matching if the
   * window is resized.
   */
  private readonly withPlan = isNarrow();
  protected readonly heading = computed(() => {
    if (!this.createMenu()) return 'Insert diagram or drill';
    return this.withPlan ? 'Create' : 'Create a drill';
  });
  protected readonly entries = computed(() => (this.createMenu() ? this.creations() : SOURCES));

  /**
   * The animator needs a sport that has one, a user who isn't a student, and no `hideAnim`.
   * Without a sport it is left out as well.
   */
  private creations(): MenuEntry[] {
    const isStudent = this.account.currentUser().user?.isStudentUser;
    const canAnimate = this.currentSport()?.hasAnimator && !isStudent && !this.hideAnim();
    const drills = CREATIONS.filter(({ choice }) => choice !== 'animator' || canAnimate);
    return this.withPlan ? [PLAN, ...drills] : drills;
  }
}
