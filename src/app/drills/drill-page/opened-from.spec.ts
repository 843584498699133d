import { expect, it } from 'vitest';
import type { MoreProps } from '../../viewer/content-item';
import type { IDrill } from '../../core/records/drill';
import { wayBack } from './opened-from';
import { viewLogAddress } from './view-log';

const FOLDER = 'drills/Hockey/passing';

it.each<[MoreProps, boolean, string, string | undefined]>([
  [{}, true, FOLDER, 'folder'],
  [{}, false, FOLDER, undefined],
  [{}, true, '', undefined],
  [{ fromNewsfeed: true }, true, FOLDER, 'newsfeed'],
  [{ fromActivity: true }, true, FOLDER, 'newsfeed'],
  [{ fromOther: true }, true, FOLDER, 'search'],
  [{ fromRelated: true }, true, FOLDER, undefined],
  [{ fromRelated: true, fromOther: true }, true, FOLDER, undefined],
  [{ fromClipboard: true }, true, FOLDER, undefined],
])('from %o, in the viewer %s, folder "%s", leads back to %s', (flags, isInViewer, folder, way) => {
  expect(wayBack(flags, isInViewer, folder)).toBe(way);
});

it('logs a view for the user that the server knows, and tells of the newsfeed', () => {
  const drill = { practiceVariantId: 7, pageHref: 'drills/a.jsp', pracSportName: 'Hockey' };
  const address = (id: number | undefined, fromNewsfeed: boolean) =>
    viewLogAddress('https://main.test', drill as IDrill, id, fromNewsfeed);
  const end = 't=prac&s=Hockey&p=/drills/a.jsp&practiceId=7&dec=none';
  expect(address(41, false)).toBe(`https://main.test/AddLogEvent.do?u=41&${end}`);
  expect(address(undefined, true)).toBe(`https://main.test/AddLogEvent.do?u=&${end}&stc=true`);
});
