import { Component } from '@angular/core';
import { IconComponent } from '../../ui/icon/icon.component';
import { injectClose } from '../../ui/modal/own-overlay';

/** Menu with the staff's actions on the lists of a forum. */
@Component({
  selector: 'app-answer-admin-options',
  imports: [IconComponent],
  template: `
    <button type="button" (click)="go($event, 'republish')">
      <app-icon name="far-sync-alt" /> Republish Most Read
    </button>
  `,
  styles: `
    button {
      display: flex;
      width: 100%;
      min-height: var(--target);
      align-items: center;
      padding: 0 var(--space-4);
      color: var(--ink);
      gap: var(--space-2);
    }
  `,
})
export class AnswerAdminOptionsComponent {
  private readonly close = injectClose<'republish'>();

  protected go(event: Event, choice: 'republish'): void {
    event.stopPropagation();
    void this.close(choice);
  }
}
