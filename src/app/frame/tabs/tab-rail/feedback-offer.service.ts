import { computed, inject, Service } from '@angular/core';
import { filter, firstValueFrom } from 'rxjs';
import { injectUser } from '../../../account/signed-in';
import { UserActionService } from '../../../account/user-action.service';
import { SETTINGS } from '../../../core/settings';
import { OverlayService } from '../../../ui/modal/overlay.service';
import { FRAME_SECTIONS } from '../../sections';

/** Date of the new version. Users with an older account know the previous one. */
const NEW_VERSION = '2021-08-06';

/** Asks users for feedback, also the first time that they return to the previous version. */
@Service()
export class FeedbackOffer {
  private readonly page = inject(FRAME_SECTIONS).pages.feedback;
  private readonly previousWebApp = inject(SETTINGS).previousWebApp;
  private readonly actions = inject(UserActionService);
  private readonly overlays = inject(OverlayService);
  private readonly user = injectUser();

  readonly canGive = !!this.page;
  readonly showPreviousButton = computed(() => {
    const { madeDate } = this.user().user ?? {};
    return this.canGive && !!madeDate && madeDate < NEW_VERSION;
  });

  async checkFeedback(type: 'normal' | 'backToOld'): Promise<void> {
    if (type === 'backToOld' && (await this.hasLeftBefore())) {
      location.assign(this.previousWebApp);
    } else if (this.page) {
      const options = { componentProps: { type }, cssClass: 'feedback-modal' };
      await this.overlays.open({ component: await this.page(), ...options });
    }
  }

  private async hasLeftBefore(): Promise<boolean> {
    const answers = this.actions.hasAction('prevVersionFeedback');
    return !!(await firstValueFrom(answers.pipe(filter((answer) => answer !== undefined))));
  }
}
