/*
 * Checks deleteSession with the server, the user's answer and the messages replaced by small
 * fakes. In the first table the user agrees, and each reply to the deletion is paired with the
 * state that a lookup of the plan would report; the result and the message must fit both. In the
 * second the user declines, so the call ends at the question and its wording can be examined.
 */
import { TestBed } from '@angular/core/testing';
import { of, throwError } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { AlertService } from '../core/alert.service';
import { ApiService } from '../core/api.service';
import { LoadingOverlayService } from '../core/loading-overlay.service';
import { ToastService } from '../core/toast.service';
import { RecentPlansService } from '../planner/recent-plans.service';
import { FolderUtilsService } from './folder-utils.service';
import { FoldersService } from './folders.service';
import type { FolderPlan } from './session-folder';

/**
 * Marks a request that fails without a reply. It must differ from the empty string, which is a
 * reply that the service turns into "error".
 */
const LOST = undefined;

it.each([
  ['deleted', 'gone', 'complete', 'This file has been deleted!'],
  [LOST, 'gone', 'complete', 'This file has been deleted!'],
  ['', 'gone', 'complete', 'This file is no longer available to you.'],
  ['', 'there', false, 'There was an error deleting this file'],
])(
  'when the server replies "%s" to the deletion of a plan that is %s, the result is %s with the message "%s"',
  async (reply, state, outcome, text) => {
    const messages: string[] = [];
    // Alerts and both kinds of toast share this function, so the final comparison also fails if a
    // second message appears.
    const notify = async (message: string) => void messages.push(message);
    const getKvText = (path: string) => {
      // Answers the lookup in `isGone`, which separates a plan that no longer exists from one that
      // the server failed to delete.
      if (path.includes('JSON/Session')) return of(state === 'gone' ? '' : '{"sessionEntityId":7}');
      return reply === LOST ? throwError(() => 0) : of(reply);
    };
    TestBed.configureTestingModule({
      providers: [
        { provide: ApiService, useValue: { getKvText } },
        { provide: UserAccountService, useValue: { currentUser: () => ({}) } },
        { provide: AlertService, useValue: { confirm: async () => true, say: notify } },
        { provide: ToastService, useValue: { presentSuccess: notify, presentToast: notify } },
        {
          provide: LoadingOverlayService,
          useValue: { during: (work: () => Promise<unknown>) => work() },
        },
        { provide: FoldersService, useValue: { pluckSession: () => undefined } },
        { provide: RecentPlansService, useValue: { loadPlans: () => undefined } },
      ],
    });
    const plan = { sessionEntityId: 7 } as never;
    expect(await TestBed.inject(FolderUtilsService).deleteSession(plan)).toBe(outcome);
    expect(messages).toEqual([text]);
  },
);

it.each([
  [{ authorId: 7 }, 'permanently delete this file?'],
  [{ authorId: 8 }, '“Week 10 & 11” belongs to a colleague. It will be deleted for everybody'],
  [{ authorId: 8, receivedFrom: true }, 'will not delete your colleagues copy'],
])('before deleting a plan with %o, asks: "%s"', async (fields, text) => {
  // Declining makes deleteSession return before it uses the server or the folder lists, so empty
  // objects are enough for those services.
  const confirm = vi.fn(async (_message: string) => false);
  const signedIn = { currentUser: () => ({ user: { userAccountId: 7 } }) };
  TestBed.configureTestingModule({
    providers: [
      { provide: AlertService, useValue: { confirm } },
      { provide: UserAccountService, useValue: signedIn },
      { provide: ApiService, useValue: {} },
      { provide: FoldersService, useValue: {} },
      { provide: RecentPlansService, useValue: {} },
    ],
  });
  // The title holds an HTML entity, and the second row expects a plain "&" in the question. In the
  // third row `receivedFrom` selects the link question before authors are compared.
  const plan = { sessionEntityId: 1, title: 'Week 10 &amp; 11', ...fields } as FolderPlan;
  expect(await TestBed.inject(FolderUtilsService).deleteSession(plan)).toBe(false);
  expect(confirm.mock.calls[0][0]).toContain(text);
});
