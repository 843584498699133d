import { afterAll, beforeAll, beforeEach, describe, expect, it } from 'vitest';
import { mails } from '../core/mail.ts';
import { planById } from '../planner/plan-store.ts';
import { addGroupMember } from '../profile/group-actions.ts';
import { findAccount } from '../samples/accounts.ts';
import { type LocalServer, startLocalServer } from '../server.ts';
import { folderById } from './folder-tree.ts';

let server: LocalServer;
beforeAll(async () => void (server = await startLocalServer({ app: '.' })));
beforeEach(() => server.store.reset());
afterAll(() => server.close());

type Ask = (action: string, query?: string) => Promise<string>;

/** Signs a sample user in and returns a function that calls actions as that user. */
async function as(user: string): Promise<Ask> {
  const order = { user: `${user}@kestrova.test`, do: 'open' };
  const opened = await fetch(`${server.origin}/local/session`, {
    method: 'POST',
    body: JSON.stringify(order),
  });
  const { kvJSession } = await opened.json();
  return async (action, query = '') => {
    const address = `${server.origin}/drills/${action};jsessionid=${kvJSession}?${query}`;
    return (await fetch(address)).text();
  };
}

interface Contents {
  folders: { sessionFolderId: number; folderName: string; parentSessionFolderId: number }[];
  sessions: { sessionEntityId: number; title: string; sessionFolderId: number }[];
  media: { customPracticeId: number; title: string; sessionFolderId: number }[];
}

async function contents(ask: Ask, id: number, more = ''): Promise<Contents | undefined> {
  const reply = await ask('Docs/FolderSearch.do', `sfId=${id}${more}`);
  return reply ? JSON.parse(reply) : undefined;
}

const folderIds = async (ask: Ask, id: number) =>
  (await contents(ask, id))?.folders.map(({ sessionFolderId }) => sessionFolderId);
const planIds = async (ask: Ask, id: number) =>
  (await contents(ask, id))?.sessions.map(({ sessionEntityId }) => sessionEntityId);

const HOME = 104_101;
const COLLEAGUE_HOME = 104_102;
const [OWN, PARENT, CHILD] = [9, 990_001, 990_002];
const [VIEWED, CONTRIBUTED, EDITED] = [990_101, 990_102, 990_103];

it("shows the folders of a user's own tree, including received ones", async () => {
  const coach = await as('coach');
  const home = await contents(coach, HOME);
  expect(home?.folders.map(({ sessionFolderId }) => sessionFolderId).sort()).toEqual(
    [OWN, 12, PARENT, 990_003, 990_004, 990_005, VIEWED, EDITED].sort(),
  );
  const all = [...(home?.folders ?? []).map((one) => one.parentSessionFolderId)];
  expect(new Set(all)).toEqual(new Set([HOME]));
  expect(new Set(home?.sessions.map((plan) => plan.sessionFolderId))).toEqual(new Set([HOME]));
  // The user has moved one received folder into an own folder.
  expect(await folderIds(coach, PARENT)).toEqual([CHILD, CONTRIBUTED]);
  const moved = folderById(server.store, CONTRIBUTED)!;
  delete moved.keptIn;
  const former = moved.shares.find(({ userAccountId }) => userAccountId === 4101)!;
  expect(await folderIds(coach, PARENT)).toEqual([CHILD]);
  former.keptIn = PARENT;
  expect(await folderIds(coach, PARENT)).toEqual([CHILD, CONTRIBUTED]);
  expect((await folderIds(await as('colleague'), COLLEAGUE_HOME))?.includes(VIEWED)).toBe(true);
});

it.each([
  ['a stranger', 'priya', VIEWED, false],
  ['a stranger', 'priya', HOME, false],
  ['a stranger', 'priya', 990_110, true],
  ['a reader', 'coach', VIEWED, true],
  ['everybody', 'newcomer', 13_217_160, true],
  ['a stranger to the group', 'coach', 990_031, false],
])('lets %s (%s) see folder %i: %s', async (_who, user, id, allowed) => {
  const ask = await as(user);
  expect(!!(await contents(ask, id))).toBe(allowed);
  expect('folder' in JSON.parse(await ask('Docs/FindFolder.do', `sfId=${id}`))).toBe(allowed);
});

