import { inject, Service } from '@angular/core';
import { UserProfileService } from '../../account/user-profile.service';
import type { Person } from '../../core/records/person';
import { ToastService } from '../../core/toast.service';
import { FoldersService } from '../../folders/folders.service';
import { PlanRecordService } from '../plan-record.service';
import type { PlanSummary } from '../published-plan';

/** Fetches what a plan's page shows beyond the record that opened it. */
@Service()
export class PlanPageService {
  private readonly folders = inject(FoldersService);
  private readonly profiles = inject(UserProfileService);
  private readonly records = inject(PlanRecordService);
  private readonly toasts = inject(ToastService);

  authorOf({ authorId }: PlanSummary): Promise<Person | undefined> {
    return this.profiles.authorOf(Number(authorId));
  }

  /** The whole plan: lists and feeds send few of its fields. */
  read({ sessionEntityId }: PlanSummary): Promise<PlanSummary | undefined> {
    return this.records.read(sessionEntityId);
  }

  /** The same for who wants to edit its texts, and hears when they don't come. */
  async readForEditing(plan: PlanSummary): Promise<PlanSummary | undefined> {
    const whole = await this.read(plan);
    if (!whole) {
      void this.toasts.presentToast('The texts could not be loaded. Please try again.');
    }
    return whole;
  }

  /** Where a plan's new picture is, which has another address each time. */
  async newPicture(plan: PlanSummary): Promise<Pick<PlanSummary, 'directory'> | undefined> {
    const whole = await this.read(plan);
    if (!whole) return undefined;
    this.folders.updateSession(whole);
    return { directory: whole.directory };
  }
}
