import { afterAll, beforeAll, expect, it } from 'vitest';
import { type LocalServer, startLocalServer } from './server.ts';
import { sessions } from './sessions.ts';

/** Each kind of record, asked for by each kind of person: what they read, and what they change. */
let server: LocalServer;
afterAll(() => server.close());

type Fields = Record<string, string | number>;
type Ask = (action: string, fields?: Fields) => Promise<string>;

async function as(user?: string, pupilId?: number): Promise<Ask> {
  let cookie = '';
  if (user) {
    const order = JSON.stringify({ user: `${user}@kestrova.test`, do: 'open' });
    const opened = await fetch(`${server.origin}/local/session`, { method: 'POST', body: order });
    const { kvJSession } = await opened.json();
    sessions(server.store).find(({ id }) => id === kvJSession)!.pupilId = pupilId;
    cookie = `JSESSIONID=${kvJSession}`;
  }
  return async (action, fields = {}) => {
    const address = `${server.origin}/drills/${action}.do`;
    const sent = Object.entries(fields).map(([name, value]) => [name, `${value}`]);
    const body = new URLSearchParams(sent);
    return (await fetch(address, { method: 'POST', headers: { cookie }, body })).text();
  };
}

const planner = (plan: object) => ({ planner: JSON.stringify(plan) });
const WORD = 'For the final';

const people: Record<string, Ask> = {};
let ada: Ask;
/** By the name of its kind: what shows it, what changes it, and what the answer to a change holds. */
const kinds: Record<string, { read: Parameters<Ask>; change?: Parameters<Ask>; done?: RegExp }> =
  {};

beforeAll(async () => {
  server = await startLocalServer({ app: '.' });
  const owner = await as('coach');
  ada = await as('class', 7001);
  Object.assign(people, {
    owner,
    editor: await as('jonas'),
    reader: await as('colleague'),
    'former reader': await as('priya'),
    pupil: await as('class', 7003),
    stranger: await as('newcomer'),
    nobody: await as(),
  });
  const read = async (reply: Promise<string>) => JSON.parse(await reply);
  const folder = owner('MyStuff/CreateFolder', { fn: WORD, psfId: 104_101 });
  const { sessionFolderId: sfId } = await read(folder);
  const shares = { 'shareUser[0]': 4111, 'shareUser[1]': 4102, 'shareUser[2]': 4112 };
  await owner('MyStuff/ShareFolder', { sfId, ...shares, 'editAccess[0]': 'true' });

  const plan = await read(owner('Planner/Save', planner({ title: WORD, sessionFolderId: sfId })));
  const seId: number = plan.sessionEntityId;
  const drawing = await read(owner('SaveCustomPractice', { title: WORD, sfId }));
  const cpId: number = drawing.customPracticeId;
  await owner('Sketches/SaveComment', { customPracticeId: cpId, comment: WORD });
  const ratings = owner('Sketches/GetCustomPracticeRatings', { customPracticeId: cpId });
  const [{ practiceVariantRatingId: pvrId }] = await read(ratings);
  const receivers = { 'memberId[0]': 504_111, 'memberId[1]': 504_102, 'memberId[2]': 504_112 };
  await owner('ShareItems', { seId, comment: WORD, ...receivers });
  const [{ sharedItemId: siId }] = await read(owner('SharedItems', { seId }));
  const own = await read(ada('Planner/Save', planner({ title: WORD })));
  const question = { title: WORD, message: WORD, scId: 1001, fscIndex: 1 };
  const thread = await read(owner('AskQuestion', question));

  await owner('MyStuff/ShareFolder', { sfId, 'removeUser[0]': 4112 });
  await people['former reader']('DeleteSession', { seId });

  const answer = { forumMessageId: thread.question.forumMessageId, commentText: 'Well asked' };
  const renamed = { title: `${WORD}!` };
  Object.assign(kinds, {
    plan: {
      read: ['Planner/Open', { seId }],
      change: ['Planner/Save', planner({ sessionEntityId: seId, ...renamed })],
      done: /sessionEntityId/,
    },
    "pupil's plan": {
      read: ['Planner/Open', { seId: own.sessionEntityId }],
      change: ['Planner/Save', planner({ sessionEntityId: own.sessionEntityId, ...renamed })],
      done: /sessionEntityId/,
    },
    drawing: {
      read: ['JSON/CustomPractice', { cpId }],
      change: ['SaveCustomPractice', { cpId, ...renamed }],
      done: /customPracticeId/,
    },
    folder: {
      read: ['Docs/FindFolder', { sfId }],
      change: ['MyStuff/AlterFolderLive', { sfId, live: 'false' }],
      done: /sessionFolderId/,
    },
    comment: {
      read: ['Sketches/GetCustomPracticeRatings', { customPracticeId: cpId }],
      change: ['ReplyToDrillComment', { pvrId, comment: 'Good' }],
      done: /commentId/,
    },
    chat: {
      read: ['SharedItems', { seId }],
      change: ['AddComment', { siId, comment: 'Good' }],
      done: /creatorId/,
    },
    notification: {
      read: ['Interactions/UnviewedNotifications', {}],
    },
    account: {
      read: ['User', { uaId: 4101 }],
      change: ['UpdateBasicUserDetails', { userAccountId: 4101, city: 'X' }],
      done: /success/,
    },
    question: {
      read: ['OpenQuestion', { tId: thread.threadId }],
      change: ['Thread/CommentOnForumMessage', answer],
      done: /commentId/,
    },
  });
});

const nobodyElse = { 'former reader': '', pupil: '', stranger: '', nobody: '' };
const shared = { owner: 'changes', editor: 'changes', reader: 'reads', ...nobodyElse };
const talks = { ...shared, reader: 'changes' };
const all = (may: string) => ({ owner: may, editor: may, reader: may, 'former reader': may, stranger: may }); // prettier-ignore

it.each([
  ['plan', shared],
  ["pupil's plan", { owner: '', editor: '', reader: '', ...nobodyElse }],
  ['drawing', shared],
  ['folder', shared],
  ['comment', talks],
  ['chat', talks],
  ['notification', { owner: 'reads', editor: 'reads', reader: 'reads', ...nobodyElse }],
  ['account', { ...all('reads'), owner: 'changes', pupil: 'reads', nobody: '' }],
  ['question', { ...all('changes'), pupil: 'reads', nobody: 'reads' }],
])('%s: who reads it, and who changes it', async (kind, expected) => {
  const { change, done, read } = kinds[kind];
  const found: Record<string, string> = {};
  for (const [name, ask] of Object.entries(people)) {
    const isShown = /For the final|Robin/.test(await ask(...read));
    const isDone = change && done?.test(await ask(...change));
    found[name] = isDone ? 'changes' : isShown ? 'reads' : '';
  }
  expect(found).toEqual(expected);
  if (kind === "pupil's plan") expect(await ada(...read)).toContain(WORD);
});
