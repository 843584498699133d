import { inject, Service } from '@angular/core';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlannerUtilService } from './planner-util.service';

/** Opens saved plans in the phone view or the editor, depending on the screen. */
@Service()
export class OpenSessionService {
  private readonly phone = inject(PhoneViewerService);
  private readonly planner = inject(PlannerUtilService);

  async open(planId: number, isOwner = false): Promise<{ directory?: string } | false | undefined> {
    return this.phone.isNeeded()
      ? this.phone.open({ sessionEntityId: planId })
      : this.planner.load(planId, isOwner);
  }
}
