import { inject, Service } from '@angular/core';
import { UserActionService } from '../../account/user-action.service';
import { ToastService } from '../../core/toast.service';
import { SectionServices } from '../../frame/sections';

/** Shows that something was posted, and counts it for the user's tasks. */
@Service()
export class PostedService {
  private readonly actions = inject(UserActionService);
  private readonly sections = inject(SectionServices);
  private readonly toasts = inject(ToastService);

  show(message: string): void {
    this.actions.recordUserAction('usedAnswers');
    void this.sections.get('levelUp').then((levelUp) => levelUp?.getlevelUp());
    void this.toasts.presentSuccess(message);
  }
}
