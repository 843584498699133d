import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { WebSocket } from 'ws';
import { mails } from './core/mail.ts';
import { plans } from './planner/plan-store.ts';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { sessions } from './sessions.ts';
import { sketches } from './sketches/sketch.ts';

/** Attacks and mistakes by other users, and what must still work for everybody else. */
let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

type Fields = Record<string, string | number>;

async function ask(path: string, fields: Fields = {}, cookie = ''): Promise<string> {
  const body = new URLSearchParams(Object.entries(fields).map(([key, value]) => [key, `${value}`]));
  const reply = await fetch(`${server.origin}/${path}`, {
    method: 'POST',
    headers: { cookie },
    body,
  });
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

it("deletes an account's content and never reuses its id", async () => {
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

it("hides the conversation about a pupil's plan from the other pupils", async () => {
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

it('shows comments on a private drawing only to users who may see the drawing', async () => {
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

it('ignores the "Host" header when it mails a link', async () => {
  const path = '/drills/SetTemporaryPassword.do?ea=coach@kestrova.test';
  await new Promise((resolve) =>
    request(server.origin + path, { headers: { host: 'stranger.example' } }, resolve).end(),
  );
  expect(mails(server.store)[0].fields['link']).toMatch(`${server.origin}/kv/`);
});

it('mails a password link that ends when the e-mail address changes', async () => {
  await ask('drills/SetTemporaryPassword.do', { ea: 'coach@kestrova.test' });
  const { search } = new URL(mails(server.store)[0].fields['link']);
  const isValid = async () => (await fetch(`${server.origin}/SetupResetPassword.do${search}`)).ok;
  expect(await isValid()).toBe(true);
  accountById(server.store, 4101)!.user.email = 'new@kestrova.test';
  expect(await isValid()).toBe(false);
});

it('serves only its own pictures, whatever host the request names', async () => {
  const inside = createServer((_, response) =>
    response.writeHead(200, { 'content-type': 'image/png' }).end(),
  ).listen(0, 'localhost');
  await new Promise((resolve) => inside.once('listening', resolve));
  const host = `localhost:${(inside.address() as AddressInfo).port}`;
  const path = `/corvane/proxy/imgProxy.jsp?imgURL=http://${host}/a.png`;
  const status = await new Promise((resolve) =>
    request(server.origin + path, { headers: { host } }, (reply) =>
      resolve(reply.statusCode),
    ).end(),
  );
  expect(status).toBe(404);
  inside.close();
});

it('sends letters from the form only to known receivers', async () => {
  const write = (recipient: string) => ask('servlet/EmailForm', { recipient, Comments: 'Hello' });
  expect(await write('anybody@club.example')).toBe('error');
  expect(await write('feedback@kestrova.test')).toBe('sent');
  expect(mails(server.store)).toHaveLength(1);
});

/** Opens a live connection of the coach. */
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

it("ends all other sessions when the password changes, and a session's connection when the user signs out", async () => {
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

it.each([
  { metadata: { uuid: { toString: 1 } } },
  { method: { toString: 1 } },
  { userAccountId: { toString: 1, valueOf: 1 } },
])('keeps running after the malformed live call %j', async (more) => {
  const socket = await connect('');
  const answers: string[] = [];
  socket.on('message', (text) => answers.push(String(text)));
  socket.send(JSON.stringify(call(more)));
  socket.send(JSON.stringify({ ping: true }));
  await expect.poll(() => answers.join()).toContain('Ping');
  socket.close();
});

it('refuses records that would crash an app that reads them', async () => {
  const coach = await as('coach');
  const save = (title: unknown) => coach('Planner/Save', { planner: JSON.stringify({ title }) });
  expect(await save({ a: 1 })).toBe('planner error');
  expect(await save(false)).toBe('planner error');
  const planner = '{"sections":[{"sections":[{"sessionPractices":false}]}]}';
  expect(await coach('Planner/Save', { planner })).toBe('planner error');
  // An earlier version stored such plans, which must not stop others from deleting their things.
  plans(server.store).push({ sessionEntityId: 1, ownerId: 4102, ...JSON.parse(planner) });
  const { customPracticeId: cpId } = JSON.parse(
    await coach('SaveCustomPractice', { title: 'Old' }),
  );
  expect(await coach('DeleteCustomPractice', { cpId })).toContain('deleted');
  expect(await save('Monday')).toContain('Monday');
  const deep = `${'{"a":'.repeat(20_000)}1${'}'.repeat(20_000)}`;
  await coach('User/ProfileStatus', { userAccountId: 4101, profileStatus: deep });
  expect(() => JSON.stringify(accountById(server.store, 4101))).not.toThrow();
});

it('refuses to delete the user name or e-mail address that a user needs to sign in', async () => {
  const coach = await as('coach');
  const change = (more: Fields) =>
    coach('UpdateBasicUserDetails', { userAccountId: 4101, ...more });
  expect(await change({ userName: ' ' })).toBe('error');
  expect(await change({ email: '' })).toBe('error');
  expect(await change({ city: '' })).toBe('success');
});

const titled = (title: string) => sketches(server.store).find((one) => one.title === title)!;
const showing = (customPracticeId: number) =>
  JSON.stringify({ title: 'Mine', sessionPractices: [{ customPractice: { customPracticeId } }] });

it('hides a drawing in a plan when its owner loses access to the drawing, but keeps the entry', async () => {
  const [coach, newcomer] = [await as('coach'), await as('newcomer')];
  const drawing = titled('Corner with two runners');
  const { customPracticeId: id } = drawing;
  const shared = JSON.parse(await coach('Planner/Save', { planner: showing(id) }));
  await coach('ShareItems', { seId: shared.sessionEntityId, 'memberId[0]': 504_103 });
  const own = JSON.parse(await newcomer('Planner/Save', { planner: showing(id) }));
  expect(own.sessionPractices[0].customPractice.title).toBe(drawing.title);

  await newcomer('DeleteSession', { seId: shared.sessionEntityId });
  drawing.title = 'For the final';
  const [entry] = own.sessionPractices;
  const changed = { ...own, title: 'Still mine', sessionPractices: [entry] };
  for (const reply of [
    await newcomer('Planner/Open', { seId: own.sessionEntityId }),
    await newcomer('Planner/Save', { planner: JSON.stringify(changed) }),
  ]) {
    expect(JSON.parse(reply).sessionPractices).toMatchObject([
      { customPractice: { customPracticeId: id } },
    ]);
    expect(reply).not.toContain('final');
  }
  // It must stay hidden after its author has deleted it.
  await coach('DeleteCustomPractice', { cpId: id });
  expect(await newcomer('Planner/Open', { seId: own.sessionEntityId })).not.toContain('final');
  expect(await coach('Planner/Open', { seId: shared.sessionEntityId })).toContain('final');
});

it('gives no lasting access to a public plan that was shared by somebody other than its owner', async () => {
  const [coach, colleague, newcomer] = [
    await as('coach'),
    await as('colleague'),
    await as('newcomer'),
  ];
  const sent = JSON.stringify({ title: 'For the final', openToPublic: true });
  const { sessionEntityId: seId } = JSON.parse(await coach('Planner/Save', { planner: sent }));
  expect(await newcomer('Planner/Open', { seId })).toBe('planner error');
  const plan = plans(server.store).find(({ sessionEntityId }) => sessionEntityId === seId)!;
  plan['openToPublic'] = true;
  expect(await colleague('ShareItems', { seId, 'memberId[0]': 504_103 })).toBe('success');
  expect(await newcomer('Planner/Open', { seId })).toContain('final');
  plan['openToPublic'] = false;
  expect(await newcomer('Planner/Open', { seId })).toBe('planner error');
  expect(await newcomer('Docs/FolderSearch', { sfId: 104_103 })).not.toContain('final');
});

it("lets pupils rate, but neither comment nor change their class's account", async () => {
  const li = await as('class', 7003);
  const pvId = 21_001;
  expect(await li('RateDrill', { pvId, rating: 4 })).toContain('"rating":4');
  expect(await li('SaveDrillComment', { pvId, comment: 'Li was here' })).toBe('error');
  const [{ practiceVariantRatingId: pvrId }] = JSON.parse(
    await (
      await as('colleague')
    )('GetPracticeRatings', { pvId }),
  ).filter((one: { comment?: object }) => one.comment);
  expect(await li('ReplyToDrillComment', { pvrId, comment: 'Li was here' })).toBe('error');

  const own = { userAccountId: 4105 };
  const cookie = { cookie: li.cookie };
  const image = { ...own, clearImage: 'true' };
  const profileStatus = '{"kestrova":{"about":"Ha"}}';
  expect(await ask('corvane/UserProfile/S3SetProfileImage.do', image, cookie.cookie)).toBe('error');
  expect(await li('User/ProfileStatus', { ...own, profileStatus })).toBe('error');
  const seId = 100_107;
  expect(await li('RateSession', { seId, rating: 4 })).toBe('success');
  expect(await li('SessionRatingComment', { seId, comment: 'Li was here' })).toBe('error');
  const [{ sessionRatingId: srId }] = JSON.parse(await li('JSON/SessionRatings', { seId }));
  expect(await li('ReplyToRatingComment', { srId, comment: 'Li was here' })).toBe('error');

  const video = { youTubeExternalId: 'h12345', youTubeTitle: 'Ha', sportCodeId: 1001 };
  expect(await li('Sketches/ConvertToSketch', video)).toContain('Ha');
  expect(await li('Sketches/FindPublic', { 'scId[0]': 1001 })).not.toContain('"Ha"');
  expect(await li('TrendingContent', { scId: 1001 })).not.toContain('"Ha"');
});

it('lets a class change its sports, but keeps the last one', async () => {
  const { cookie } = await as('class');
  const change = async (userSportInterests: object[]) => {
    const sportInterestsString = JSON.stringify({ userSportInterests });
    const reply = await ask('ltad/UpdateSportInterest.do', { sportInterestsString }, cookie);
    return reply === 'error' ? reply : JSON.parse(reply).userSportInterests;
  };
  const [hockey, netball] = await change([{ sportCodeId: 1002, isNew: true }]);
  expect(await change([{ ...hockey, isDelete: true }])).toEqual([netball]);
  expect(await change([{ ...netball, isDelete: true }])).toBe('error');
});

it('sends a pupil no live messages about other pupils', async () => {
  const [ada, li] = [await as('class', 7001), await as('class', 7003)];
  const heard = { ada: '', li: '' };
  const address = `${server.origin.replace('http', 'ws')}/servlet/chat?userId=4105`;
  for (const [name, { cookie }] of Object.entries({ ada, li })) {
    const socket = new WebSocket(address, { headers: { cookie } });
    socket.on('message', (text) => (heard[name as 'li'] += String(text)));
    await new Promise((resolve) => socket.once('open', resolve));
  }
  const userHash = accountById(server.store, 4105)!.user.uniqueIdentifier;
  const envelope = { method: 'getUserActions', userAccountId: 4105, userHash, club: 'Adas' };
  const requestData = JSON.stringify(envelope);
  expect(await ask('corvane/Websocket/Ajax.do', { requestData }, ada.cookie)).toBe('success');
  await expect.poll(() => heard.ada).toContain('Adas');
  expect(heard.li).toBe('');
});

it('never reveals passwords or other secrets of an account', async () => {
  const coach = await as('coach');
  await coach('UpdateUNP', { uaId: 4101, pw: 'new secret', pw2: 'new secret' });
  const values = await (await fetch(`${server.origin}/developer.json`)).text();
  expect(values).toContain('"password":"practice"');
  expect(values).not.toMatch(/new secret|uniqueIdentifier|postCode/);
});

it("removes a phone's push token from its previous user", async () => {
  const phone = { deviceJson: '{"uuid":"P1"}', token: 'T1' };
  await (
    await as('coach')
  )('App/RegisterToken', { ...phone, uaId: 4101 });
  await (
    await as('colleague')
  )('App/RegisterToken', { ...phone, uaId: 4102 });
  const tokensOf = (id: number) => accountById(server.store, id)!.pushTokens.length;
  expect([tokensOf(4101), tokensOf(4102)]).toEqual([0, 1]);
});

it('removes links to other sites from its e-mails', async () => {
  const coach = await as('coach');
  const reference = 'https://evil.example/login';
  const text = `Look: ${reference} or www.evil.example!`;
  const receiver = 'aunt@else.test';
  const title = `Plan ${reference}`;
  const made = await coach('Planner/Save', { planner: JSON.stringify({ title }) });
  const seId = JSON.parse(made).sessionEntityId;
  await coach('ShareItems', { seId, reference, comment: text, 'nonMember[0]': receiver });
  await coach('InviteMemberToMyTeam', {
    receiver,
    receiversName: 'Ann',
    reference,
    message: text,
    link: reference,
  });
  const sent = JSON.stringify(mails(server.store));
  expect(mails(server.store)).toHaveLength(2);
  expect(sent).not.toContain('evil');
  expect(sent).toContain(`"reference":"${server.origin}`);
  expect(sent).toContain('Robin Ashdown shares the session plan “Plan');
  expect(sent).toContain(`register at Kestrova with the address ${receiver}.`);
});

it('keeps a protected plan open to others while somebody enters wrong pass codes', async () => {
  const coach = await as('coach');
  const link = await coach('PublishSession', { seId: 100_150, p: 'red' });
  const id = /id=([\w-]+)/.exec(link)![1];
  const [known, guesser, member] = [{ id, p: 'red' }, await as('newcomer'), await as('colleague')];
  const guest = await fetch(`${server.origin}/drills/OPS.do?id=${id}&p=red`);
  const cookie = guest.headers.get('set-cookie')!.split(';')[0];
  for (let index = 0; index < 9; index++) {
    await guesser('OPS', { id, p: index });
    await ask('drills/OPS.do', { id, p: index });
  }
  expect(await guesser('OPS', known)).toContain('passCodeNeeded');
  expect(await member('OPS', known)).toContain('sessionEntityId');
  expect(await ask('drills/OPS.do', known, cookie)).toContain('sessionEntityId');
  const headers = { 'x-forwarded-for': '198.51.100.1, 203.0.113.7' };
  const other = await fetch(`${server.origin}/drills/OPS.do?id=${id}&p=red`, { headers });
  expect(await other.text()).toContain('sessionEntityId');
});

it('refuses a request that repeats a field thousands of times', async () => {
  const coach = await as('coach');
  const sports = Array.from({ length: 2000 }, (_, index) => [`scId[${index}]`, 1001]);
  expect(await coach('Interactions/GeneralNotifications', Object.fromEntries(sports))).toBe('');
});

it('limits the length of names and keeps the profile text out of lists', async () => {
  const coach = await as('coach');
  const long = 'a'.repeat(200_000);
  const own = { userAccountId: 4101 };
  const statusWith = (about: string) =>
    JSON.stringify({ kestrova: { about, availableForWork: true } });
  expect(await coach('UpdateBasicUserDetails', { ...own, firstName: long.slice(0, 999) })).toBe(
    'error',
  );
  expect(await coach('User/ProfileStatus', { ...own, profileStatus: statusWith(long) })).toBe('');
  const short = { ...own, profileStatus: statusWith('About me') };
  expect(await coach('User/ProfileStatus', short)).toContain('About me');
  expect(await coach('User', { uaId: 4101 })).toContain('About me');
  const list = await coach('Interactions/GeneralNotifications', { 'scId[0]': 1001 });
  expect(list).toContain('availableForWork":true');
  expect(list).not.toContain('About me');
});
