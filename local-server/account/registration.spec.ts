import { afterAll, beforeAll, expect, it } from 'vitest';
import { teamLinks } from '../home/team.ts';
import { plans } from '../planner/plan-store.ts';
import { addGroupMember } from '../profile/group-actions.ts';
import { accountById } from '../samples/accounts.ts';
import { type LocalServer, startLocalServer } from '../server.ts';

let server: LocalServer;
beforeAll(async () => (server = await startLocalServer({ app: 'none' })));
afterAll(() => server.close());

async function ask(path: string, fields: Record<string, string>, cookie = ''): Promise<string> {
  const reply = await fetch(`${server.origin}/${path}?${new URLSearchParams(fields)}`, {
    headers: { cookie },
  });
  return reply.status === 200 ? reply.text() : String(reply.status);
}

const newcomer = { firstName: 'Ana', email: 'Ana@kestrova.test', password: 'secret' };

it.each([
  ['a short password', { ...newcomer, password: 'short' }, 'error'],
  ['no name', { ...newcomer, firstName: ' ' }, 'error'],
  ['no address', { ...newcomer, email: 'ana' }, 'error'],
  ['a used address', { ...newcomer, email: 'COACH@kestrova.test' }, 'error'],
  ['all it needs', newcomer, 'Thank you'],
  ['all it needs, again', newcomer, 'error'],
])('answers a registration with %s', async (_, fields, answer) => {
  expect(await ask('drills/RegisterNewUser.do', fields)).toContain(answer);
});

type Visitor = (action: string, more: Record<string, string>) => Promise<string>;

/**
 * Acts as a visitor who chose a person at a network or, with `isChosen` false, only knows that
 * person's id.
 */
async function visitor(networkName: string, networkId: string, isChosen = true): Promise<Visitor> {
  const body = new URLSearchParams({ id: networkId });
  const address = `${server.origin}/networks/${networkName}/choose`;
  const chosen = isChosen ? await fetch(address, { method: 'POST', body }) : undefined;
  const token = (await chosen?.text()) ?? '';
  const socialJson = JSON.stringify({ networkName, networkId });
  return (action, more) => ask(`drills/FBConnect/${action}.do`, { socialJson, token, ...more });
}

it("signs in with a social network only after choosing the person there, and only to that person's account", async () => {
  const userName = 'colleague@kestrova.test';
  const [robin, maya] = ['104410010001', '104410010002'];
  const knowsId = await visitor('google', robin, false);
  expect(await knowsId('SetupRegistration', {})).toContain('not found');
  expect(await knowsId('ConnectUser', { userName })).toContain('not found');
  expect(await (await visitor('google', robin))('SetupRegistration', {})).toContain('loginSuccess');

  const jonas = await visitor('facebook', '559013');
  expect(await jonas('ConnectUser', { userName, fbId: '559013' })).toContain('not found');
  expect(await (await visitor('google', maya))('ConnectUser', { userName })).toBe('Account linked');
});

it('hides the e-mail address of an invited team member, unless the user has typed it', async () => {
  const { kvJSession } = JSON.parse(
    await ask('Login.do', { userName: 'newcomer@kestrova.test', password: 'practice' }),
  );
  const call = (action: string, fields: Record<string, string>) =>
    ask(`drills/${action}.do`, fields, `JSESSIONID=${kvJSession}`);
  const pending = async () => {
    const reply = await call('User', { uaId: '4103', options: '{team:true}' });
    return JSON.parse(reply).team.pendingInvites[0].userAccount.email;
  };
  await call('AddMemberToMyTeam', { roleId: '504104' });
  expect(await pending()).toBeUndefined();
  const receiver = 'staff@kestrova.test';
  await call('InviteMemberToMyTeam', { receiver, receiversName: 'Iris' });
  expect(await pending()).toBe(receiver);
});

it('makes two coaches teammates who have asked each other, and reminds one who has not answered', async () => {
  const signIn = async (name: string) => {
    const userName = `${name}@kestrova.test`;
    const { kvJSession, user } = JSON.parse(
      await ask('Login.do', { userName, password: 'practice' }),
    );
    const call = (action: string, fields: Record<string, string> = {}) =>
      ask(`drills/${action}.do`, fields, `JSESSIONID=${kvJSession}`);
    return {
      add: (roleId: number) => call('AddMemberToMyTeam', { roleId: `${roleId}` }),
      call,
      ...user,
    };
  };
  const [jonas, staff] = [await signIn('jonas'), await signIn('staff')];
  const news = async () =>
    JSON.parse(await staff.call('Interactions/UnviewedNotifications')).notifications;
  for (let tries = 0; tries < 2; tries++) {
    expect(await jonas.add(staff.roleId)).toBe('success');
    const [{ interactionNotificationId: id, roleLink }] = await news();
    expect(roleLink).toEqual({ confirmed: false });
    await staff.call('Interactions/SetViewed', { 'inIds[0]': id });
  }
  await staff.add(jonas.roleId);
  const link = teamLinks(server.store).filter(({ creatorId }) => creatorId === jonas.roleId);
  expect(link).toMatchObject([{ roleId: staff.roleId, confirmed: true }]);
});

