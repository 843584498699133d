import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
beforeAll(async () => (server = await startLocalServer({ app: 'none' })));
afterAll(() => server.close());

/** Signs a user in and returns a function that calls actions as that user. */
async function as(userName: string, password = 'practice') {
  const ask = async (path: string, fields: Record<string, string>, cookie = '') => {
    const address = `${server.origin}/${path}?${new URLSearchParams(fields)}`;
    return fetch(address, { headers: { cookie } });
  };
  const { kvJSession } = await (await ask('Login.do', { userName, password })).json();
  return (path: string, fields: Record<string, string> = {}) =>
    ask(path, fields, `JSESSIONID=${kvJSession}`);
}

it('lets users change only their own password, and refuses the old one afterwards', async () => {
  const coach = await as('leo@kestrova.test');
  const change = async (uaId: string, pw: string) =>
    (await coach('drills/UpdateUNP.do', { uaId, pw, pw2: pw })).text();
  expect(await change('4101', 'new secret')).toBe('error');
  expect(await change('4117', 'short')).toBe('error');
  expect(await change('4117', 'new secret')).toBe('success');
  const check = async (password: string) =>
    (await coach('corvane/User/Confirm.do', { userAccountId: '4117', password })).json();
  expect(await check('practice')).toHaveProperty('errorCode');
  expect(await check('new secret')).toEqual({});
  await expect(as('leo@kestrova.test')).rejects.toThrow();
});

it("lists a follower on both profiles, and refuses in a header if a user can't be followed", async () => {
  const coach = await as('grace@kestrova.test');
  const refusal = await coach('drills/FollowUser.do', { postingId: '4114' });
  expect(refusal.headers.get('followError')).toBeTruthy();
  const done = await coach('drills/FollowUser.do', { postingId: '4103', scId: '1001' });
  expect(done.headers.get('followError')).toBeNull();
  const lists = async (uaId: string) => (await coach('drills/User.do', { uaId })).json();
  expect((await lists('4103')).followers).toMatchObject([{ userAccountId: 4118 }]);
  expect((await lists('4118')).following).toMatchObject([{ userAccountId: 4103 }]);
});
