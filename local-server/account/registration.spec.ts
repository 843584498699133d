import { afterAll, beforeAll, expect, it } from 'vitest';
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

it('lets nobody in without a password, nor change the details of others', async () => {
  const socialJson = JSON.stringify({ networkName: 'google', networkId: '77' });
  await ask('drills/FBConnect/Register.do', { socialJson, email: 'nia@kestrova.test' });
  const login = await ask('Login.do', { userName: 'nia@kestrova.test', password: '' });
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

it('lets who was invited by mail find the team, the group and the folder', async () => {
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
  await admin.call('InviteMemberToMyTeam', {
    receiver: email,
    receiversName: 'Joan',
    noltVoucherId: '41',
  });
  await admin.call('ShareMembersAndNonMembers', { sfId, 'nonMember[0]': email, ars: 'canEdit' });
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
});
