/*
 * Runs `open` with stubbed services against a record that takes 15 seconds, and checks what the
 * user ends up seeing. Each stub notes a word in `opened` instead of showing anything, so the list
 * tells which way the call went. The clock is fake, so the wait takes no real time.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, expect, it, vi } from 'vitest';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { PlanRecordService } from '../plans/plan-record.service';
import { PlanPrintingService } from '../printing/plan-printing.service';
import { OpenSessionService } from './open-session.service';
import { PhoneViewerService } from './phone-viewer/phone-viewer.service';
import { PlannerUtilService } from './planner-util.service';

// Later tests would otherwise inherit the stopped clock.
afterEach(() => void vi.useRealTimers());

const FILE = { sessionEntityId: 5, fileType: 'aws-application/pdf' };

it.each([
  ['an uploaded document as a file', FILE, ['file']],
  ['a plan that the user may not see in the view that says so', 'gone', ['plan']],
  ['only a message if the record can’t be read', undefined, ['message']],
  ['a minimised plan with unsaved changes in the editor', undefined, ['editor'], true],
])('opens %s, however long its record takes', async (_, record, expected, isUnfinished = false) => {
  vi.useFakeTimers();
  const find = () => new Promise((resolve) => setTimeout(() => resolve(record), 15_000));
  const opened: string[] = [];
  const note = (what: string) => async () => void opened.push(what);
  const planner = { isUnfinished: async () => isUnfinished, restore: note('editor') };
  // Passes the result straight through, so no case here covers a user who leaves while waiting.
  const duringUnlessLeft = (work: () => unknown) => work();
  TestBed.configureTestingModule({
    providers: [
      { provide: LoadingOverlayService, useValue: { duringUnlessLeft } },
      { provide: PhoneViewerService, useValue: { isNeeded: () => true, open: note('plan') } },
      { provide: PlanPrintingService, useValue: { openPDF: note('file') } },
      { provide: PlanRecordService, useValue: { find } },
      { provide: PlannerUtilService, useValue: planner },
      { provide: ToastService, useValue: { presentToast: note('message') } },
    ],
  });
  // Not awaited yet: the record arrives only once the clock below moves, so waiting here would
  // hang.
  const opening = TestBed.inject(OpenSessionService).open(5);
  // The async variant also runs pending promises, which `open` needs to get past `isUnfinished`
  // and start the 15-second timer.
  await vi.advanceTimersByTimeAsync(15_000);
  await opening;
  // Compares the whole list, so a second thing opening fails too.
  expect(opened).toEqual(expected);
});
