import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '' })));
afterAll(() => server.close());

type Fields = Record<string, string | number>;

/** Signs somebody in and returns how they ask the server. */
async function person(name: string) {
  const order = { user: `${name}@kestrova.test`, do: 'open' };
  const opened = await fetch(`${server.origin}/local/session`, {
    method: 'POST',
    body: JSON.stringify(order),
  });
  const { kvJSession } = (await opened.json()) as { kvJSession: string };
  return async (action: string, fields: Fields = {}) => {
    const body = new URLSearchParams(Object.entries(fields).map(([key, of]) => [key, String(of)]));
    const headers = { cookie: `JSESSIONID=${kvJSession}` };
    const reply = await fetch(`${server.origin}/drills/${action}`, {
      method: 'POST',
      headers,
      body,
    });
    return reply.text();
  };
}

/** A plan of the library that nobody has rated. */
const PUBLIC = 100_107;

it('keeps one rating for each person, which changes the plan everywhere', async () => {
  const [coach, colleague] = await Promise.all(['coach', 'colleague'].map(person));
  const plan = async () => JSON.parse(await coach('JSON/Session.do', { seId: PUBLIC }));
  expect(await plan()).toMatchObject({ rating: 0, ratingCount: 0 });
  expect(await coach('SessionRatingComment.do', { seId: PUBLIC, comment: 'Good' })).toBe('error');
  for (const rating of [1, 4]) await coach('RateSession.do', { seId: PUBLIC, rating });
  await colleague('RateSession.do', { seId: PUBLIC, rating: 5 });
  expect(await coach('RateSession.do', { seId: PUBLIC, rating: 6 })).toBe('error');
  expect(await plan()).toMatchObject({ rating: 4.5, ratingCount: 2 });
  expect(await coach('SessionRatingComment.do', { seId: PUBLIC, comment: 'Good' })).toBe('success');
  const ratings = async () => JSON.parse(await coach('JSON/SessionRatings.do', { seId: PUBLIC }));
  const [own] = await ratings();
  expect(own).toMatchObject({ rating: 4, commentText: 'Good' });
  await colleague('ReplyToRatingComment.do', { srId: own.sessionRatingId, comment: 'a & b' });
  expect((await ratings())[0].comments[1]).toMatchObject({
    comment: 'a & b',
    user: { fullName: 'Maya Thornbury' },
  });
});