describe('what a user may do', () => {
  const rename = (id: number, parent = HOME) =>
    ['MyStuff/UpdateFolder.do', `sfId=${id}&psfId=${parent}&fn=New&description=`] as const;
  const add = (id: number) =>
    ['MyStuff/CreateFolder.do', `psfId=${id}&fn=Sub&description=`] as const;
  const publish = (id: number) => ['MyStuff/AlterFolderLive.do', `sfId=${id}&live=true`] as const;
  const remove = (id: number) => ['MyStuff/DeleteFolder.do', `sfId=${id}`] as const;
  const give = (id: number) =>
    ['MyStuff/ShareFolder.do', `sfId=${id}&shareUser[0]=4111&editAccess[0]=true`] as const;

  it.each([
    [OWN, 'rename add publish remove give'],
    [PARENT, 'rename add publish give'],
    [EDITED, 'rename add publish'],
    [CONTRIBUTED, 'add'],
    [VIEWED, ''],
    [990_110, ''],
    [HOME, 'add'],
    [999_999, ''],
  ])('in folder %i: %s', async (id, allowed) => {
    const parent = id === CONTRIBUTED ? PARENT : HOME;
    const done: string[] = [];
    const tries = {
      rename: rename(id, parent),
      add: add(id),
      publish: publish(id),
      remove: remove(id),
      give: give(id),
    };
    for (const [name, [action, query]] of Object.entries(tries)) {
      server.store.reset();
      if (await (await as('coach'))(action, query)) done.push(name);
    }
    expect(done.join(' ')).toBe(allowed);
    const unnamed = await as('coach');
    expect(await unnamed('MyStuff/CreateFolder.do', `psfId=${id}&fn=%20`)).not.toContain('Folder');
  });
});

it.each([
  ['nobody', undefined, ''],
  ['a reader', 'editAccess[0]=false', ''],
  ['a contributor', 'contributeAccess[0]=true', ''],
  ['an editor', 'editAccess[0]=true', 'movePlan deletePlan moveItem deleteItem'],
])(
  "lets %s change the owner's plans and drawings in a folder: %s, %s",
  async (_who, level, allowed) => {
    const DRAWING = 600_001;
    const done: string[] = [];
    const [plan] = (await planIds(await as('coach'), OWN)) ?? [];
    const tries = {
      movePlan: ['MyStuff/MoveSession.do', `seId=${plan}&mtId=${OWN}`],
      deletePlan: ['MyStuff/DeleteSession.do', `seId=${plan}`],
      moveItem: ['SaveCustomPractice.do', `cpId=${DRAWING}&sessionFolderId=${OWN}`],
      deleteItem: ['DeleteCustomPractice.do', `cpId=${DRAWING}`],
    };
    for (const [name, [action, query]] of Object.entries(tries)) {
      server.store.reset();
      const coach = await as('coach');
      await coach('SaveCustomPractice.do', `cpId=${DRAWING}&sessionFolderId=${OWN}`);
      if (level) await coach('MyStuff/ShareFolder.do', `sfId=${OWN}&shareUser[0]=4111&${level}`);
      const reply = await (await as('jonas'))(action, query);
      if (reply && reply !== 'error') done.push(name);
    }
    expect(done.join(' ')).toBe(allowed);
  },
);

describe('moving', () => {
  const move = (ask: Ask, id: number, name: string, parent: number) =>
    ask('MyStuff/UpdateFolder.do', `sfId=${id}&psfId=${parent}&fn=${name}&description=`);

  it("a received folder doesn't move it for its owner", async () => {
    const coach = await as('coach');
    const name = encodeURIComponent('Under 12s, autumn term');
    expect(await move(coach, VIEWED, name, OWN)).toContain(`"parentSessionFolderId":${OWN}`);
    expect(await folderIds(coach, OWN)).toEqual([VIEWED]);
    expect(await folderIds(await as('colleague'), COLLEAGUE_HOME)).toContain(VIEWED);
  });

  it('a plan changes only its folder, and is refused for plans of others', async () => {
    const coach = await as('coach');
    const before = (await contents(coach, HOME))?.sessions.find((one) => one.title === 'Week 2');
    const id = before?.sessionEntityId;
    expect(await coach('MyStuff/MoveSession.do', `seId=${id}&mtId=${VIEWED}`)).toBe('');
    expect(await coach('MyStuff/MoveSession.do', `seId=${id}&mtId=${OWN}`)).not.toBe('');
    const after = (await contents(coach, OWN))?.sessions.find((one) => one.title === 'Week 2');
    expect(after).toEqual({ ...before, sessionFolderId: OWN });
    const [theirs] = (await planIds(coach, VIEWED)) ?? [];
    expect(await coach('MyStuff/MoveSession.do', `seId=${theirs}&mtId=${OWN}`)).toBe('');
    // Both folders may be edited, but the author has no access to the second one.
    const [shared] = (await planIds(coach, EDITED)) ?? [];
    expect(await coach('MyStuff/MoveSession.do', `seId=${shared}&mtId=${OWN}`)).toBe('');
    expect(await coach('MyStuff/MoveSession.do', `seId=${shared}&mtId=990104`)).not.toBe('');
  });
});

