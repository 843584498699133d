/*
 * Tests how `ActivityList` pages, drops late replies and retries. A fake server records each
 * request and hands back a subject, so a test decides when, in which order and whether a page
 * arrives or fails. The assertions then compare the requested pages with the list's records and
 * state.
 */
import { Subject } from 'rxjs';
import { expect, it } from 'vitest';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { ActivityList, type ReadPage } from './activity-list';

/**
 * The list tells records apart by this id alone, so the cast can leave out the other fields.
 */
const record = (id: number) => ({ interactionNotificationId: id }) as InteractionNotification;

/** A server whose replies the test sends. */
function server() {
  const asked: {
    page: number;
    last?: number;
    reply: Subject<InteractionNotification[] | undefined>;
  }[] = [];
  const read: ReadPage = (page, last) => {
    const reply = new Subject<InteractionNotification[] | undefined>();
    asked.push({ page, last: last?.interactionNotificationId, reply });
    return reply;
  };
  return { asked, read };
}

const ids = (list: ActivityList) => list.records()?.map(({ interactionNotificationId: id }) => id);

// Only two of the five `loadMore` calls send a request. The others come before the first page,
// during a running request and after the empty page. Record 4 arrives twice and is kept once.
it('adds older pages until there are none, and lists each record once', () => {
  const { asked, read } = server();
  const list = new ActivityList();
  list.begin(read);
  list.loadMore();
  asked[0].reply.next([record(5), record(4)]);
  list.loadMore();
  list.loadMore();
  asked[1].reply.next([record(4), record(3)]);
  list.loadMore();
  asked[2].reply.next([]);
  list.loadMore();
  expect(asked.map(({ page, last }) => [page, last])).toEqual([
    [0, undefined],
    [1, 4],
    [2, 3],
  ]);
  expect(ids(list)).toEqual([5, 4, 3]);
});

it('ignores a late reply for the previous sport', () => {
  const hockey = server();
  const netball = server();
  const list = new ActivityList();
  list.begin(hockey.read);
  list.begin(netball.read);
  netball.asked[0].reply.next([record(1)]);
  hockey.asked[0].reply.next([record(9)]);
  expect(ids(list)).toEqual([1]);
});

// After the second `begin`, the last loaded page is still 1. The retry must therefore repeat the
// requested page 0, not go on to page 2.
it('loads a failed page again', () => {
  const { asked, read } = server();
  const list = new ActivityList();
  list.begin(read);
  asked[0].reply.next([record(2)]);
  list.loadMore();
  asked[1].reply.error(500);
  expect(list.state()).toBe('failed');
  list.tryAgain();
  asked[2].reply.next([record(1)]);
  expect([asked[2].page, list.state(), ids(list)]).toEqual([1, 'calm', [2, 1]]);
  // This time the newest page fails, not an older one.
  list.begin(read);
  asked[3].reply.error(500);
  list.tryAgain();
  expect(asked[4].page).toBe(0);
});
