/*
 * Table test of `wayBack`: each row gives the flags, whether the viewer is open, the parent folder
 * and the expected way.
 */
import { expect, it } from 'vitest';
import type { MoreProps } from '../../viewer/content-item';
import { wayBack } from './opened-from';

const FOLDER = 'drills/Hockey/passing';

// Rows with flags keep the viewer and folder set, so `undefined` there comes from the flag.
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