describe('sharing a folder', () => {
  const giveMaya = (level: string) =>
    `sfId=${PARENT}&shareSubFolders=true&shareUser[0]=4102&${level}`;

  it('includes its subfolders, notifies the colleague once, and can be ended', async () => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    const told = async () =>
      JSON.parse(await colleague('Interactions/UnviewedNotifications.do')).notifications;
    expect(await coach('MyStuff/ShareFolder.do', giveMaya('editAccess[0]=false'))).not.toBe('');
    expect(await folderIds(colleague, COLLEAGUE_HOME)).toContain(PARENT);
    expect(await folderIds(colleague, PARENT)).toEqual([CHILD]);
    expect(await colleague('MyStuff/CreateFolder.do', `psfId=${CHILD}&fn=Mine`)).toBe('');
    await coach('MyStuff/ShareFolder.do', giveMaya('contributeAccess[0]=true'));
    const made = JSON.parse(await colleague('MyStuff/CreateFolder.do', `psfId=${CHILD}&fn=Mine`));
    expect(await folderIds(coach, CHILD)).toEqual([made.sessionFolderId]);
    expect((await told()).map((one: { sessionFolder?: object }) => one.sessionFolder)).toEqual([
      { sessionFolderId: PARENT, folderName: 'Set pieces' },
    ]);
    await coach('MyStuff/ShareFolder.do', `sfId=${PARENT}&shareSubFolders=true&removeUser[0]=4102`);
    expect(await contents(colleague, CHILD)).toBeUndefined();
    // The colleague keeps what she created there.
    expect(await folderIds(colleague, COLLEAGUE_HOME)).toContain(made.sessionFolderId);
  });

  it('by e-mail tells who shares it, never takes rights away, and reaches a new subfolder', async () => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    const invite = (level: string, to: string) =>
      coach('ShareMembersAndNonMembers.do', `sfId=${OWN}&ars=${level}&nonMember[0]=${to}`);
    const mayAdd = async () =>
      !!(await colleague('MyStuff/CreateFolder.do', `psfId=${OWN}&fn=New`));
    const colleagues = 'colleague@kestrova.test';
    expect(await invite('canEdit', colleagues)).toBe('success');
    expect(await invite('canView', colleagues)).toBe('success');
    expect(await mayAdd()).toBe(true);
    expect(await invite('canView', 'new@else.test')).toBe('success');
    expect(mails(server.store).at(-1)?.fields).toMatchObject({
      subject: 'Robin Ashdown shares the folder “Drills” with you',
      message: 'To open the folder, register at Kestrova with the address new@else.test.',
    });
    await coach('MyStuff/CreateFolder.do', `psfId=${OWN}&fn=Below`);
    expect(await folderIds(colleague, OWN)).toHaveLength(2);
  });

  const CONTRIBUTE = 'contributeAccess[0]=true';
  const EDIT = 'editAccess[0]=true';
  it.each([
    ['a first right above', [], 'view', 'edit'],
    ['a better right above', ['view'], CONTRIBUTE, 'edit'],
    ['a lower right above', [CONTRIBUTE], 'view', 'view'],
  ])('changes the right in a subfolder only with %s', async (_title, before, last, expected) => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    await coach('MyStuff/ShareFolder.do', `sfId=${CHILD}&shareUser[0]=4102&${EDIT}`);
    for (const level of [...before, last]) await coach('MyStuff/ShareFolder.do', giveMaya(level));
    const isDone = await colleague('MyStuff/AlterFolderLive.do', `sfId=${CHILD}&live=true`);
    expect(isDone ? 'edit' : 'view').toBe(expected);
  });

  it('in the folder of a club shows its owner all members, and leaves them their rights', async () => {
    const [CLUB, JONAS] = [990_041, 4111];
    const [admin, jonas] = [await as('colleague'), await as('jonas')];
    const made = JSON.parse(await admin('MyStuff/CreateFolder.do', `psfId=${CLUB}&fn=Season`));
    const id = made.sessionFolderId;
    const rightsOfJonas = async () => {
      const { folder } = JSON.parse(await admin('Docs/FindFolder.do', `sfId=${id}`));
      const ids = folder.sharedUsers.map(
        (one: Record<string, Record<string, number>>) => one['userAccount']['userAccountId'],
      );
      expect(ids).toContain(4101);
      expect(new Set(ids).size, 'nobody is listed twice').toBe(ids.length);
      expect(ids).not.toContain(4102);
      const mayAdd = !!(await jonas('MyStuff/CreateFolder.do', `psfId=${id}&fn=Mine`));
      return [folder.sharedUsers[ids.indexOf(JONAS)].contributeAccess, mayAdd];
    };
    const share = async () => {
      const mail = `sfId=${id}&ars=canView&nonMember[0]=jonas@kestrova.test`;
      await admin('ShareMembersAndNonMembers.do', mail);
      await admin('MyStuff/ShareFolder.do', `sfId=${id}&nvId=41`);
    };
    await share();
    expect(await rightsOfJonas()).toEqual([true, true]);
    // A level that was chosen for one person counts more than that of the club.
    await admin('MyStuff/ShareFolder.do', `sfId=${id}&shareUser[0]=${JONAS}`);
    await share();
    expect(await rightsOfJonas()).toEqual([false, false]);
  });

  it.each([
    ['at home', COLLEAGUE_HOME, 1],
    ["in the club's folder", 990_041, 0],
  ])(
    '%s with a club ends for new members once one member has lost the access, until it is shared again',
    async (_place, parent, news) => {
      const admin = await as('colleague');
      const made = JSON.parse(await admin('MyStuff/CreateFolder.do', `psfId=${parent}&fn=Season`));
      const id = made.sessionFolderId;
      const share = (query: string) => admin('MyStuff/ShareFolder.do', `sfId=${id}&${query}`);
      const findsIt = async (user: string) => !!(await contents(await as(user), id));
      const join = (user: string) => {
        const [by, member] = ['colleague', user].map((name) =>
          findAccount(server.store, `${name}@kestrova.test`)!,
        );
        addGroupMember(server.store, by, member, 41);
      };
      await share('nvId=41');
      await share('shareUser[0]=4101');
      const told = await (await as('coach'))('Interactions/UnviewedNotifications.do');
      expect(told.split('"Season"')).toHaveLength(news + 1);
      // Only what is closed to members counts.
      const stranger = { userAccountId: 4120, editAccess: false, contributeAccess: false };
      folderById(server.store, id)!.shares.push({ ...stranger, noAccess: true });
      join('newcomer');
      expect(await findsIt('newcomer')).toBe(true);
      await share('removeUser[0]=4101');
      join('introduced');
      expect(await findsIt('introduced')).toBe(false);
      await share('nvId=41');
      expect([await findsIt('introduced'), await findsIt('coach')]).toEqual([true, false]);
    },
  );

  it('or a plan with oneself sends the mail only', async () => {
    const coach = await as('coach');
    const talks = () => coach('SharedItems.do', 'seId=100151');
    const before = await talks();
    const [to, own] = ['nonMember[0]=coach@kestrova.test', 'memberId[0]=504101'];
    expect(await coach('ShareItems.do', `seId=100151&${to}`)).toBe('success');
    expect(await coach('ShareMembersAndNonMembers.do', `sfId=${OWN}&${own}`)).toBe('success');
    expect(mails(server.store).map(({ fields }) => fields['receiver'])).toEqual(
      Array(2).fill('coach@kestrova.test'),
    );
    expect(await talks()).toBe(before);
  });

  it('lets others open the plans in it, and save them if they may edit', async () => {
    const coach = await as('coach');
    const open = async (folder: number) => {
      const [id] = (await planIds(coach, folder)) ?? [];
      return JSON.parse(await coach('Planner/Open.do', `seId=${id}`));
    };
    expect([(await open(VIEWED)).canEdit, (await open(EDITED)).canEdit]).toEqual([false, true]);
    const { sessions } = (await contents(await as('colleague'), VIEWED))!;
    const stranger = await as('priya');
    const id = sessions[0].sessionEntityId;
    expect(await stranger('Planner/Open.do', `seId=${id}`)).toBe('planner error');
    expect(await stranger('JSON/Session.do', `seId=${id}`)).toBe('');
  });
});

