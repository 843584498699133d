import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { ApiService } from '../core/api.service';
import { ClipboardService } from './clipboard.service';
import { CustomPracticeBean } from '../core/records/custom-practice';
import type { InsertTarget } from './insert-target';
import { PlannerModalService } from './planner-modal.service';
import { PlannerUtilService } from './planner-util.service';
import { SessionEntityBean } from './session-plan';

it('hands an item to the plan that waits for it, and to nobody after its user has left', () => {
  const signingOut = new Subject<void>();
  const open = vi.fn(async () => ({}));
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: { signingOut, currentUser: () => ({}) } },
      { provide: ApiService, useValue: {} },
      { provide: ClipboardService, useValue: {} },
      { provide: PlannerModalService, useValue: { open } },
    ],
  });
  const service = TestBed.inject(PlannerUtilService);
  const target = { sectionIndex: 1, noteIndex: 2 } as InsertTarget;
  const attachment = new CustomPracticeBean();
  service.minimisedSubject.next(new SessionEntityBean());
  service.insertTargetSubject.next(target);
  service.doInsert(attachment);
  expect(service.insertTargetSubject.value).toEqual({ ...target, attachment });
  expect(open).toHaveBeenCalledOnce();
  signingOut.next();
  service.doInsert(attachment);
  expect(service.insertTargetSubject.value).toBeUndefined();
});
