import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';
import { sketches } from '../sketches/sketch.ts';

let server: LocalServer;
let cookie: string;

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const order = JSON.stringify({ user: 'coach@kestrova.test', do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  cookie = `JSESSIONID=${(await opened.json()).kvJSession}`;
});
afterAll(() => server.close());

const ask = async (action: string, fields: Record<string, string | number>) => {
  const query = new URLSearchParams(
    Object.entries(fields).map(([key, value]) => [key, `${value}`]),
  );
  const address = `${server.origin}/drills/${action}?${query}`;
  return fetch(address, { headers: { cookie }, redirect: 'manual' });
};

const page = async (file: string): Promise<{ title: string; modified: string }[]> => {
  const reply = await ask('jsonImport.jsp', { jsonFile: `/cachedMedia/media_${file}.html` });
  return (await reply.json()).sketches;
};

it('lists all public drawings of a sport, newest first, both in the prebuilt files and by date', async () => {
  const byFile = await Promise.all(
    ['1001', '1001_offset1', '1001_offset2', '1001_offset3'].map(page),
  );
  expect(byFile.map(({ length }) => length)).toEqual([20, 20, 20, byFile[3].length]);
  const live: typeof byFile = [];
  for (let before = ''; live.length < 4; before = live.at(-1)?.at(-1)?.modified ?? '') {
    const reply = await ask('Sketches/FindPublic.do', { 'scId[0]': 1001, limit: 20, before });
    live.push(await reply.json());
  }
  expect(live).toEqual(byFile);
});

it('lists a drawing as soon as it is public, and removes it when it is private again', async () => {
  const sketch = sketches(server.store).find(({ title }) => title === 'Corner with two runners')!;
  const link = { id: `s_${sketch.customPracticeId}` };
  const isListed = async () => (await page('1001')).some(({ title }) => title === sketch.title);
  sketch.modified = Date.now();
  expect(await isListed()).toBe(false);
  expect(await (await ask('OCB.do', { ...link, fw: 'js' })).json()).toBeNull();
  const address = async () => (await ask('OCB.do', link)).headers.get('location');
  expect(await address()).toBe(`/kv/app/community/x/${link.id}`);
  sketch.privateContent = false;
  expect(await isListed()).toBe(true);
  expect(await (await ask('OCB.do', { ...link, fw: 'js' })).json()).toMatchObject(
    link && { title: sketch.title },
  );
  expect(await address()).toBe(`/kv/app/community/Hockey/${link.id}`);
});

it('names the category of a drawing in the feed', async () => {
  const feed: { content: Record<string, unknown> }[] = await (
    await ask('TrendingContent.do', { scId: 1001 })
  ).json();
  const drawing = feed.find(({ content }) => content['title'] === 'Pass and press');
  expect(drawing?.content['categoryName']).toBe('Passing & Receiving');
});

it("lists the user's own favourites and ratings of a sport, and nobody else's", async () => {
  const count = async (scId: number) => {
    const lists = await (await ask('UsersFavourites.do', { scId, limit: 10 })).json();
    const isTime = (key: string) => (item: { userRating: Record<string, number> }) =>
      item.userRating[key] > 0;
    return [
      lists.drills.filter(isTime('favouriteTimestamp')).length,
      lists.drills.filter(isTime('ratingDateTimestamp')).length,
      lists.chalkboards.length,
      lists.sessions.length,
    ];
  };
  expect(await count(1001)).toEqual([10, 5, 6, 3]);
  expect(await count(1002)).toEqual([0, 0, 0, 0]);
});

it('lists no video that a coach has added until staff have checked it', async () => {
  const video = { youTubeExternalId: 'h12345', youTubeTitle: 'Ha', sportCodeId: 1001 };
  const { customPracticeId } = await (await ask('Sketches/ConvertToSketch.do', video)).json();
  const feed = async () => (await ask('TrendingContent.do', { scId: 1001 })).text();
  expect(await feed()).not.toContain('"Ha"');
  sketches(server.store).find((one) => one.customPracticeId === customPracticeId)!.poorQuality =
    false;
  expect(await feed()).toContain('"Ha"');
});
