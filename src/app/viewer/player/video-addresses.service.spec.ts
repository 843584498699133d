/*
 * Checks how an item's fields become the query for expiring video addresses, how the reply gets
 * its host, and in which order the player is offered the sources.
 */
import { expect, it } from 'vitest';
import { lentBy } from '../../core/http/lent-addresses';
import { addressQuery } from './video-addresses.service';
import { videoSources } from './video-sources';

const upload = { customPracticeId: 123, customType: 'AWSU', mimeType: 'video/mp4' };

// Without an old code, the thumbnail decides: a missing field still counts as present, but null
// gives false. In the last row "" would too, if the status didn't contain 202.
it.each([
  [{ oldPracticeCode: 'abc' }, { opc: 'abc', cpId: '' }, true],
  [{ ...upload, videoThumbnail: 'x' }, { cpId: 123, opc: '' }, true],
  [upload, { cpId: 123, opc: '' }, true],
  [{ ...upload, videoThumbnail: null }, { cpId: 123, opc: '' }, false],
  [
    { ...upload, videoThumbnail: '', transcodingStatus: '202 Accepted' },
    { cpId: 123, opc: '' },
    true,
  ],
])('requests the addresses of %o by the right id and formats', (item, id, optimisedVersions) => {
  expect(addressQuery(item)).toEqual({ ...id, em: 15, optimisedVersions });
});

it("completes temporary addresses with the server's host", () => {
  const reply = { expiringUrl: '/lent/1/a.mp4', m3u8ExpiringUrl: 'https://cdn.test/a?s=1', id: 7 };
  expect(lentBy('https://main.test', reply)).toEqual({
    ...reply,
    expiringUrl: 'https://main.test/lent/1/a.mp4',
  });
});

// `expiringUrl` is never offered as a source, so "f" is missing from the expected order.
it('plays the expiring addresses before the plain video', () => {
  const lent = {
    expiringUrl: 'f',
    webmExpiringUrl: 'w',
    mp4ExpiringUrl: 'm',
    m3u8ExpiringUrl: 'h',
  };
  expect(videoSources(lent, 'plain').map(({ src }) => src)).toEqual(['h', 'm', 'w', 'plain']);
  expect(videoSources({}, 'plain')).toEqual([{ src: 'plain', type: 'video/mp4' }]);
});