describe('deleting', () => {
  it('a received plan removes it only for the receiver', async () => {
    const [coach, colleague] = [await as('coach'), await as('colleague')];
    const received = 100_152;
    expect(await coach('MyStuff/DeleteSession.do', `seId=${received}`)).toBe('');
    expect(await coach('DeleteSession.do', `seId=${received}`)).not.toBe('');
    expect(await planIds(coach, HOME)).not.toContain(received);
    expect(await planIds(colleague, COLLEAGUE_HOME)).toContain(received);
    expect(await colleague('MyStuff/DeleteSession.do', `seId=${received}`)).not.toBe('');
    expect(await planIds(colleague, COLLEAGUE_HOME)).not.toContain(received);
  });
});

it("doesn't take a copy of a received plan for a received one", async () => {
  const coach = await as('coach');
  const { receivedFrom } = JSON.parse(await coach('Planner/Open.do', 'seId=100152'));
  expect(receivedFrom.firstName).toBe('Maya');
  // The app sends a copy with all fields of the plan that it was made from.
  const copy = encodeURIComponent(JSON.stringify({ title: 'A copy', receivedFrom }));
  const saved = JSON.parse(await coach('Planner/Save.do', `planner=${copy}`));
  expect(saved.receivedFrom).toBeUndefined();
  // Some plans were stored with it.
  planById(server.store, saved.sessionEntityId)!['receivedFrom'] = receivedFrom;
  const opened = JSON.parse(await coach('Planner/Open.do', `seId=${saved.sessionEntityId}`));
  expect(opened.receivedFrom).toBeUndefined();
});

