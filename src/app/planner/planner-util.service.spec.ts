import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { CustomPracticeBean } from '../core/records/custom-practice';
import { type InsertTarget, PlannerUtilService } from './planner-util.service';

it('hands an item to the plan that waits for it, and to nobody after its user has left', () => {
  const signingOut = new Subject<void>();
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: { signingOut } }],
  });
  const service = TestBed.inject(PlannerUtilService);
  const target = { sectionIndex: 1, noteIndex: 2 } as InsertTarget;
  const attachment = new CustomPracticeBean();
  service.insertTargetSubject.next(target);
  service.doInsert(attachment);
  expect(service.insertTargetSubject.value).toEqual({ ...target, attachment });
  signingOut.next();
  service.doInsert(attachment);
  expect(service.insertTargetSubject.value).toBeUndefined();
});
