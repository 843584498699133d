import { inject, Service } from '@angular/core';
import { UserAccountService } from '../../account/user-account.service';
import { pupilIdOf } from '../../account/user-record';
import type { Sport } from '../../core/sports/sport-definition';
import type { SessionEntityBean } from '../../plan/session-plan';
import { OverlayService } from '../../ui/modal/overlay.service';
import {
  ChoosePlannerTemplateComponent,
  type NewPlanChoice,
} from './choose-planner-template.component';

/** A new plan before the editor adds the missing fields. */
export type NewPlan = Partial<SessionEntityBean> & Pick<SessionEntityBean, 'sessionEntityId'>;

/** Creates new plans with the title and template that the user chooses. */
@Service()
export class NewPlanService {
  private readonly account = inject(UserAccountService);
  private readonly overlays = inject(OverlayService);
  private isOpen = false;

  /** Returns undefined if the user closes the dialog. */
  async begin(sport: Sport, isFenk: boolean): Promise<NewPlan | undefined> {
    // The user tapped again while the dialog was loading.
    if (this.isOpen) return undefined;
    this.isOpen = true;
    const choice = await this.choose(sport, isFenk).finally(() => (this.isOpen = false));
    const record = this.account.currentUser();
    const { user } = record;
    if (!choice || !user) return undefined;
    return {
      sessionEntityId: -1,
      ownerId: user.userAccountId,
      authorId: user.userAccountId,
      sessionFolderId: Number(user.psfId),
      userProfileId: pupilIdOf(record) || -1,
      sportCodeId: sport.sportCodeId,
      template: choice.template.templateFile,
      sessionType: 2010,
      title: choice.title,
    };
  }

  private async choose(currentSport: Sport, isFenk: boolean): Promise<NewPlanChoice | undefined> {
    const { data } = await this.overlays.open<NewPlanChoice>({
      component: ChoosePlannerTemplateComponent,
      componentProps: { currentSport, isFenk },
      cssClass: 'choosePlannerTemplateModal',
      htmlAttributes: { 'aria-label': 'New Plan' },
    });
    return data;
  }
}
