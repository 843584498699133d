import { expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import { viewLogAddress } from './view-log';

it("returns the address that logs a view, with the user's id and a mark for the newsfeed", () => {
  const drill = { practiceVariantId: 7, pageHref: 'drills/a.jsp', pracSportName: 'Hockey' };
  const address = (id: number | undefined, fromNewsfeed: boolean) =>
    viewLogAddress('https://main.test', drill as IDrill, id, fromNewsfeed);
  const end = 't=prac&s=Hockey&p=/drills/a.jsp&practiceId=7&dec=none';
  expect(address(41, false)).toBe(`https://main.test/AddLogEvent.do?u=41&${end}`);
  expect(address(undefined, true)).toBe(`https://main.test/AddLogEvent.do?u=&${end}&stc=true`);
});
