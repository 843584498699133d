import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from './server.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

/** Asks as one of the sample people. */
async function as(user: string) {
  const order = {
    method: 'POST',
    body: JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' }),
  };
  const { kvJSession } = await (await fetch(`${server.origin}/local/session`, order)).json();
  return async (action: string, query = '', init?: RequestInit) => {
    const address = `${server.origin}/drills/${action};jsessionid=${kvJSession}?${query}`;
    return (await fetch(address, init)).text();
  };
}

const folder = 'Hockey/passing-and-receiving';
type Ask = Awaited<ReturnType<typeof as>>;
const firstDrill = async (ask: Ask) =>
  JSON.parse(await ask(`${folder}/jsonIndex.jsp`)).practices[0];

it('gives one drill in every shape', async () => {
  const ask = await as('coach');
  expect(await ask('Hockey/catJSON.js')).toMatch(/catFolder: "passing-and-receiving"/);
  const { linkHref, oldPracticeCode, pracTitle } = await firstDrill(ask);
  const page = JSON.parse(await ask(linkHref.replace('drills/', ''), 'dec=dirDrill'));
  expect([page.practiceTitle, page.oldPracticeCode]).toEqual([pracTitle, oldPracticeCode]);
  expect(JSON.parse(await ask('FindDrill.do', `opc=${oldPracticeCode}`)).practiceTitle).toBe(
    pracTitle,
  );
  expect(await ask('FindDrill.do', 'opc=none', { method: 'POST' })).toBe('[]');
});

describe('ratings', () => {
  it('change the average that everybody reads', async () => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    const { practiceVariantId: id, ratingCount } = await firstDrill(coach);
    await coach('RateDrill.do', `pvId=${id}&rating=1`);
    await coach('RateDrill.do', `pvId=${id}&rating=5`);
    const { rating, ratingCount: after } = await firstDrill(colleague);
    expect(after).toBe(ratingCount + 1);
    expect(rating).toBeGreaterThan(4);
    expect(await coach('RateDrill.do', `pvId=${id}&rating=6`)).toBe('error');
  });

  it('and comments are removed by staff alone', async () => {
    const [coach, staff] = [await as('coach'), await as('staff')];
    const { practiceVariantId: id } = await firstDrill(coach);
    const comments = async () =>
      JSON.parse(await coach('GetPracticeRatings.do', `pvId=${id}`)).map(
        ({ commentText }: { commentText: string }) => commentText,
      );
    const words = encodeURIComponent('Worked & fun?');
    const { commentId } = JSON.parse(
      await coach('SaveDrillComment.do', `pvId=${id}&comment=${words}`),
    );
    expect(await comments()).toContain('Worked & fun?');
    expect(await coach('DeleteComment.do', `commentId=${commentId}`)).toBe('error');
    expect(await coach('RateDrill.do', `pvId=${id}&uaId=4102&rating=1`)).toBe('error');
    expect(await staff('DeleteComment.do', `commentId=${commentId}`)).toBe('success');
    expect(await comments()).not.toContain('Worked & fun?');
  });
});

describe('a clipboard', () => {
  const save = (ask: Ask, plan: object) => {
    const body = `planner=${encodeURIComponent(JSON.stringify(plan))}&userClipboard=true`;
    const headers = { 'content-type': 'application/x-www-form-urlencoded' };
    return ask('Planner/Save.do', '', { method: 'POST', body, headers }).then((reply) =>
      reply.startsWith('{') ? JSON.parse(reply) : reply,
    );
  };
  const entry = (id: number, more = {}) => ({
    sessionPracticeId: -1,
    orderIndex: 0,
    practiceVariant: { practiceVariantId: id },
    ...more,
  });

  it('keeps what another device added and drops what is flagged', async () => {
    const ask = await as('newcomer');
    const { practiceVariantId: id, pracTitle } = await firstDrill(ask);
    const first = await save(ask, { sessionEntityId: -1, sessionPractices: [entry(id)] });
    expect(first.sessionPractices[0].practiceVariant.practice.practiceDetail.practiceName).toBe(
      pracTitle,
    );
    const { sessionEntityId } = first;
    await save(ask, {
      sessionEntityId,
      sessionPractices: [...first.sessionPractices, entry(id, { orderIndex: 1 })],
    });
    const known = { ...first.sessionPractices[0], deleted: true };
    const last = await save(ask, {
      sessionEntityId,
      sessionPractices: [known, entry(id, { deleted: true })],
    });
    expect(last.sessionPractices).toHaveLength(1);
    expect(last.sessionPractices[0].sessionPracticeId).not.toBe(known.sessionPracticeId);
  });

  it('is nobody else’s to read or write', async () => {
    const { sessionEntityId } = await save(await as('newcomer'), { sessionEntityId: -1 });
    const other = await as('colleague');
    expect(await other('Planner/Open.do', `seId=${sessionEntityId}`)).toBe('planner error');
    expect(await save(other, { sessionEntityId, title: 'Mine' })).toBe('planner error');
  });
});
