import { inject, Service } from '@angular/core';
import { UserProfileService } from '../../account/user-profile.service';
import type { Person } from '../../core/records/person';
import { ToastService } from '../../core/toast.service';
import { PlanRecordService } from '../plan-record.service';
import type { PlanSummary } from '../published-plan';

/** Loads the data that a plan's page needs beyond the record from the list. */
@Service()
export class PlanPageService {
  private readonly profiles = inject(UserProfileService);
  private readonly records = inject(PlanRecordService);
  private readonly toasts = inject(ToastService);

  authorOf({ authorId }: PlanSummary): Promise<Person | undefined> {
    return this.profiles.authorOf(Number(authorId));
  }

  /** Loads the whole plan, because lists and feeds contain only some of its fields. */
  read({ sessionEntityId }: PlanSummary): Promise<PlanSummary | undefined> {
    return this.records.read(sessionEntityId);
  }

  /** Loads the whole plan before its texts are edited; shows a message if that fails. */
  async readForEditing(plan: PlanSummary): Promise<PlanSummary | undefined> {
    const whole = await this.read(plan);
    if (!whole) {
      void this.toasts.presentToast('The texts could not be loaded. Please try again.');
    }
    return whole;
  }
}
