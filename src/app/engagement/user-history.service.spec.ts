/*
 * Checks how UserHistory merges the actions confirmed by the server, played by a subject, with the
 * prompts shown in this tab or another.
 */
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject } from 'rxjs';
import { expect, it, vi } from 'vitest';
import { UserAccountService } from '../account/user-account.service';
import { type ActionMap, UserActionService } from '../account/user-action.service';
import { UserHistory } from './user-history.service';

it('counts a prompt as shown at once, even if the server confirms it late', async () => {
  const entry = (count: number) => ({ action: { count }, latestDate: 1 });
  const actions = new BehaviorSubject<ActionMap | undefined>({ tip: entry(1) });
  const recordUserAction = vi.fn();
  TestBed.configureTestingModule({
    providers: [
      { provide: UserAccountService, useValue: {} },
      { provide: UserActionService, useValue: { getActions: () => actions, recordUserAction } },
    ],
  });
  const userHistory = TestBed.inject(UserHistory);
  const otherTab = new BroadcastChannel('kestrova-shown');
  const counts = async () => {
    const known = await userHistory.read();
    return Object.entries(known).map(([name, { action }]) => `${name} ${action.count}`);
  };
  // Loads the confirmed count first, so that the note below raises tip from 1 to 2 and not from 0
  // to 1.
  await userHistory.read();
  userHistory.note('tip');
  userHistory.note('question');
  expect(recordUserAction.mock.calls).toEqual([['tip'], ['question']]);
  expect(await counts()).toEqual(['tip 2', 'question 1']);
  // At equal counts the confirmed entry wins, so tip has the date 1 and not the time of the note.
  // The confirmed 5 also beats the local 1.
  actions.next({ tip: entry(2), question: entry(5) });
  expect((await userHistory.read())['tip'].latestDate).toBe(1);
  expect(await counts()).toEqual(['tip 2', 'question 5']);
  // The local entries are kept, so they count again when the confirmed ones are lower or missing.
  actions.next({});
  expect(await counts()).toEqual(['tip 2', 'question 1']);
  // The message arrives asynchronously, so the result is polled.
  otherTab.postMessage({ advert: entry(1) });
  await expect.poll(counts).toContain('advert 1');
});
