import { expect, it } from 'vitest';
import type { TeamMember } from '../../account/team';
import { receiverFields, recipientFrom } from './recipients';

const member = (roleId: number, email: string) =>
  ({ roleId, userAccount: { email, fullName: 'Maya Thornbury' } }) as TeamMember;
const maya = member(7, 'maya@club.test');

it.each([
  ['Maya Stranger@Else.test', 'stranger@else.test', 'real'],
  ['MAYA@club.test', 'maya@club.test', 'team'],
  ['coach@club', 'coach@club', 'real'],
  ['nobody@', 'nobody@', 'fake'],
  ['maya@club.test ', undefined, undefined],
  ['', undefined, undefined],
])('takes from "%s" the address %s, which is %s', (typed, email, type) => {
  const recipient = recipientFrom(typed, [maya]);
  expect([recipient?.email, recipient?.type]).toEqual([email, type]);
});

it('takes a tapped person by their address, whatever was typed', () => {
  const leo = member(8, 'Leo@club.test');
  expect(recipientFrom('le', [maya], { member: leo, list: 'pending' })).toMatchObject({
    email: 'Leo@club.test',
    type: 'real',
  });
});

it('names each receiver in the way the server knows them', () => {
  const recipients = ['maya@club.test', 'known@else.test', 'new@else.test', 'nobody@'].map(
    (typed) => recipientFrom(typed, [maya])!,
  );
  const found = [{ rid: 31, email: 'known@else.test' }];
  expect(
    receiverFields(recipients, found, { confirmedTeam: [member(5, 'x@y.test'), maya] }),
  ).toEqual([
    ['memberId[0]', 31],
    ['receiverIds[0]', 7],
    ['nonMember[0]', 'new@else.test'],
  ]);
});
