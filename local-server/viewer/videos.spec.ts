/*
 * Starts the local server and asks it for videos and an animation over HTTP. One server and one
 * session serve all the tests, and the session's key goes into the address of each request that
 * lends a video. The lent addresses carry a key of their own, and the tests alter such addresses
 * to find out what the key opens.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
let kvJSession: string;
beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const body = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body });
  ({ kvJSession } = await opened.json());
});
afterAll(() => server.close());

const get = (path: string, headers?: Record<string, string>) =>
  fetch(`${server.origin}${path}`, { headers });
const lend = (code: string) =>
  get(`/drills/Sketch/GetEmbedableTempUrl.do;jsessionid=${kvJSession}?opc=${code}&cpId=&em=15`);

it('lends a video in parts until its address expires', async () => {
  const { expiringUrl, m3u8ExpiringUrl, webmExpiringUrl } = await (await lend('H21001')).json();
  // An MP4 names its first box in bytes 4 to 7, so "ftyp" shows that the part begins at the right
  // offset.
  const piece = await get(expiringUrl, { range: 'bytes=4-7' });
  expect([piece.status, await piece.text()]).toEqual([206, 'ftyp']);
  const list = await (await get(m3u8ExpiringUrl)).text();
  const first = /^[\w-]+\.m4s$/m.exec(list)?.[0];
  // Only the last segment changes, so the key stays: it opens any file whose name begins with the
  // clip's name.
  expect((await get(m3u8ExpiringUrl.replace(/[^/]+$/, first))).status).toBe(200);
  expect((await get(webmExpiringUrl.replace(/[^/]+$/, 'netball-shot.webm'))).status).toBe(403);
  // On Windows, backslashes lead to other folders, too.
  const outside = m3u8ExpiringUrl.replace(/\.m3u8$/, '%5C..%5C..%5Crecords.db');
  // This name still begins with the clip's name, so the check of its characters has to refuse it.
  expect((await get(outside)).status).toBe(403);
  // The server runs in this process and sees the shifted clock, too. 16 minutes is just over the
  // 15 asked for in `em`.
  vi.spyOn(Date, 'now').mockReturnValue(Date.now() + 16 * 60_000);
  expect((await get(expiringUrl)).status).toBe(403);
  vi.restoreAllMocks();
});

it.each([
  ['/uploads/films/hockey-give-and-go/film.mp4', 200],
  ['//viewer/movies/swimming/mp4/swimming-one-arm.mp4', 200],
  ['/viewer/movies/swimming/mp4/master/gone.mp4', 404],
])('answers %s with status %s', async (path, status) => {
  expect((await get(path)).status).toBe(status);
});

it('lends nothing if a drill has no video or its video is still being converted', async () => {
  expect(await (await lend('H21002')).json()).toEqual({});
  expect((await lend('F26001')).status).toBe(500);
});

it('sends an animation with the positions in each frame', async () => {
  const text = decodeURIComponent(await (await get('/drills/animations/H21201.svg')).text());
  const data = text.split('var animationInfo = ')[1].split('}]}]};')[0];
  expect(data).toMatch(/TotalFrames:\d+,Items:\[\{Id:1,W:50,H:50,Frames:\[\{X:/);
  expect(text.match(/id="(i1|btPlay|btStop|line)"/g)).toHaveLength(4);
});
