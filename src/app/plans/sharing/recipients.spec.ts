import { expect, it } from 'vitest';
import type { TeamMember } from '../../account/team';
import { receiverFields, recipientOf, recipientsFrom } from './recipients';

/**
 * The cast allows a partial member: only the fields that the recipient functions read are filled
 * in.
 */
const member = (roleId: number, email: string) =>
  ({ roleId, userAccount: { email, fullName: 'Maya Thornbury' } }) as TeamMember;
const maya = member(7, 'Maya@Club.test');

it.each([
  ['Maya Stranger@Else.test', 'real stranger@else.test'],
  ['MAYA@club.test ', 'team Maya@Club.test'],
  ['coach@club', 'fake coach@club'],
  ['a@b.test, c@d.test., e@f.test', 'real a@b.test, fake c@d.test., real e@f.test'],
  ['a@b.test, maya@club.test;c@d.test', 'real a@b.test, team Maya@Club.test, real c@d.test'],
  ['nobody@', 'fake nobody@'],
  [' ', ''],
])('reads the typed text "%s" as the recipients "%s"', (typed, wanted) => {
  const found = recipientsFrom(typed, [maya]);
  expect(found.map(({ email, type }) => `${type} ${email}`).join(', ')).toBe(wanted);
});

it.each([
  ['Maya', 1, 'team Maya@Club.test'],
  ['Thorn', 2, ''],
  ['nobody', 0, 'fake nobody'],
  ['a@b.test', 1, 'real a@b.test'],
  ['maya@club', 1, 'fake maya@club'],
])('reads "%s" with %i suggested people as "%s"', (typed, count, wanted) => {
  // The count cuts this list: 1 leaves the team entry, 2 makes the name ambiguous and gives
  // nobody. Text with an "@" ignores the suggestions.
  const suggested = [recipientOf(maya, 'myteam'), recipientOf(maya, 'pending')].slice(0, count);
  const found = recipientsFrom(typed, [maya], suggested);
  expect(found.map(({ email, type }) => `${type} ${email}`).join(', ')).toBe(wanted);
});

it('adds a tapped person by their e-mail address', () => {
  const leo = member(8, 'Leo@club.test');
  expect(recipientOf(leo, 'pending')).toMatchObject({
    email: 'Leo@club.test',
    type: 'real',
  });
});

it('sends a plan to colleagues whose addresses are hidden from pupils', () => {
  const [ben, eve] = ['Ben Ode', 'Eve Moss'].map(
    (fullName, index) => ({ roleId: index + 1, userAccount: { fullName } }) as TeamMember,
  );
  // Without an address the name is the key on both sides, so "Eve Moss" leads back to role 2.
  const chosen = [recipientOf(eve, 'myteam')];
  expect(chosen).toMatchObject([{ email: 'Eve Moss', type: 'team' }]);
  expect(receiverFields(chosen, [], { confirmedTeam: [ben, eve] })).toEqual([
    ['receiverIds[0]', 2],
  ]);
});

it('sends colleagues, known accounts and unknown addresses in separate form fields', () => {
  const recipients = ['maya@club.test', 'known@else.test', 'new@else.test', 'nobody@'].flatMap(
    (typed) => recipientsFrom(typed, [maya]),
  );
  const found = [{ rid: 31, email: 'Known@Else.test' }];
  expect(
    receiverFields(recipients, found, { confirmedTeam: [member(5, 'x@y.test'), maya] }),
  ).toEqual([
    ['memberId[0]', 31],
    ['receiverIds[0]', 7],
    ['nonMember[0]', 'new@else.test'],
  ]);
});
