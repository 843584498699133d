import { request } from 'node:http';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { mails } from './core/mail.ts';
import { plans } from './planner/plan-store.ts';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { sessions } from './sessions.ts';
import { sketches } from './sketches/sketch.ts';

/** What strangers have tried, and what must go on working for who is none. */
let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

type Fields = Record<string, string | number>;

async function ask(path: string, fields: Fields = {}, cookie = ''): Promise<string> {
  const body = new URLSearchParams(Object.entries(fields).map(([key, value]) => [key, `${value}`]));
  const reply = await fetch(`${server.origin}/${path}`, { method: 'POST', headers: { cookie }, body }); // prettier-ignore
  return reply.text();
}

async function as(user: string, pupilId?: number) {
  const order = JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' });
  const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
  const { kvJSession } = await opened.json();
  sessions(server.store).find(({ id }) => id === kvJSession)!.pupilId = pupilId;
  const cookie = `JSESSIONID=${kvJSession}`;
  const call = (action: string, fields?: Fields) => ask(`drills/${action}.do`, fields, cookie);
  return Object.assign(call, { cookie });
}

it('gives the number of a deleted account to nobody, and keeps nothing of it', async () => {
  const id = 4124;
  const own = () => [
    ...plans(server.store).filter(({ ownerId }) => ownerId === id),
    ...sketches(server.store).filter(({ authorId }) => authorId === id),
  ];
  const leaver = await as('templates');
  await leaver('SaveCustomPractice', { title: 'Mine', image: '' });
  expect(own().length).toBeGreaterThan(1);
  expect(await leaver('User/DeleteAccount')).toContain('accountDeleted');
  const email = 'next@kestrova.test';
  await ask('drills/RegisterNewUser.do', { firstName: 'Next', email, password: 'practice' });
  const { user } = JSON.parse(await ask('Login.do', { userName: email, password: 'practice' }));
  expect(user.userAccountId).toBeGreaterThan(id);
  expect(own()).toEqual([]);
});

it("keeps what is said about a pupil's plan from the other pupils", async () => {
  const [ada, li, coach] = [await as('class', 7001), await as('class', 7003), await as('coach')];
  const planner = JSON.stringify({ title: 'Adas Plan' });
  const seId: number = JSON.parse(await ada('Planner/Save', { planner })).sessionEntityId;
  await ada('ShareItems', { seId, 'nonMember[0]': 'coach@kestrova.test', comment: 'Look' });
  const [{ sharedItemId: siId }] = JSON.parse(await ada('SharedItems', { seId }));
  expect(await coach('AddComment', { siId, comment: 'Well done' })).toContain('Well done');

  expect(await li('SharedItems', { seId })).toBe('[]');
  expect(await li('AddComment', { siId, comment: 'Ha' })).toBe('error');
  expect(await li('Interactions/UnviewedNotifications')).not.toContain('Adas Plan');
  expect(await ada('SharedItems', { seId })).toContain('Well done');
  expect(await ada('Interactions/UnviewedNotifications')).toContain('Adas Plan');
});

it('shows comments on a private drawing to those who may see it', async () => {
  const [coach, stranger] = [await as('coach'), await as('newcomer')];
  const drawing = sketches(server.store).find(
    ({ authorId, privateContent }) => authorId === 4101 && privateContent,
  )!;
  const { customPracticeId } = drawing;
  await coach('Sketches/SaveComment', { customPracticeId, comment: 'For the final' });
  const read = (who: typeof coach) =>
    who('Sketches/GetCustomPracticeRatings', { customPracticeId });
  expect(await read(stranger)).toBe('[]');
  const [{ practiceVariantRatingId: pvrId }] = JSON.parse(await read(coach));
  expect(await stranger('ReplyToDrillComment', { pvrId, comment: 'Ha' })).toBe('error');
  expect(await coach('ReplyToDrillComment', { pvrId, comment: 'Good' })).toContain('Good');
});

it('mails links to its own address alone, whatever the request calls it', async () => {
  const path = '/drills/SetTemporaryPassword.do?ea=coach@kestrova.test';
  await new Promise((resolve) =>
    request(server.origin + path, { headers: { host: 'stranger.example' } }, resolve).end(),
  );
  expect(mails(server.store)[0].fields['link']).toMatch(`${server.origin}/kv/`);
});

it('sends letters from the form to those alone who read them', async () => {
  const write = (recipient: string) => ask('servlet/EmailForm', { recipient, Comments: 'Hello' });
  expect(await write('anybody@club.example')).toBe('error');
  expect(await write('feedback@kestrova.test')).toBe('sent');
  expect(mails(server.store)).toHaveLength(1);
});

/** A live connection of the coach, and whether it still stands. */
async function connect(cookie: string) {
  const address = `${server.origin.replace('http', 'ws')}/servlet/chat?userId=4101`;
  const socket = new WebSocket(address, { headers: { cookie } });
  await new Promise((resolve) => socket.once('open', resolve));
  return socket;
}

const call = (more: object) => ({
  ...{ method: 'getUserActions', userAccountId: 4101, metadata: { uuid: crypto.randomUUID() } },
  ...{ userHash: accountById(server.store, 4101)!.user.uniqueIdentifier, ...more },
});
const post = (envelope: object) =>
  ask('corvane/Websocket/Ajax.do', { requestData: JSON.stringify(envelope) });

it('ends the other sessions with a new password, and every connection with its session', async () => {
  const [here, elsewhere] = [await as('coach'), await as('coach')];
  const old = call({});
  const heard = await connect(elsewhere.cookie);
  await here('UpdateUNP', { uaId: 4101, pw: 'new secret', pw2: 'new secret' });
  expect(await elsewhere('UsersFavourites', { scId: 1001 })).toBe('');
  await expect.poll(() => heard.readyState).toBe(WebSocket.CLOSED);
  expect(await post(old)).toBe('error');
  expect(await here('UsersFavourites', { scId: 1001 })).toContain('drills');
  expect(await post(call({}))).toBe('success');

  const own = await connect(here.cookie);
  await here('LogoutAction');
  await expect.poll(() => own.readyState).toBe(WebSocket.CLOSED);
});

it.each([{ metadata: { uuid: { toString: 1 } } }, { method: { toString: 1 } }])(
  'goes on after the live call %j',
  async (more) => {
    const socket = await connect('');
    const answers: string[] = [];
    socket.on('message', (text) => answers.push(String(text)));
    socket.send(JSON.stringify(call(more)));
    socket.send(JSON.stringify({ ping: true }));
    await expect.poll(() => answers.join()).toContain('Ping');
    socket.close();
  },
);

it('takes no record that would stop who reads it', async () => {
  const coach = await as('coach');
  const save = (title: unknown) => coach('Planner/Save', { planner: JSON.stringify({ title }) });
  expect(await save({ a: 1 })).toBe('planner error');
  expect(await save('Monday')).toContain('Monday');
  const deep = `${'{"a":'.repeat(20_000)}1${'}'.repeat(20_000)}`;
  await coach('User/ProfileStatus', { userAccountId: 4101, profileStatus: deep });
  expect(() => JSON.stringify(accountById(server.store, 4101))).not.toThrow();
});

it('leaves nobody without the name by which they sign in', async () => {
  const coach = await as('coach');
  const change = (more: Fields) =>
    coach('UpdateBasicUserDetails', { userAccountId: 4101, ...more });
  expect(await change({ userName: ' ' })).toBe('error');
  expect(await change({ email: '' })).toBe('error');
  expect(await change({ city: '' })).toBe('success');
});
