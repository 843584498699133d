import { inject, Service } from '@angular/core';
import { BehaviorSubject } from 'rxjs';
import { UserAccountService } from '../account/user-account.service';
import type { CustomPracticeBean } from '../core/records/custom-practice';
import type { PracticeVariantBean } from './practice-variant';

/** A diagram that a plan waits for: the block it goes into, and the picked item once there is one. */
export interface InsertTarget {
  sectionIndex: number;
  practiceRowIndex: number;
  /** The column as laid out, the time column counted. */
  colIndex: number;
  /** The column in the record. */
  targetColIndex: number;
  noteIndex: number;
  sportCodeId?: number;
  attachment?: PracticeVariantBean | CustomPracticeBean;
}

@Service()
export class PlannerUtilService {
  /** The pending insertion, if any: screens that show a drill or sketch then offer to insert it. */
  readonly insertTargetSubject = new BehaviorSubject<InsertTarget | undefined>(undefined);

  constructor() {
    inject(UserAccountService).signingOut.subscribe(() => this.insertTargetSubject.next(undefined));
  }

  /** Hands the picked item to the plan that waits for it. */
  doInsert(attachment: PracticeVariantBean | CustomPracticeBean): void {
    const target = this.insertTargetSubject.value;
    if (target) this.insertTargetSubject.next({ ...target, attachment });
  }
}
