import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, defer, Subject } from 'rxjs';
import { expect, it } from 'vitest';
import { PostOnceService } from './post-once.service';
import { UserAccountService } from './user-account.service';

it('posts a text once, although the user sends it again while the first request hangs', async () => {
  const record = { user: { userAccountId: 1 } };
  const account = { loggedInUser: new BehaviorSubject(record), currentUser: () => record };
  TestBed.configureTestingModule({
    providers: [{ provide: UserAccountService, useValue: account }],
  });
  const reply = new Subject<string>();
  let requests = 0;
  const send = (markup: string) =>
    TestBed.inject(PostOnceService).postText({
      draftKey: 'comment 1',
      markup,
      others: [],
      request: defer(() => {
        requests++;
        return reply;
      }),
      look: async () => [],
    });
  const sent = [send('Well done'), send('Well done')];
  await expect.poll(() => requests).toBe(1);
  reply.next('stored');
  expect(await Promise.all(sent)).toEqual([true, true]);
  expect(requests).toBe(1);
});