it('refuses to sign in without a password and to change the details of others', async () => {
  const email = 'nia.calder@kestrova.test';
  const nia = await visitor('google', '104410010003');
  expect(await nia('Register', { email })).toContain('loginSuccess');
  const login = await ask('Login.do', { userName: email, password: '' });
  expect(login).toContain('userLoginFailed');

  const { kvJSession } = JSON.parse(
    await ask('Login.do', { userName: 'coach@kestrova.test', password: 'practice' }),
  );
  const change = (fields: Record<string, string>) =>
    ask('drills/UpdateBasicUserDetails.do', fields, `JSESSIONID=${kvJSession}`);
  expect(await change({ userAccountId: '4102', city: 'X' })).toBe('error');
  expect(await change({ userAccountId: '4101', email: 'staff@kestrova.test' })).toBe(
    'error: taken',
  );
  expect(await change({ userAccountId: '4101', postCode: '00501' })).toBe('success');
});

it('shows a new user the team request, the group and the folder from earlier invitations by e-mail', async () => {
  const signIn = async (userName: string, password = 'practice') => {
    const reply = JSON.parse(await ask('Login.do', { userName, password }));
    const call = async (action: string, fields: Record<string, string> = {}) =>
      ask(`drills/${action}.do`, fields, `JSESSIONID=${reply.kvJSession}`);
    return { call, user: reply };
  };
  const email = 'joan@kestrova.test';
  const admin = await signIn('colleague@kestrova.test');
  const made = await admin.call('MyStuff/CreateFolder', { fn: 'Under 12s', psfId: '104102' });
  const sfId = String(JSON.parse(made).sessionFolderId);
  const ofClub = JSON.parse(
    await admin.call('MyStuff/CreateFolder', { fn: 'Club', psfId: '104102' }),
  );
  await admin.call('MyStuff/ShareFolder', { sfId: ofClub.sessionFolderId, nvId: '41' });
  // The later invitation replaces the earlier one.
  const invited = { receiver: 'Joan@kestrova.test', receiversName: 'Joan' };
  await admin.call('InviteMemberToMyTeam', invited);
  await admin.call('InviteMemberToMyTeam', { ...invited, receiver: email, noltVoucherId: '41' });
  for (const ars of ['canEdit', 'canView'])
    await admin.call('ShareMembersAndNonMembers', { sfId, 'nonMember[0]': email, ars });
  await ask('drills/RegisterNewUser.do', { firstName: 'Joan', email, password: 'secret' });

  const joan = await signIn(email, 'secret');
  const news = JSON.parse(await joan.call('Interactions/UnviewedNotifications')).notifications;
  expect(news.map(({ contentType }: { contentType: string }) => contentType).sort()).toEqual([
    'RoleLink',
    'SessionFolder',
  ]);
  const [creatorId, roleId] = [admin, joan].map(({ user }) => String(user.user.roleId));
  await joan.call('UpdateRoleLinks', { creatorId, roleId, update: 'add' });
  const { user } = await signIn(email, 'secret');
  expect(user.voucherGroups).toMatchObject([{ noltVoucherId: 41, voucherAdmin: false }]);
  const home = JSON.parse(await joan.call('Docs/FolderSearch', { sfId: `${user.user.psfId}` }));
  const names = home.folders.map(({ folderName }: { folderName: string }) => folderName);
  expect(names.sort()).toEqual(['Club', 'Under 12s']);
  expect(await joan.call('MyStuff/CreateFolder', { fn: 'Mine', psfId: sfId })).toMatch(/^"*$/);

  // The club's folders go with the team, but not with a request that is declined.
  const endLink = (who: typeof joan) =>
    who.call('UpdateRoleLinks', { creatorId, roleId, update: 'remove' });
  const readClub = () => joan.call('Docs/FolderSearch', { sfId: ofClub.sessionFolderId });
  await endLink(joan);
  await joan.call('AddMemberToMyTeam', { roleId: creatorId });
  await endLink(admin);
  expect(await readClub()).toContain('folders');
  await joan.call('AddMemberToMyTeam', { roleId: creatorId });
  await admin.call('AddMemberToMyTeam', { roleId });
  await endLink(admin);
  expect(await readClub()).toBe('');
  expect(await joan.call('Docs/FolderSearch', { sfId })).toContain('folders');
});

it("reviews a club's work without clipboards, and counts sign-ins through a social network", async () => {
  const userName = 'colleague@kestrova.test';
  const { kvJSession } = JSON.parse(await ask('Login.do', { userName, password: 'practice' }));
  const review = async () => {
    const endDate = new Date().toLocaleDateString('en-GB');
    const fields = { nvId: '41', startDate: '01/01/2000', endDate };
    return JSON.parse(await ask('drills/ClubReview.do', fields, `JSESSIONID=${kvJSession}`));
  };
  const before = await review();
  await (
    await visitor('google', '104410010001')
  )('SetupRegistration', {});
  const { eachMemberStat, groupTotal } = await review();
  expect(groupTotal.logins - before.groupTotal.logins).toBe(1);
  const own = plans(server.store).filter(({ ownerId }) => ownerId === 4102);
  const maya = { userAccount: { fullName: 'Maya Thornbury' }, sessions: own.length - 1 };
  expect(eachMemberStat).toContainEqual(expect.objectContaining(maya));
});

it("puts a coach's new club in front of the earlier ones, because its badge is shown", () => {
  const [admin, coach] = [accountById(server.store, 4104)!, accountById(server.store, 4101)!];
  addGroupMember(server.store, admin, coach, 43);
  expect(coach.groups.map(({ voucherId }) => voucherId)).toEqual([43, 41]);
});
