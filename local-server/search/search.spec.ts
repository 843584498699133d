import { afterAll, beforeAll, expect, it } from 'vitest';
import { threads } from '../answers/answers.ts';
import { plans } from '../planner/plan-store.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { sketchById, sketches } from '../sketches/sketch.ts';
import { fitting } from './fitting.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
afterAll(() => server.close());

interface Found {
  [field: string]: never;
}

/** Signs a sample user in and returns a function that searches as that user. */
async function as(user: string) {
  const order = JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' });
  const session = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  const { kvJSession } = await session.json();
  return async <T = Found[]>(action: string, query: object): Promise<T> => {
    const address = `${server.origin}/drills/${action};jsessionid=${kvJSession}?`;
    return (await fetch(address + new URLSearchParams({ ...query }))).json();
  };
}

const passing = { sq: 'passing', scId: '1001', limit: 20 };

it('finds drills, questions and videos for a term', async () => {
  const coach = await as('coach');
  const drills = await coach('SearchDrills.do', passing);
  expect(drills.length).toBeGreaterThan(9);
  expect(drills.every(({ sportCodeId }) => sportCodeId === 1001)).toBe(true);
  expect(await coach('SearchDrills.do', { ...passing, sq: 'passing zebra' })).toEqual([]);
  expect((await coach('SearchDrills.do', { ...passing, limit: 3 })).length).toBe(3);
  const threads = await coach('Threads/Search.do', { ...passing, scId: '1001,4278' });
  expect(threads.length).toBeGreaterThan(0);
  expect((await coach('YouTubeSearch.do', { sq: 'passing Field Hockey' })).length).toBe(22);
});

it.each([
  ['warm up', 1001],
  ['warm ups', 1001],
  ['warmup', 1001],
  ['penalties', 1001],
  ['dribble', 1001],
  ['hockey passing drills', 1001],
  ['drills for passing and receiving', 1001],
  ['goalkeeper training session plan', 1001],
  ['ladder', 1020],
])('finds drills for "%s" in sport %i', async (sq, scId) => {
  const coach = await as('coach');
  expect(await coach('SearchDrills.do', { sq, scId })).not.toEqual([]);
});

it('finds all of one’s own plans and drawings, and the newest of everybody else', async () => {
  const coach = await as('coach');
  const { store } = server;
  const now = Date.now();
  const others = plans(store).find(
    (plan) => plan['ownerId'] !== 4101 && plan['publishedSessionUrl'],
  )!;
  const own = plans(store).find(
    (plan) => plan['ownerId'] === 4101 && !plan['publishedSessionUrl'],
  )!;
  const [sketch] = sketches(store);
  const [thread] = threads(store);
  const title = 'Season plan';
  for (let id = 1; id <= 300; id += 1) {
    const dated = { title, sportCodeId: 1001, modifiedMillis: now + id };
    plans(store).push({ ...own, ...dated, sessionEntityId: 900_000 + id });
    plans(store).push({ ...others, ...dated, publicTitle: title, sessionEntityId: 910_000 + id });
    sketches(store).push({
      ...sketch,
      title,
      sportCodeId: 1001,
      authorId: 4101,
      userProfileId: -1,
      modified: now + id,
      customPracticeId: 920_000 + id,
    });
    const question = { ...thread.question, posted: now + id };
    threads(store).push({ ...thread, title, sportCodeId: 1001, question, threadId: 930_000 + id });
  }
  const season = { sq: 'season plans', scId: 1001, limit: 2 };
  const found = async (action: string, id: string) =>
    (await coach(action, season)).map((item) => item[id]);
  const all = (first: number) => Array.from({ length: 300 }, (_, index) => first + 300 - index);
  expect(await found('SearchShopSessions.do', 'sessionEntityId')).toEqual([
    ...all(900_000),
    ...[910_300, 910_299],
  ]);
  expect(await found('Sketch/Search.do', 'customPracticeId')).toEqual(all(920_000));
  expect(await found('Threads/Search.do', 'threadId')).toEqual([930_300, 930_299]);
});

it('finds an answer by the title of its card in the help centre', async () => {
  const coach = await as('coach');
  const [found] = await coach('Threads/Search.do', { sq: 'your first five minutes', scId: '4278' });
  expect(found).toMatchObject({ title: 'What should I try first?' });
});

it.each([
  ['week 20', 'Week 20', 'Autumn 2025, week 2'],
  ['games', 'A game for six', 'A gallery'],
])('finds for "%s": %s, but not: %s', (term, ...titles) => {
  expect(fitting(titles, term, (title) => [title])).toEqual([titles[0]]);
});

it("finds a user's own plans and drawings only for that user", async () => {
  const [coach, colleague] = [await as('coach'), await as('colleague')];
  const plansOf = (list: Found[], author: number) =>
    list.filter(({ authorId }) => authorId === author).length;
  expect(plansOf(await coach('SearchShopSessions.do', passing), 4101)).toBeGreaterThan(0);
  expect(plansOf(await colleague('SearchShopSessions.do', passing), 4101)).toBe(0);
  expect((await coach('Sketch/Search.do', passing)).length).toBe(2);
  expect(await colleague('Sketch/Search.do', passing)).toEqual([]);
  const open = await colleague('Sketch/PublicSearch.do', { ...passing, sq: 'corner' });
  expect(open.length).toBeGreaterThan(0);
  expect(open.filter(({ privateContent }) => privateContent)).toEqual([]);
});

it('shows drawings of poor quality only to staff, who may have marked the wrong one', async () => {
  const [coach, staff] = [await as('coach'), await as('staff')];
  const corners = { ...passing, sq: 'corner' };
  const [{ customPracticeId: id }] = await coach('Sketch/PublicSearch.do', corners);
  sketchById(server.store, id)!.poorQuality = true;
  const isFound = async (search: typeof coach) =>
    (await search('Sketch/PublicSearch.do', corners)).some((one) => one.customPracticeId === id);
  expect([await isFound(coach), await isFound(staff)]).toEqual([false, true]);
});

it('finds pages of the website, including outdated ones', async () => {
  const coach = await as('coach');
  const { items } = await coach<{ items: { link: string; title: string }[] }>(
    'planner/gSearch.jsp',
    { query: 'passing', sportName: 'Hockey' },
  );
  const titles = items.map(({ title }) => title).join('\n');
  for (const sign of ['Did you know', '{', 'Hockey Coaching: Four']) expect(titles).toContain(sign);
  expect(items.length).toBeLessThan(11);
  const none = await coach('planner/gSearch.jsp', { query: 'zebra', sportName: 'Hockey' });
  expect(none).not.toHaveProperty('items');
});

it('suggests only popular searches that have results', async () => {
  const coach = await as('coach');
  for (const [folder, scId] of [
    ['Hockey', 1001],
    ['Netball', 1002],
    ['Soccer', 1011],
  ]) {
    const reply = await fetch(`${server.origin}/drills/${folder}/searchCloud.jsp`);
    const terms: { searchQuery: string }[] = await reply.json();
    expect(terms.length).toBeGreaterThan(3);
    for (const { searchQuery: sq } of terms) {
      expect(await coach('SearchDrills.do', { sq, scId }), sq).not.toEqual([]);
    }
  }
});

it('searches a text made of signs as quickly as any other', () => {
  const begun = performance.now();
  expect(fitting(['<'.repeat(100_000)], 'press', (text) => [text])).toEqual([]);
  expect(performance.now() - begun).toBeLessThan(1000);
});
