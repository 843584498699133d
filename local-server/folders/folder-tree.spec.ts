import { expect, it } from 'vitest';
import { accessIn, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import type { SignedInRequest } from '../action.ts';
import { plans } from '../planner/plan-store.ts';
import { type Account, accounts } from '../samples/accounts.ts';
import { actions } from '../sections.ts';
import { sketches } from '../sketches/sketch.ts';
import { Store } from '../store.ts';
import { folders } from './folder-tree.ts';

interface Folder {
  sessionFolderId: number;
  folderName: string;
  parentSessionFolderId: number;
  authorId: number;
}

/**
 * All that a user finds in their folder tree; `places` lists the folders that contain each thing.
 */
interface Seen {
  folders: Map<number, Folder>;
  places: Map<string, number[]>;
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
  const request = { store, account, person, fields: sent, wild: [], files: [] };
  const reply = actions[`drills/${action}.do`].run(request as never as SignedInRequest);
  if (typeof reply !== 'string') return reply as T;
  return (reply.startsWith('{') ? JSON.parse(reply) : !/^$|error/.test(reply)) as T;
}

type Contents = Partial<Record<'folders' | 'sessions' | 'media', Record<string, number>[]>>;

const look = (store: Store, account: Account, sfId: number) =>
  ask<Contents | false>(store, account, 'Docs/FolderSearch', { sfId });

function walk(store: Store, account: Account): Seen {
  const seen: Seen = { folders: new Map(), places: new Map() };
  const visit = (id: number) => {
    const contents = look(store, account, id);
    expect(contents, `${idOf(account)} finds folder ${id} and may not open it`).toBeTruthy();
    const { folders = [], media = [], sessions = [] } = contents || {};
    const names = [
      ...folders.map((one) => `folder ${one['sessionFolderId']}`),
      ...sessions.map((one) => `plan ${one['sessionEntityId']}`),
      ...media.map((one) => `drawing ${one['customPracticeId']}`),
    ];
    for (const name of names) seen.places.set(name, [...(seen.places.get(name) ?? []), id]);
    for (const folder of folders as never as Folder[]) {
      const isKnown = seen.folders.has(folder.sessionFolderId);
      seen.folders.set(folder.sessionFolderId, folder);
      if (!isKnown) visit(folder.sessionFolderId);
    }
  };
  visit(homeOf(account));
  return seen;
}

it.each(Array.from({ length: 12 }, (_, index) => index + 1))(
  'lists all content of three users exactly once after 200 random actions (seed %i)',
  (seed) => {
    const store = new Store();
    const pick = dice(seed * 7919);
    const people = [4101, 4102, 4113].map((id) => accounts(store).find((one) => idOf(one) === id)!);
    for (const list of [folders(store), plans(store), sketches(store)]) list.splice(0);
    const chance = () => pick([true, false]);
    const someFolder = (who: Account) => pick([homeOf(who), ...walk(store, who).folders.keys()]);
    const anyFolder = () =>
      pick([...people.map(homeOf), ...folders(store).map((one) => one.sessionFolderId)]);
    /** Returns a random folder that the user can find, with the rights that the app would show. */
    const rated = (who: Account) => {
      const folder = pick([...walk(store, who).folders.values()]);
      return folder && { ...folder, access: accessIn(folder, idOf(who)) };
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
        const own = folders(store).filter((one) => one.authorId === idOf(who));
        const sfId = pick(own)?.sessionFolderId;
        const [to, level] = [idOf(pick(people)), pick(['no', 'view', 'contribute', 'edit'])];
        const fields = { sfId, shareSubFolders: chance() };
        if (level === 'no')
          ask(store, who, 'MyStuff/ShareFolder', { ...fields, 'removeUser[0]': to });
        else
          ask(store, who, 'MyStuff/ShareFolder', {
            ...fields,
            'shareUser[0]': to,
            'editAccess[0]': level === 'edit',
            'contributeAccess[0]': level === 'contribute',
          });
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
    };
    const names = Object.keys(steps);
    const done: string[] = [];
    for (let step = 0; step < 200; step++) {
      const [name, who] = [
        pick([...names, 'share', 'share', 'moveFolder', 'moveFolder']),
        pick(people),
      ];
      done.push(`${name} ${idOf(who)}`);
      steps[name](store, who);
      check(store, people, done.slice(-6).join(', '));
    }
  },
);

function check(store: Store, people: Account[], last: string): void {
  for (const who of people) {
    const id = idOf(who);
    const { places } = walk(store, who);
    const inTwo = [...places].filter(([, at]) => at.length > 1);
    expect(inTwo, `in two places for ${id} after ${last}`).toEqual([]);
    const own = [
      ...folders(store).filter((one) => one.authorId === id).map((one) => `folder ${one.sessionFolderId}`),
      ...plans(store).filter((one) => one['ownerId'] === id).map((one) => `plan ${one['sessionEntityId']}`),
      ...sketches(store).filter((one) => one.authorId === id).map((one) => `drawing ${one.customPracticeId}`),
    ]; // prettier-ignore
    expect(
      own.filter((name) => !places.has(name)),
      `lost by ${id} after ${last}`,
    ).toEqual([]);
    for (const { sessionFolderId: sfId } of folders(store)) {
      const { folder } = ask<{ folder?: object }>(store, who, 'Docs/FindFolder', { sfId });
      const isShared = !!folder && 'sharedFolder' in folder && folder.sharedFolder;
      if (isShared)
        expect([...places.keys()], `shared with ${id}, ${last}`).toContain(`folder ${sfId}`);
    }
    for (const plan of plans(store)) {
      const { openToPublic, sessionEntityId: seId, sessionFolderId: sfId } = plan;
      const opened = !!ask(store, who, 'JSON/Session', { seId });
      const isFound = places.has(`plan ${seId}`) || !!look(store, who, sfId);
      expect(opened, `plan ${seId} for ${id} after ${last}`).toBe(isFound || !!openToPublic);
      // Others' plans must not end up in a personal folder.
      if (sfId === homeOf(who)) expect(plan['ownerId'], `at home after ${last}`).toBe(id);
    }
  }
}
