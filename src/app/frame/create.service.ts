import { inject, Service } from '@angular/core';
import { filter, firstValueFrom, of, timeout } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import { AnalyticsService } from '../core/analytics.service';
import { FRAME_SECTIONS, SectionServices } from './sections';
import type { Sport } from '../core/sports/sport-definition';

/** For how long a press at the start of the app waits for the user's sport; ms. */
const PATIENCE = 5000;

/** Begins new plans and drawings for the buttons of the frame. */
@Service()
export class CreateService {
  private readonly account = inject(UserAccountService);
  private readonly analytics = inject(AnalyticsService);
  private readonly sections = inject(SectionServices);
  private readonly known = inject(FRAME_SECTIONS).services;
  private hitPlan = false;

  readonly canPlan = !!this.known.planner;
  readonly canDraw = !!this.known.chalkboard;

  async createPlan(): Promise<void> {
    if (!this.hitPlan) this.analytics.logEvent('hit_plan_button');
    this.hitPlan = true;
    const sport = await this.sportOfUser();
    if (!sport.sportCodeId) return;
    const schools = await this.sections.get('schools');
    const isFenk = !!schools?.isFenk(this.account.currentUser());
    (await this.sections.get('planner'))?.newPlan(sport, isFenk);
  }

  async createOptions(withoutAnimation?: boolean): Promise<void> {
    this.analytics.logEvent('hit_create_button');
    const sport = await this.sportOfUser();
    const user = this.account.currentUser();
    if (!sport.sportCodeId || !user.user) return;
    const chalkboard = await this.sections.get('chalkboard');
    chalkboard?.openCreateOptions(sport, user, withoutAnimation);
  }

  /** The empty record for a user who has none. */
  private sportOfUser(): Promise<Sport> {
    const known = this.account.sportService.currentSport.pipe(
      filter(({ sportCodeId }) => !!sportCodeId),
      timeout({ first: PATIENCE, with: () => of<Sport>({}) }),
    );
    return firstValueFrom(known);
  }
}
