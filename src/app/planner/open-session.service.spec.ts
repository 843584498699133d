import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { PlanRecordService } from '../plans/plan-record.service';
import { PlanPrintingService } from '../printing/plan-printing.service';
import { OpenSessionService } from './open-session.service';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlannerUtilService } from './planner-util.service';

afterEach(() => void vi.useRealTimers());

it('opens an uploaded document as a file, however long its record takes', async () => {
  vi.useFakeTimers();
  const record = { sessionEntityId: 5, fileType: 'aws-application/pdf' };
  const read = () => new Promise((resolve) => setTimeout(() => resolve(record), 15_000));
  const opened: string[] = [];
  const note = (what: string) => async () => void opened.push(what);
  TestBed.configureTestingModule({
    providers: [
      { provide: LoadingOverlayService, useValue: { during: (work: () => unknown) => work() } },
      { provide: PhoneViewerService, useValue: { isNeeded: () => true, open: note('plan') } },
      { provide: PlanPrintingService, useValue: { openPDF: note('file') } },
      { provide: PlanRecordService, useValue: { read } },
      { provide: PlannerUtilService, useValue: {} },
    ],
  });
  const opening = TestBed.inject(OpenSessionService).open(5);
  await vi.advanceTimersByTimeAsync(15_000);
  await opening;
  expect(opened).toEqual(['file']);
});
