import { afterAll, beforeAll, expect, it } from 'vitest';
import { teamLinks } from './home/team.ts';
import { accountById } from './samples/accounts.ts';
import { type LocalServer, startLocalServer } from './server.ts';
import { sessions } from './sessions.ts';
import { sketchById } from './sketches/sketch.ts';

/** Checks for each kind of record which people can read it and which can change it. */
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

const STRANGER = 4103;
const planner = (plan: object) => ({ planner: JSON.stringify(plan) });
const WORD = 'For the final';

/** Returns the record from the reply to a call that must succeed. */
const made = async (reply: Promise<string>) => JSON.parse(await reply);

const people: Record<string, Ask> = {};
let ada: Ask;
/**
 * How to read and change each kind of record, and a pattern for the reply to a successful change.
 */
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
  const sfId = await createFolder(owner, WORD, 104_101);
  const shares = { 'shareUser[0]': 4111, 'shareUser[1]': 4102, 'shareUser[2]': 4112 };
  await owner('MyStuff/ShareFolder', { sfId, ...shares, 'editAccess[0]': 'true' });

  const plan = await made(owner('Planner/Save', planner({ title: WORD, sessionFolderId: sfId })));
  const seId: number = plan.sessionEntityId;
  const drawing = await made(owner('SaveCustomPractice', { title: WORD, sfId }));
  const cpId: number = drawing.customPracticeId;
  await owner('Sketches/SaveComment', { customPracticeId: cpId, comment: WORD });
  const ratings = owner('Sketches/GetCustomPracticeRatings', { customPracticeId: cpId });
  const [{ practiceVariantRatingId: pvrId }] = await made(ratings);
  const receivers = { 'memberId[0]': 504_111, 'memberId[1]': 504_102, 'memberId[2]': 504_112 };
  await owner('ShareItems', { seId, comment: WORD, ...receivers });
  const [{ sharedItemId: siId }] = await made(owner('SharedItems', { seId }));
  const own = await made(ada('Planner/Save', planner({ title: WORD })));
  const question = { title: WORD, message: WORD, scId: 1001, fscIndex: 1 };
  const thread = await made(owner('AskQuestion', question));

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
const all = (may: string) => ({
  owner: may,
  editor: may,
  reader: may,
  'former reader': may,
  stranger: may,
});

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
])('%s: the right people can read it and change it', async (kind, expected) => {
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

async function createFolder(by: Ask, fn: string, psfId: number): Promise<number> {
  return (await made(by('MyStuff/CreateFolder', { fn, psfId }))).sessionFolderId;
}

/** Creates a folder that another user may edit, and returns its id. */
async function sharedFolder(by: Ask, home: number, withId: number): Promise<number> {
  const sfId = await createFolder(by, 'Ours', home);
  const share = { sfId, shareSubFolders: 'true', 'shareUser[0]': withId, 'editAccess[0]': 'true' };
  expect(await by('MyStuff/ShareFolder', share)).toBe('shared');
  return sfId;
}

it("keeps a user's private notes on a video out of the public item for that video", async () => {
  const { owner, stranger } = people;
  const video = { youTubeExternalId: 'hK7notes1Me', youTubeTitle: 'Press', sportCodeId: 1001 };
  const externalId = JSON.stringify({ youtube: video.youTubeExternalId });
  const own = { title: WORD, description: WORD, externalId, sportCodeId: 1001 };
  await owner('SaveCustomPractice', { cpId: -1, privateContent: 'true', ...own });
  expect(await stranger('CheckTubeAdapter', video)).toBe('none');
  const item = await made(stranger('Sketches/ConvertToSketch', video));
  expect(item).toMatchObject({ title: 'Press', description: '', authorId: 4100 });
  const { customPracticeId } = item;
  expect(await stranger('Sketches/FavoriteThis', { customPracticeId })).toBe('success');
  expect(await made(stranger('CheckTubeAdapter', video))).toMatchObject({ customPracticeId });
});

it('lets only the owner make a drawing public or private, and ignores that field when a drawing is saved', async () => {
  const { editor, owner } = people;
  const sfId = await sharedFolder(owner, 104_101, 4111);
  const { customPracticeId: cpId } = await made(owner('SaveCustomPractice', { title: 'A', sfId }));
  const drawing = { canvasJson: '{"objects":[]}', image: 'iVBORw0KGgo=' };
  for (const [who, fields, isPrivate] of [
    [editor, { privateContent: 'false' }, true],
    [owner, { privateContent: 'false' }, false],
    [editor, { privateContent: 'true' }, false],
    [owner, { privateContent: 'true', ...drawing }, false],
    [owner, { privateContent: 'true' }, true],
  ] as const) {
    const title = `${fields.privateContent} ${isPrivate}`;
    const saved = await made(who('SaveCustomPractice', { cpId, title, ...fields }));
    expect(saved).toMatchObject({ title, privateContent: isPrivate });
  }
});

it('lets an editor rearrange a shared folder, but not take its content away', async () => {
  const { editor, owner } = people;
  const CLUB = 990_041;
  // The editor's own folder may lie in the shared one, beside it in the same club, or at home.
  const top = await createFolder(owner, 'Ours', CLUB);
  const mayEdit = { shareSubFolders: 'true', 'shareUser[0]': 4111, 'editAccess[0]': 'true' };
  await owner('MyStuff/ShareFolder', { sfId: top, ...mayEdit });
  const sub = await createFolder(owner, 'Sub', top);
  const other = await createFolder(owner, 'Other', top);
  const boxes = [await createFolder(editor, 'Box', top), await createFolder(editor, 'Box', CLUB)];
  boxes.push(await sharedFolder(editor, 104_111, 4101));
  const savePlan = async (who: Ask) =>
    (await made(who('Planner/Save', planner({ title: WORD, sessionFolderId: top }))))
      .sessionEntityId;
  const [seId, theirs] = [await savePlan(owner), await savePlan(editor)];
  const drawing = owner('SaveCustomPractice', { title: WORD, sfId: top });
  const { customPracticeId: cpId } = await made(drawing);
  const move = async (to: number) => {
    const replies = [
      await editor('MyStuff/MoveSession', { seId, mtId: to }),
      await editor('SaveCustomPractice', { cpId, sessionFolderId: to }),
      await editor('MyStuff/UpdateFolder', { sfId: sub, psfId: to, fn: 'Sub' }),
    ];
    return replies.map((reply) => !/^"?(error)?"?$/.test(reply));
  };
  for (const box of boxes) expect(await move(box), `${box}`).toEqual([false, false, false]);
  // Only those who may edit a folder can move it.
  await owner('MyStuff/ShareFolder', { sfId: sub, 'shareUser[0]': 4111 });
  expect(await move(other)).toEqual([true, true, false]);
  await owner('MyStuff/ShareFolder', { sfId: sub, ...mayEdit });
  expect(await move(other)).toEqual([true, true, true]);
  // The owner of the folder may move what others have put there.
  expect(await owner('MyStuff/MoveSession', { seId: theirs, mtId: sub })).toBe('moved');
});

it.each(['the folder leaves the club', 'the owner removes them from it'])(
  'keeps what colleagues put into a folder there when %s, and lets them find it at home until they have access again',
  async (reason) => {
    const { editor: jonas, owner, stranger } = people;
    const [CLUB, HOME, JONAS, JONAS_HOME] = [990_041, 104_101, 4111, 104_111];
    const isMove = reason === 'the folder leaves the club';
    const sfId = await createFolder(owner, 'Season 25', isMove ? CLUB : HOME);
    const access = { sfId, shareSubFolders: 'true' };
    const take = () =>
      isMove
        ? owner('MyStuff/UpdateFolder', { sfId, psfId: HOME, fn: 'Season 25' })
        : owner('MyStuff/ShareFolder', { ...access, 'removeUser[0]': JONAS });
    const giveBack = () =>
      isMove
        ? owner('MyStuff/UpdateFolder', { sfId, psfId: CLUB, fn: 'Season 25' })
        : owner('MyStuff/ShareFolder', {
            ...access,
            'shareUser[0]': JONAS,
            'contributeAccess[0]': 'true',
          });
    await giveBack();
    await owner('MyStuff/AlterFolderLive', { sfId, live: 'true' });
    const plan = planner({ title: WORD, sessionFolderId: sfId });
    const { sessionEntityId: seId } = await made(jonas('Planner/Save', plan));
    const { customPracticeId: cpId } = await made(
      jonas('SaveCustomPractice', { title: WORD, sfId }),
    );
    const sub = await createFolder(jonas, 'Sub', sfId);
    const sessionPractices = [
      { sessionPracticeId: -1, customPractice: { customPracticeId: cpId } },
    ];
    const withDrawing = planner({ title: 'Week 1', sessionFolderId: sfId, sessionPractices });
    const { sessionEntityId: ofOwner } = await made(owner('Planner/Save', withDrawing));
    const hasAll = async (who: Ask, folder: number) => {
      const found = await who('Docs/FolderSearch', { sfId: folder });
      if (!found) return false;
      const { folders, media, sessions } = JSON.parse(found);
      return [
        folders.some((one: Record<string, number>) => one['sessionFolderId'] === sub),
        media.some((one: Record<string, number>) => one['customPracticeId'] === cpId),
        sessions.some((one: Record<string, number>) => one['sessionEntityId'] === seId),
      ].every(Boolean);
    };
    expect(await stranger('Planner/Open', { seId })).toContain(WORD);
    await take();
    expect([await hasAll(jonas, JONAS_HOME), await hasAll(owner, sfId)]).toEqual([true, true]);
    expect(await owner('Planner/Open', { seId: ofOwner })).toContain(WORD);
    // What others put into his subfolder isn't his.
    const later = planner({ title: WORD, sessionFolderId: sub });
    const { sessionEntityId: ofOthers } = await made(owner('Planner/Save', later));
    expect(await jonas('Planner/Open', { seId: ofOthers })).not.toContain(WORD);
    expect(await jonas('MyStuff/AlterFolderLive', { sfId: sub, live: 'true' })).toBe('');
    // The folder is public, but its author no longer knows who can see it.
    for (const [action, fields] of [
      ['Planner/Open', { seId }],
      ['JSON/CustomPractice', { cpId }],
    ] as const) {
      expect(await stranger(action, fields)).not.toContain(WORD);
      expect((await made(jonas(action, fields))).sessionFolderId).toBe(JONAS_HOME);
    }
    // Moving something to where its author already finds it changes nothing.
    await jonas('MyStuff/MoveSession', { seId, mtId: JONAS_HOME });
    await jonas('SaveCustomPractice', { cpId, sessionFolderId: JONAS_HOME });
    await giveBack();
    expect([await hasAll(jonas, sfId), await hasAll(owner, sfId)]).toEqual([true, true]);
    expect(await hasAll(jonas, JONAS_HOME)).toBe(false);

    // Once the folder is deleted, everything stays in its owner's personal folder.
    expect(await owner('MyStuff/DeleteFolder', { sfId })).toBe('');
    await take();
    expect(await owner('MyStuff/DeleteFolder', { sfId })).toBe('deleted');
    expect(await hasAll(jonas, JONAS_HOME)).toBe(true);
    expect(await jonas('Planner/Open', { seId: ofOthers })).not.toContain(WORD);
    expect(await owner('Planner/Open', { seId })).not.toContain(WORD);
  },
);

it('gives the subfolders of a removed colleague to the owner of the folder, even closed ones', async () => {
  const { editor: jonas, owner, stranger } = people;
  const season = await sharedFolder(owner, 104_101, 4111);
  const sub = await createFolder(jonas, 'Sub', season);
  const sfId = await createFolder(jonas, 'Deep', sub);
  const friend = { 'shareUser[0]': STRANGER, 'editAccess[0]': 'true' };
  await jonas('MyStuff/ShareFolder', { sfId, 'removeUser[0]': 4101, ...friend });
  const mayChange = async (who: Ask) =>
    !!(await who('MyStuff/AlterFolderLive', { sfId, live: 'false' }));
  const all = () => Promise.all([owner, jonas, stranger].map(mayChange));
  expect(await all()).toEqual([false, true, true]);
  const jonasIn = { sfId: season, shareSubFolders: 'true' };
  await owner('MyStuff/ShareFolder', { ...jonasIn, 'removeUser[0]': 4111 });
  expect(await all()).toEqual([true, false, true]);
  await owner('MyStuff/ShareFolder', { sfId, 'removeUser[0]': STRANGER });
  expect(await all()).toEqual([true, false, false]);
  await owner('MyStuff/ShareFolder', { ...jonasIn, 'shareUser[0]': 4111 });
  expect(await all()).toEqual([false, true, false]);
});

it('moves a folder with the content of everybody who has access to its new place', async () => {
  const { owner, reader } = people;
  const season = await sharedFolder(owner, 104_101, 4102);
  const sfId = await createFolder(owner, 'U12', season);
  for (const who of [owner, reader])
    await who('Planner/Save', planner({ title: WORD, sessionFolderId: sfId }));
  await owner('MyStuff/UpdateFolder', { sfId, psfId: 990_041, fn: 'U12' });
  for (const who of [owner, reader])
    expect((await made(who('Docs/FolderSearch', { sfId }))).sessions).toHaveLength(2);
});

it('keeps a subfolder closed to somebody whose access to the folder above changes or ends', async () => {
  const { owner, reader } = people;
  const [top, season] = [
    await sharedFolder(owner, 104_101, 4102),
    await sharedFolder(owner, 104_101, 4102),
  ];
  const sub = await createFolder(owner, 'Sub', season);
  const end = (sfId: number) =>
    owner('MyStuff/ShareFolder', { sfId, shareSubFolders: 'true', 'removeUser[0]': 4102 });
  await end(sub);
  const less = { shareSubFolders: 'true', 'shareUser[0]': 4102, 'contributeAccess[0]': 'true' };
  await owner('MyStuff/ShareFolder', { sfId: season, ...less });
  expect(await reader('Docs/FolderSearch', { sfId: season })).toContain('folders');
  expect(await reader('Docs/FolderSearch', { sfId: sub })).toBe('');
  await end(season);
  await owner('MyStuff/UpdateFolder', { sfId: season, psfId: top, fn: 'Season' });
  expect(await reader('Docs/FolderSearch', { sfId: season })).toContain('folders');
  expect(await reader('Docs/FolderSearch', { sfId: sub })).toBe('');
});

it('lets pupils read what is shared with their class, but not change it', async () => {
  const { nobody, owner, pupil, stranger } = people;
  const [ofClass, ofTeacher] = [4105, 4110].map((id) => accountById(server.store, id)!);
  ofTeacher.profiles = structuredClone(ofClass.profiles);
  const [teacher, pupilOfTeacher] = [await as('academy'), await as('academy', 7003)];
  const given = await sharedFolder(owner, 104_101, 4105);
  const [school, own] = [990_031, 104_110];
  const closed = await createFolder(teacher, 'Marks', school);
  const staff = await as('staff');
  const plansIn = async (who: Ask, sessionFolderId: number) =>
    (await made(who('Planner/Save', planner({ title: WORD, sessionFolderId })))).sessionEntityId;
  const all = {
    given: await plansIn(owner, given),
    school: await plansIn(staff, school),
    marks: await plansIn(teacher, closed),
    own: await plansIn(teacher, own),
  };
  const readers = {
    pupil,
    'a class without a pupil': await as('class'),
    teacher,
    pupilOfTeacher,
    stranger,
    nobody,
  };
  const found: Record<string, string> = {};
  for (const [name, ask] of Object.entries(readers)) {
    const opened: string[] = [];
    for (const [place, seId] of Object.entries(all)) {
      if ((await ask('Planner/Open', { seId })).includes(WORD)) opened.push(place);
    }
    found[name] = opened.join(' ');
  }
  expect(found).toEqual({
    pupil: 'given school marks',
    'a class without a pupil': 'given school marks',
    teacher: 'school marks own',
    pupilOfTeacher: 'school',
    stranger: '',
    nobody: '',
  });
  for (const seId of [all.given, all.school]) {
    const change = planner({ sessionEntityId: seId, title: 'Mine' });
    expect(await pupil('Planner/Save', change)).not.toContain('sessionEntityId');
    expect(await pupil('MyStuff/DeleteSession', { seId })).toBe('');
  }
  expect(await pupil('MyStuff/CreateFolder', { fn: 'Mine', psfId: school })).toMatch(/^"*$/);
});

it("notifies only the pupil who made a drawing of others' ratings, not the rest of the class", async () => {
  const { owner, pupil } = people;
  const drawing = ada('SaveCustomPractice', { title: 'Our corner', privateContent: 'false' });
  const { customPracticeId, privateContent } = await made(drawing);
  // Pupils can't publish, but earlier versions let them.
  expect(privateContent).toBe(true);
  sketchById(server.store, customPracticeId)!.privateContent = false;
  expect(await pupil('JSON/CustomPractice', { cpId: customPracticeId })).toContain('Our corner');
  await owner('Sketches/Rate', { customPracticeId, rating: 4 });
  expect(await ada('Interactions/UnviewedNotifications')).toContain('Our corner');
  expect(await pupil('Interactions/UnviewedNotifications')).not.toContain('Our corner');
});

it("closes a pupil's plans as soon as the app signs the pupil out", async () => {
  const last = await as('class', 7002);
  const { sessionEntityId: seId } = await made(last('Planner/Save', planner({ title: WORD })));
  expect(await last('GetUsersProfiles')).toContain('Ada Brook');
  expect(await last('Planner/Open', { seId })).toContain(WORD);
  expect(await last('GetUsersProfiles', { signsPupilOut: 'true' })).toContain('Ada Brook');
  for (const action of ['Planner/Open', 'JSON/Session', 'Session/Save', 'MyStuff/DeleteSession'])
    expect(await last(action, { seId, title: 'Mine' })).not.toMatch(/For the final|Mine|deleted/);
  expect(await (await as('class', 7002))('Planner/Open', { seId })).toContain(WORD);
});

it('shows what a pupil writes about a plan to its sender, but not to the rest of the class', async () => {
  const { owner, pupil: li } = people;
  const { sessionEntityId: seId } = await made(owner('Planner/Save', planner({ title: 'Ours' })));
  await owner('ShareItems', { seId, comment: 'Who is ill?', 'memberId[0]': 504_105 });
  const [{ sharedItemId: siId }] = await made(owner('SharedItems', { seId }));
  await ada('AddComment', { siId, comment: 'I am' });
  await owner('AddComment', { siId, comment: 'Get well' });
  const found: Record<string, string> = {};
  for (const [name, ask] of Object.entries({ owner, ada, li })) {
    const [{ comments, unviewedCommentsCount }] = await made(ask('SharedItems', { seId }));
    const said = comments.map(({ comment }: { comment: string }) => comment);
    found[name] = `${said.join(', ')}: ${unviewedCommentsCount} new`;
  }
  expect(found).toEqual({
    owner: 'Who is ill?, I am, Get well: 0 new',
    ada: 'Who is ill?, I am, Get well: 1 new',
    li: 'Who is ill?, Get well: 2 new',
  });
  // Without a pupil, the reply is that of a lost session, so the app signs the pupil in again.
  expect(await (await as('class'))('AddComment', { siId, comment: 'Me, too' })).toContain(
    'pleaseLogin',
  );
});

it("closes a pupil's conversation about a plan to classmates who open the plan by its link", async () => {
  const { owner, pupil: li } = people;
  const { sessionEntityId: seId } = await made(ada('Planner/Save', planner({ title: 'Mine' })));
  await ada('ShareItems', { seId, comment: 'I was ill', 'memberId[0]': 504_101 });
  const [{ sharedItemId: siId }] = await made(ada('SharedItems', { seId }));
  await owner('AddComment', { siId, comment: 'Get well' });
  const link = await ada('PublishSession', { seId });
  expect(await li('OPS', { id: /id=([\w-]+)/.exec(link)![1], p: '' })).toContain('Mine');
  expect(await li('SharedItems', { seId })).toBe('[]');
  expect(await li('AddComment', { siId, comment: 'Ha' })).toBe('error');
  expect(await li('Interactions/UnviewedNotifications')).not.toContain('Mine');
});

it("leaves the class's team to its teacher", async () => {
  const { pupil } = people;
  const roles = { creatorId: 504_105, roleId: 504_101 };
  const teacher = await as('academy');
  const before = structuredClone(teamLinks(server.store));
  for (const [action, fields] of [
    ['AddMemberToMyTeam', roles],
    ['InviteMemberToMyTeam', { receiver: 'aunt@else.test', receiversName: 'Aunt' }],
    ['UpdateRoleLinks', { ...roles, update: 'remove' }],
  ] as const)
    expect(await pupil(action, fields)).toBe('error');
  expect(teamLinks(server.store)).toEqual(before);
  // Pupils can't accept a request, so the teacher's needs no answer and the others' wait unseen.
  const waiting = { creatorId: 504_110, roleId: 504_105, confirmed: false };
  teamLinks(server.store).push(waiting);
  for (const ask of [people['owner'], teacher])
    expect(await ask('AddMemberToMyTeam', { roleId: 504_105 })).toBe('success');
  const links = teamLinks(server.store).filter(({ roleId }) => roleId === 504_105);
  expect(links).toMatchObject([
    { creatorId: 504_110, confirmed: true },
    { creatorId: 504_101, confirmed: false },
  ]);
  expect(await pupil('Interactions/UnviewedNotifications')).not.toContain('RoleLink');
  expect(await pupil('FollowUser', { postingId: 4102, scId: 1001 })).toBe('success');
  // The pupils see who their class's teammates are, but not their addresses.
  const { team } = await made(pupil('User', { uaId: 4105, options: '{team:true}' }));
  expect([team.confirmedTeam.length > 0, JSON.stringify(team).includes('@')]).toEqual([
    true,
    false,
  ]);
});

it('shows a plan that was sent to the class in the folder of each pupil, and lets each read the news of it', async () => {
  const { owner, pupil: li } = people;
  const title = 'For the whole class';
  const { sessionEntityId: seId } = await made(owner('Planner/Save', planner({ title })));
  await owner('ShareItems', { seId, 'memberId[0]': 504_105 });
  const unread = async (ask: Ask) => {
    const { notifications } = await made(ask('Interactions/UnviewedNotifications'));
    return notifications.find(
      ({ session }: { session?: { title: string } }) => session?.title === title,
    );
  };
  for (const ask of [ada, li]) {
    expect(await ask('Docs/FolderSearch', { sfId: 104_105 })).toContain(title);
    const { interactionNotificationId } = await unread(ask);
    await ask('Interactions/SetViewed', { 'inIds[0]': interactionNotificationId });
    expect(await unread(ask)).toBeUndefined();
  }
});

it('keeps pupils from removing a plan that was sent to the whole class', async () => {
  const { owner, pupil } = people;
  const { sessionEntityId: seId } = await made(owner('Planner/Save', planner({ title: WORD })));
  await owner('ShareItems', { seId, 'memberId[0]': 504_105, 'memberId[1]': 504_110 });
  expect(await pupil('DeleteSession', { seId })).toBe('');
  expect(await pupil('Planner/Open', { seId })).toContain(WORD);
  const teacher = await as('academy');
  expect(await teacher('DeleteSession', { seId })).toBe('removed');
  expect(await teacher('Planner/Open', { seId })).not.toContain(WORD);
});
