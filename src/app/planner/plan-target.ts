import { inject, Service } from '@angular/core';
import { map } from 'rxjs';
import { ClipboardService } from '../clipboard/clipboard.service';
import type { HandedItem, AddTarget } from '../item/sections';
import { PlannerUtilService } from './planner-util.service';

/** Inserts a drill or a user's own item into the plan that is waiting for one. */
@Service()
export class PlanTarget implements AddTarget {
  private readonly clipboard = inject(ClipboardService);
  private readonly planner = inject(PlannerUtilService);
  readonly isWaiting = this.planner.insertTargetSubject.pipe(map((target) => !!target));

  take({ drill, sketch }: HandedItem): void {
    if (drill) this.planner.doInsert(this.clipboard.practiceVariantFromIDrill(drill));
    else if (sketch) this.planner.doInsert(sketch);
  }
}