it("keeps each pupil's plans hidden from the rest of the class", async () => {
  const CLASS_HOME = 104_105;
  const pupil = async (name: string) => {
    const ask = await as('class');
    await ask('UserProfile/Login.do', `userName=${encodeURIComponent(name)}&password=blue boots`);
    return ask;
  };
  const [ada, joshua] = [await pupil('Ada Brook'), await pupil('Joshua Featherstonehaugh')];
  const plan = encodeURIComponent(JSON.stringify({ sessionEntityId: -1, title: 'Ada’s' }));
  const { sessionEntityId } = JSON.parse(await ada('Planner/Save.do', `planner=${plan}`));
  expect(await planIds(ada, CLASS_HOME)).toEqual([sessionEntityId]);
  expect(await planIds(joshua, CLASS_HOME)).toEqual([]);
  expect(await contents(joshua, CLASS_HOME, '&upId=7001')).toBeUndefined();
  expect(await joshua('Planner/Open.do', `seId=${sessionEntityId}`)).toBe('planner error');
  expect(await joshua('MyStuff/DeleteSession.do', `seId=${sessionEntityId}`)).toBe('');
  expect(await contents(await as('class'), CLASS_HOME, '&upId=7001')).toBeUndefined();
});

it('deletes a folder that holds only a subfolder hidden from its owner, who is somebody else', async () => {
  const [coach, colleague] = [await as('coach'), await as('colleague')];
  const make = async (ask: Ask, parent: number) =>
    JSON.parse(await ask('MyStuff/CreateFolder.do', `psfId=${parent}&fn=Season`)).sessionFolderId;
  const season = await make(coach, HOME);
  await coach(
    'MyStuff/ShareFolder.do',
    `sfId=${season}&shareUser[0]=4102&contributeAccess[0]=true&shareSubFolders=true`,
  );
  const hidden = await make(colleague, season);
  expect(await coach('MyStuff/DeleteFolder.do', `sfId=${season}`)).toBe('');
  await colleague('MyStuff/ShareFolder.do', `sfId=${hidden}&removeUser[0]=4101`);
  expect(await coach('MyStuff/DeleteFolder.do', `sfId=${season}`)).toBe('deleted');
  expect(await folderIds(colleague, COLLEAGUE_HOME)).toContain(hidden);
});
