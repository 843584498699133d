import { inject, Service } from '@angular/core';
import { PlannerUtilService } from './planner-util.service';

/** Opens saved plans where they are best read. */
@Service()
export class OpenSessionService {
  private readonly planner = inject(PlannerUtilService);

  async open(planId: number, isOwner = false): Promise<unknown> {
    return this.planner.load(planId, isOwner);
  }
}
