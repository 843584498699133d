import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '' })));
afterAll(() => server.close());

type Fields = Record<string, string | number>;

/** Signs a sample user in and returns a function that calls actions as that user. */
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

/** A public plan without ratings. */
const PUBLIC = 100_107;
/** A private plan of the coach. */
const OWN = 100_150;

it("keeps one rating per user and updates the plan's average", async () => {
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

it('opens a protected link only with its current pass code, whose last blank does not count, and then lets guests print the plan', async () => {
  const coach = await person('coach');
  const published = await coach('PublishSession.do', { seId: OWN, p: 'blue & green' });
  const id = /OPS\.do\?id=([\w-]+)/.exec(published)?.[1];
  const visit = (path: string, cookie = '') =>
    fetch(`${server.origin}/drills/${path}`, { headers: { cookie }, redirect: 'manual' });
  for (const p of ['', 'anything', 'Blue & green']) {
    const reply = await visit(`OPS.do?id=${id}&p=${encodeURIComponent(p)}`);
    expect(await reply.json()).toEqual({ passCodeNeeded: true, waitSeconds: 0 });
    expect(reply.headers.get('set-cookie')).toBeNull();
  }
  expect(await (await visit('OPS.do?id=&p=x')).text()).toBe('');
  const opened = await visit(`OPS.do?id=${id}&p=blue%20%26%20green%20`);
  expect(await opened.json()).toMatchObject({ sessionEntityId: OWN, canEdit: false });

  // Printing loads the plan by its id.
  const cookie = opened.headers.get('set-cookie')!.split(';')[0];
  const printed = async () => (await visit(`Planner/Open.do?seId=${OWN}`, cookie)).text();
  expect(await printed()).toContain(`"sessionEntityId":${OWN}`);
  expect(await (await visit(`Planner/Open.do?seId=${OWN}`)).text()).toContain('pleaseLogin');
  await coach('PublishSession.do', { seId: OWN, p: 'red' });
  expect(await printed()).toContain('pleaseLogin');
  // Users who can't edit the plan don't see its code.
  const viewer = await person('colleague');
  for (const [who, code] of [
    [coach, 'red'],
    [viewer, ''],
  ] as const) {
    const told = await who('CheckPublishedSession.do', { seId: OWN });
    expect(told).toContain(`Pass Code:</span> ${code}</div>`);
  }
  const log = await (await fetch(`${server.origin}/local/requests`)).text();
  expect(log).not.toContain('green');
});

it('makes guests wait after several wrong pass codes', async () => {
  const coach = await person('coach');
  const published = await coach('PublishSession.do', { seId: OWN, p: 'red' });
  const id = /OPS\.do\?id=([\w-]+)/.exec(published)?.[1];
  const attempt = async (p: string) =>
    (await fetch(`${server.origin}/drills/OPS.do?id=${id}&p=${p}`)).json();
  for (const p of ['a', 'b', 'c', 'd']) expect(await attempt(p)).toMatchObject({ waitSeconds: 0 });
  expect(await attempt('e')).toMatchObject({ waitSeconds: 1 });
  expect(await attempt('red')).toEqual({ passCodeNeeded: true, waitSeconds: 1 });
  await new Promise((resolve) => setTimeout(resolve, 1000));
  expect(await attempt('red')).toMatchObject({ sessionEntityId: OWN });
});

it('lets only the people in a conversation read it and write in it', async () => {
  const [coach, colleague, staff] = await Promise.all(['coach', 'colleague', 'staff'].map(person));
  expect(await coach('ShareItems.do', { seId: OWN, comment: 'To nobody' })).toBe('error');
  const receivers = { 'memberId[0]': 504_102, 'nonMember[0]': 'COLLEAGUE@kestrova.test' };
  const comment = 'a & b + c';
  expect(await coach('ShareItems.do', { seId: OWN, comment, ...receivers })).toBe('success');
  const threads = async (who: typeof coach) =>
    JSON.parse(await who('SharedItems.do', { seId: OWN }));
  const thread = (await threads(colleague)).at(-1);
  expect(thread).toMatchObject({ unviewedCommentsCount: 1, comments: [{ comment }] });
  expect(thread.commenters).toHaveLength(2);

  const siId = thread.sharedItemId;
  expect(await threads(staff)).toEqual([]);
  expect(await staff('AddComment.do', { siId, comment: 'Hello' })).toBe('error');
  // The comment belongs to the signed-in user, whatever role the request names.
  await colleague('AddComment.do', { siId, rId: 504_101, comment: 'Yes' });
  await colleague('ViewedComments.do', { siId });
  expect((await threads(colleague)).at(-1).unviewedCommentsCount).toBe(0);
  expect((await threads(coach)).at(-1)).toMatchObject({
    unviewedCommentsCount: 1,
    comments: [{}, { comment: 'Yes', creatorId: 504_102 }],
  });
});

it('publishes a plan when it is shared with somebody without an account, but not for a colleague', async () => {
  const coach = await person('coach');
  const seId = 100_151;
  const linkAfter = async (receiver: string) => {
    await coach('ShareItems.do', { seId, 'nonMember[0]': receiver });
    return !!JSON.parse(await coach('JSON/Session.do', { seId })).publishId;
  };
  expect(await linkAfter('colleague@kestrova.test')).toBe(false);
  expect(await linkAfter('aunt@else.test')).toBe(true);
});

it.each([
  [OWN, 'Hockey'],
  [1, 'x'],
])('redirects the mailed link of plan %i to the app with the sport "%s"', async (seId, sport) => {
  const address = `${server.origin}/drills/EditSession.do?seId=${seId}`;
  const reply = await fetch(address, { redirect: 'manual' });
  expect(reply.headers.get('location')).toBe(`/app/home#sessions/${sport}/x/${seId}`);
});
