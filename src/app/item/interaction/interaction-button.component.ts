import { Component, type ElementRef, inject, input, output, viewChild } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import type { IconName } from '../../ui/icon/icon-name';
import { IconComponent } from '../../ui/icon/icon.component';

const OFFERS: [icon: IconName, word: string][] = [
  ['fas-plans', 'PLAN'],
  ['fas-share', 'SHARE'],
  ['fas-paste', 'USE IT'],
  ['fas-thumbs-up', 'LIKE IT'],
];

/**
 * The floating button that opens the interaction menu. Its labels take turns and name what the menu
 * offers.
 */
@Component({
  selector: 'app-interaction-button',
  imports: [IconComponent],
  template: `
    @if (tryMe() && !hasDraft() && !hasPlan()) {
      <span class="try">TRY ME</span>
    }
    <button
      #button
      type="button"
      id="interctButton"
      [class]="'interaction-fab-' + drillId()"
      [class.small]="small()"
      [attr.aria-label]="'Use this drill' + (isStudent ? '' : ': plan, share, use it, like it')"
      aria-haspopup="dialog"
      (click)="pressed.emit($event)"
    >
      @for (offer of offers; track offer[1]) {
        <span class="offer" [class.lone]="isStudent">
          <app-icon [name]="offer[0]" />
          @if (!small()) {
            {{ offer[1] }}
          }
        </span>
      }
      @if (hasDraft()) {
        <span class="dot"></span>
      }
      @if (hasPlan()) {
        <span class="dot plan"></span>
      }
    </button>
  `,
  styleUrl: './interaction-button.component.scss',
})
export class InteractionButtonComponent {
  readonly drillId = input.required<number>();
  /** Shows a small disc without text, while the user scrolls down. */
  readonly small = input(false);
  readonly tryMe = input(false);
  /**
   * Shows a dot if the drill can be added to an open question or answer (`hasDraft`) or plan
   * (`hasPlan`).
   */
  readonly hasDraft = input(false);
  readonly hasPlan = input(false);
  readonly pressed = output<Event>();
  /** Hints point at this element. */
  readonly button = viewChild.required<ElementRef<HTMLElement>>('button');
  protected readonly isStudent = !!inject(UserAccountService).currentUser().user?.isStudentUser;
  protected readonly offers = this.isStudent
    ? OFFERS.filter(([, word]) => word === 'USE IT')
    : OFFERS;
}
