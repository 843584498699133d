import { expect, it } from 'vitest';
import { type Access, accessIn, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import type { SignedInRequest } from '../action.ts';
import type { Person } from '../person.ts';
import { plans } from '../planner/plan-store.ts';
import { accessToPlan } from '../planner/rights.ts';
import { type Account, accountById, accounts } from '../samples/accounts.ts';
import { club } from '../samples/groups.ts';
import { actions } from '../sections.ts';
import { accessToSketch } from '../sketches/rights.ts';
import { sketches } from '../sketches/sketch.ts';
import { drop, Store } from '../store.ts';
import {
  accessToFolder,
  folderById,
  folders,
  foldersIn,
  grantedAccess,
  ownerOf,
  pathToRoot,
} from './folder-tree.ts';
import { joinGroup } from './sharing.ts';

interface Folder {
  sessionFolderId: number;
  folderName: string;
  parentSessionFolderId: number;
  authorId: number;
}

/**
 * All that a user finds in their folder tree; `folderIds` lists the folders that contain each
 * thing.
 */
interface Seen {
  folders: Map<number, Folder>;
  folderIds: Map<string, number[]>;
}

/** Folder of the club whose members these users are, with its owner, and the club's administrator. */
const CLUB = 990_041;
const OWNER = 4104;
const ADMIN = 4102;

/** Who may do what with a folder, plan or drawing. */
interface Rights {
  authorId: number;
  folderId: number;
  /** Owners of the folders above it. They may change it. */
  owners: number[];
  /** Ids of the folders that contain it, and its own if it is one. */
  within: number[];
  /** Each account's right as an index of `LEVELS`; -1 for none. */
  levels: Map<number, number>;
}

/** Steps in which a user may receive rights. */
const GIFTS = ['leaveOrJoinClub', 'shareClubFolder'];

const LEVELS = ['view', 'contribute', 'edit', 'owner'];

function rightsIn(store: Store, people: Account[]): Map<string, Rights> {
  const all = new Map<string, Rights>();
  const note = (
    id: string,
    authorId: number,
    folderId: number,
    access: (who: Person) => Access | undefined,
  ) => {
    const above = pathToRoot(store, folderId);
    const owners = above.map((one) => one.authorId);
    const within = [...above.map((one) => one.sessionFolderId), Number(id.replace('folder', ''))];
    const levels = people.map((account): [number, number] => [
      idOf(account),
      LEVELS.indexOf(access({ store, account }) ?? ''),
    ]);
    all.set(id, { authorId, folderId, owners, within, levels: new Map(levels) });
  };
  for (const { authorId, parentSessionFolderId, sessionFolderId: id } of folders(store))
    note(`folder ${id}`, authorId, parentSessionFolderId, (who) => accessToFolder(who, id));
  for (const plan of plans(store))
    note(`plan ${plan['sessionEntityId']}`, plan['ownerId'], plan['sessionFolderId'], (who) =>
      accessToPlan(who, plan),
    );
  for (const sketch of sketches(store))
    note(`drawing ${sketch.customPracticeId}`, sketch.authorId, sketch.sessionFolderId, (who) =>
      accessToSketch(who, sketch),
    );
  return all;
}

type Step = (store: Store, who: Account) => void;

/** Returns a function that picks list items at random, always in the same order for a seed. */
function dice(seed: number) {
  let state = seed;
  const roll = () => (state = (state * 48_271) % 2_147_483_647) / 2_147_483_647;
  return <T>(list: readonly T[]): T => list[Math.floor(roll() * list.length)];
}

const idOf = ({ user }: Account) => user.userAccountId;
const homeOf = ({ user }: Account) => Number(user['psfId']);

/**
 * Calls an action directly, without the app's checks. Returns false or an empty value if it is
 * refused.
 */
function ask<T = unknown>(store: Store, account: Account, action: string, fields: object): T {
  const values = Object.entries(fields).map(([name, value]) => [name, `${value}`]);
  const person = { store, account };
  const sent = new URLSearchParams(values);
  const unused = { pathParams: [], files: [], live: { drop: () => undefined } };
  const request = { store, account, person, fields: sent, ...unused };
  const reply = actions[`drills/${action}.do`].run(request as never as SignedInRequest);
  if (typeof reply !== 'string') return reply as T;
  return (reply.startsWith('{') ? JSON.parse(reply) : !/^$|error/.test(reply)) as T;
}

type Contents = Partial<Record<'folders' | 'sessions' | 'media', Record<string, number>[]>>;

const look = (store: Store, account: Account, sfId: number) =>
  ask<Contents | false>(store, account, 'Docs/FolderSearch', { sfId });

function walk(store: Store, account: Account): Seen {
  const seen: Seen = { folders: new Map(), folderIds: new Map() };
  const visit = (id: number) => {
    const contents = look(store, account, id);
    expect(contents, `${idOf(account)} finds folder ${id} and may not open it`).toBeTruthy();
    const { folders = [], media = [], sessions = [] } = contents || {};
    const names = [
      ...folders.map((one) => `folder ${one['sessionFolderId']}`),
      ...sessions.map((one) => `plan ${one['sessionEntityId']}`),
      ...media.map((one) => `drawing ${one['customPracticeId']}`),
    ];
    for (const name of names) seen.folderIds.set(name, [...(seen.folderIds.get(name) ?? []), id]);
    for (const folder of folders as never as Folder[]) {
      const isKnown = seen.folders.has(folder.sessionFolderId);
      seen.folders.set(folder.sessionFolderId, folder);
      if (!isKnown) visit(folder.sessionFolderId);
    }
  };
  visit(homeOf(account));
  const club = `folder ${CLUB}`;
  // The app has a list of its own for the folders of clubs.
  if (!seen.folderIds.has(club)) {
    seen.folderIds.set(club, [0]);
    if (grantedAccess(store, CLUB, account)) visit(CLUB);
  }
  return seen;
}

it.each(Array.from({ length: 12 }, (_, index) => index + 1))(
  'lists all content of four users exactly once, and lets nobody take any, after 200 random actions (seed %i)',
  (seed) => {
    const store = new Store();
    const pick = dice(seed * 7919);
    const people = [4101, 4102, 4111, 4113].map((id) =>
      accounts(store).find((one) => idOf(one) === id)!,
    );
    drop(folders(store), ({ sessionFolderId }) => sessionFolderId !== CLUB);
    for (const list of [plans(store), sketches(store)]) list.splice(0);
    const chance = () => pick([true, false]);
    const someFolder = (who: Account) =>
      pick([homeOf(who), CLUB, ...walk(store, who).folders.keys()]);
    const anyFolder = () =>
      pick([...people.map(homeOf), ...folders(store).map((one) => one.sessionFolderId)]);
    /** Returns a random folder that the user can find, with the rights that the app would show. */
    const rated = (who: Account) => {
      const folder = pick([...walk(store, who).folders.values()]);
      return folder && { ...folder, access: accessIn(folder, idOf(who)) };
    };

    const share = (by: Account, sfId: number, to: Account) => {
      const level = pick(['no', 'view', 'contribute', 'edit']);
      const fields = { sfId, shareSubFolders: chance() };
      if (level === 'no')
        ask(store, by, 'MyStuff/ShareFolder', { ...fields, 'removeUser[0]': idOf(to) });
      else
        ask(store, by, 'MyStuff/ShareFolder', {
          ...fields,
          'shareUser[0]': idOf(to),
          'editAccess[0]': level === 'edit',
          'contributeAccess[0]': level === 'contribute',
        });
    };

    const steps: Record<string, Step> = {
      addFolder(_, who) {
        const folder = chance() ? rated(who) : undefined;
        const psfId = folder?.sessionFolderId ?? homeOf(who);
        const made = ask(store, who, 'MyStuff/CreateFolder', { psfId, fn: 'New' });
        expect(!!made, 'adding').toBe(!folder || mayAdd(folder.access));
      },
      addPlan(_, who) {
        const planner = JSON.stringify({ title: 'A plan', sessionFolderId: someFolder(who) });
        expect(ask(store, who, 'Planner/Save', { planner })).toBeTruthy();
      },
      addDrawing(_, who) {
        ask(store, who, 'SaveCustomPractice', { title: 'Drawn', sfId: someFolder(who) });
      },
      rename(_, who) {
        const folder = rated(who);
        if (!folder) return;
        const { parentSessionFolderId: psfId, sessionFolderId: sfId } = folder;
        const isDone = ask(store, who, 'MyStuff/UpdateFolder', { sfId, psfId, fn: `${sfId} b` });
        if (folder.folderName !== `${sfId} b`) expect(!!isDone).toBe(mayChange(folder.access));
      },
      moveFolder(_, who) {
        const folder = rated(who);
        const psfId = chance() ? someFolder(who) : anyFolder();
        const { folderName: fn, sessionFolderId: sfId } = folder ?? {};
        if (folder) ask(store, who, 'MyStuff/UpdateFolder', { sfId, psfId, fn });
      },
      movePlan(_, who) {
        const seId = pick(plans(store))?.['sessionEntityId'];
        ask(store, who, 'MyStuff/MoveSession', { seId, mtId: someFolder(who) });
      },
      moveDrawing(_, who) {
        const cpId = pick(sketches(store))?.customPracticeId;
        if (cpId) ask(store, who, 'SaveCustomPractice', { cpId, sessionFolderId: someFolder(who) });
      },
      send(_, who) {
        const seId = pick(plans(store))?.['sessionEntityId'];
        const to = pick(people).user['roleId'];
        if (seId) ask(store, who, 'ShareItems', { seId, 'memberId[0]': to });
      },
      share(_, who) {
        const own = folders(store).filter((one) => ownerOf(store, one) === idOf(who));
        const sfId = pick(own)?.sessionFolderId;
        if (sfId) share(who, sfId, pick(people));
      },
      shareClubFolder(_, who) {
        share(accountById(store, OWNER)!, CLUB, who);
      },
      shareWithClub(_, who) {
        const own = folders(store).filter((one) => ownerOf(store, one) === idOf(who));
        const sfId = pick(own)?.sessionFolderId;
        if (sfId) ask(store, who, 'MyStuff/ShareFolder', { sfId, nvId: 41 });
      },
      publish(_, who) {
        const folder = rated(who);
        const fields = { sfId: folder?.sessionFolderId, live: chance() };
        const isDone = folder && ask(store, who, 'MyStuff/AlterFolderLive', fields);
        if (folder) expect(!!isDone, 'publishing').toBe(mayChange(folder.access));
      },
      deleteFolder(_, who) {
        ask(store, who, 'MyStuff/DeleteFolder', { sfId: someFolder(who) });
      },
      leaveOrJoinClub(_, who) {
        const isMember = who.groups.some(({ sessionFolderId }) => sessionFolderId === CLUB);
        if (isMember) who.groups = [];
        else joinGroup(store, who, club(idOf(who) === ADMIN));
      },
    };
    const names = Object.keys(steps);
    const done: string[] = [];
    for (let step = 0; step < 200; step++) {
      const [name, who] = [
        pick([...names, 'share', 'share', 'moveFolder', 'moveFolder']),
        pick(people),
      ];
      done.push(`${name} ${idOf(who)}`);
      const before = rightsIn(store, people);
      steps[name](store, who);
      checkRights(before, rightsIn(store, people), name, idOf(who));
      check(store, people, done.slice(-6).join(', '));
    }
    const [leaver, ...others] = people;
    const { result } = ask<{ result: string }>(store, leaver, 'User/DeleteAccount', {});
    expect(result).toBe('accountDeleted');
    check(store, others, `${idOf(leaver)} has deleted the account`);
  },
);

it("doesn't list a public folder at home if the club's folder above is closed to the member", () => {
  const store = new Store();
  const coach = accountById(store, 4101)!;
  const closed = { userAccountId: 4101, editAccess: false, contributeAccess: false };
  folderById(store, CLUB)!.shares.push({ ...closed, noAccess: true });
  const folder = { description: '', icon: '', live: true, shareSubFolders: true, shares: [] };
  folders(store).push(
    {
      ...folder,
      sessionFolderId: 1,
      parentSessionFolderId: CLUB,
      folderName: 'Season',
      authorId: ADMIN,
      groupIds: [41],
    },
    { ...folder, sessionFolderId: 2, parentSessionFolderId: 1, folderName: 'Mine', authorId: 4101 },
  );
  const atHome = foldersIn(store, homeOf(coach), coach).map((one) => one.sessionFolderId);
  expect([atHome.includes(1), atHome.includes(2)]).toEqual([false, true]);
});

/** Checks that a step hasn't given away what others own. */
function checkRights(
  before: Map<string, Rights>,
  after: Map<string, Rights>,
  step: string,
  by: number,
): void {
  const isLost = (id: number) => {
    const [{ authorId, levels }, now] = [before, after].map((all) => all.get(`folder ${id}`)!);
    return levels.get(authorId) === 3 && now.levels.get(authorId) !== 3;
  };
  for (const [name, { authorId, levels, owners, folderId, within }] of after) {
    const former = before.get(name);
    if (!former) continue;
    const about = `${name} of ${authorId} after ${step} ${by}`;
    const gained = [...levels.keys()].filter(
      (id) => id !== authorId && levels.get(id)! > former.levels.get(id)!,
    );
    // Whoever takes a folder away from a colleague gets the subfolders that the colleague has made.
    const isTakenOver =
      owners.includes(by) && within.some((id) => before.has(`folder ${id}`) && isLost(id));
    if (!GIFTS.includes(step) && !isTakenOver)
      expect(gained, `${about}: who may do more`).not.toContain(by);
    const isMoved = step.toLowerCase() === `move${name.split(' ')[0]}`;
    if (folderId !== former.folderId && !isMoved) {
      expect(step, `${about}: what took it out of its folder`).toBe('deleteFolder');
      expect(gained, `${about}: who may do more because it had to leave its folder`).toEqual([]);
    }
    if (owners.some((id) => id !== authorId && !former.owners.includes(id)))
      expect([authorId, ...former.owners], `${about}: who may add an owner`).toContain(by);
  }
}

function check(store: Store, people: Account[], last: string): void {
  for (const { sessionFolderId: sfId } of folders(store)) {
    const owners = accounts(store).filter((who) => grantedAccess(store, sfId, who) === 'owner');
    expect(owners, `owners of ${sfId} after ${last}`).toHaveLength(1);
  }
  for (const who of people) {
    const id = idOf(who);
    const { folderIds } = walk(store, who);
    const inTwo = [...folderIds].filter(([, at]) => at.length > 1);
    expect(inTwo, `in two places for ${id} after ${last}`).toEqual([]);
    const own = [
      ...folders(store)
        .filter((one) => one.authorId === id)
        .map((one) => `folder ${one.sessionFolderId}`),
      ...plans(store)
        .filter((one) => one['ownerId'] === id)
        .map((one) => `plan ${one['sessionEntityId']}`),
      ...sketches(store)
        .filter((one) => one.authorId === id)
        .map((one) => `drawing ${one.customPracticeId}`),
    ];
    expect(
      own.filter((name) => !folderIds.has(name)),
      `lost by ${id} after ${last}`,
    ).toEqual([]);
    for (const { sessionFolderId: sfId, shares } of folders(store)) {
      const isClosed = shares.some((one) => one.userAccountId === id && one.noAccess);
      const access = grantedAccess(store, sfId, who);
      if (isClosed) expect([undefined, 'owner'], `closed to ${id}, ${last}`).toContain(access);
      const { folder } = ask<{ folder?: object }>(store, who, 'Docs/FindFolder', { sfId });
      const isShared = !!folder && 'sharedFolder' in folder && folder.sharedFolder;
      if (isShared)
        expect([...folderIds.keys()], `shared with ${id}, ${last}`).toContain(`folder ${sfId}`);
    }
    for (const plan of plans(store)) {
      const { openToPublic, sessionEntityId: seId, sessionFolderId: sfId } = plan;
      const opened = !!ask(store, who, 'JSON/Session', { seId });
      const { sessions = [] } = look(store, who, sfId) || {};
      const isListed = sessions.some((one) => one['sessionEntityId'] === seId);
      const isFound = folderIds.has(`plan ${seId}`) || isListed;
      expect(opened, `plan ${seId} for ${id} after ${last}`).toBe(isFound || !!openToPublic);
      // Others' plans must not end up in a personal folder.
      if (sfId === homeOf(who)) expect(plan['ownerId'], `at home after ${last}`).toBe(id);
    }
  }
}
