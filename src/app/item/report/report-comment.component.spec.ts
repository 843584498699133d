/*
 * Checks reporting in two steps: first the pure function that builds the request for each type of
 * record, then the dialog from ticking a reason to the server's reply. The dialog runs against a
 * fake server and a fake modal that collects the results it is closed with. The cases differ in
 * body and status, because a reply with status 200 can still be a refusal.
 */
import { TestBed } from '@angular/core/testing';
import { beforeEach, expect, it } from 'vitest';
import { FakeServer } from '../../../testing/fake-server';
import { FabService } from '../../ui/fab.service';
import { type ReportedRecord, type ReportedType, reportRequest } from './report';
import { ReportCommentComponent } from './report-comment.component';

const reasons = { inappropriate: true, duplicate: false, advertisement: false };

// The address and the name of the id depend on the type. Questions and answers share one address
// and send messageId, but a question holds its id one level deeper, in a nested record.
it.each<[ReportedType, ReportedRecord, string, object]>([
  ['Sketch', { customPracticeId: 7 }, '/drills/Sketches/Report.do', { customPracticeId: 7 }],
  ['Comment', { commentId: 7 }, '/drills/ReportComment.do', { commentId: 7 }],
  ['Question', { question: { forumMessageId: 7 } }, '/drills/ReportMessage.do', { messageId: 7 }],
  ['Answer', { forumMessageId: 7 }, '/drills/ReportMessage.do', { messageId: 7 }],
])('builds the request to report a %s', (type, data, path, id) => {
  // Reasons that were not chosen are sent as false, not left out.
  const flags = { inappropriateFlag: true, duplicateFlag: false, advertisementFlag: false };
  const page = 'https://a.test/b?c=1';
  expect(reportRequest(type, data, reasons, page)).toEqual([path, { ...id, ...flags, page }]);
});

const REFUSED = 'Your report was not sent. Please try again.';
const UNCONFIRMED = 'We could not confirm that your report has arrived. Please try again.';
let server: FakeServer;
let results: unknown[];

beforeEach(() => {
  server = new FakeServer();
  results = [];
  TestBed.configureTestingModule({
    providers: [...server.providers(), { provide: FabService, useValue: {} }],
  });
});

/** Reports a comment and returns the message that the dialog shows after the reply. */
async function report(data: ReportedRecord): Promise<string | undefined> {
  const dialog = TestBed.createComponent(ReportCommentComponent);
  // Collects what the dialog closes with, so an empty list afterwards means that it stayed open.
  const dismiss = async (result: unknown) => results.push(result);
  dialog.nativeElement.closest = () => ({ dismiss });
  dialog.componentRef.setInput('type', 'Comment');
  dialog.componentRef.setInput('data', data);
  dialog.componentRef.setInput('showDuplicate', false);
  await dialog.whenStable();
  const page: HTMLElement = dialog.nativeElement;
  const send = page.querySelector('app-dialog-foot button:last-of-type') as HTMLButtonElement;
  // Sending is possible only with a reason, so the button must change from disabled to enabled
  // when the box is ticked.
  expect(send.disabled).toBe(true);
  const [inappropriate] = page.querySelectorAll('ion-checkbox');
  inappropriate.dispatchEvent(new CustomEvent('ionChange', { detail: { checked: true } }));
  await dialog.whenStable();
  expect(send.disabled).toBe(false);
  send.click();
  await dialog.whenStable();
  // One click must send exactly one request, also when the reply is an error.
  expect(server.requests).toHaveLength(1);
  // The button works again once the reply has been handled.
  await expect.poll(() => send.disabled).toBe(false);
  return page.querySelector('[role=status]')?.textContent?.trim();
}

// An empty body counts as accepted with status 200, but with status 500 it leaves open whether the
// report arrived, hence the different message.
it.each([
  ['success', 200, true, ''],
  ['thanks for telling us', 200, true, ''],
  ['\n no role ', 200, false, REFUSED],
  ['error: no such comment', 200, false, REFUSED],
  ['', 200, true, ''],
  ['', 500, false, UNCONFIRMED],
])(
  'after the reply "%s" with status %d, closes if the report was accepted and shows an error otherwise',
  async (body, status, isTaken, text) => {
    server.answer('ReportComment.do', () => ({ body, status }));
    const data: ReportedRecord = { commentId: 7 };
    expect(await report(data)).toBe(text);
    // The dialog writes into the record it was given, and only after acceptance. The untouched
    // keys show that a failed report leaves no mark.
    expect(Object.keys(data)).toEqual(
      isTaken ? ['commentId', 'inappropriateFlagTimestamp'] : ['commentId'],
    );
    expect(results).toEqual(isTaken ? [{ type: 'Comment', data }] : []);
  },
);
