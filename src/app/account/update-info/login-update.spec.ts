import { expect, it } from 'vitest';
import { ADDRESS_TAKEN, loginUpdate } from './login-update';

const account = { userAccountId: 7, userName: 'facebook-7', fullName: 'Noor Haddad' };

it.each([
  ['Noor Haddad', {}],
  ['Noor El Haddad', { firstName: 'Noor', lastName: ' El Haddad' }],
  ['Noor', { firstName: '', lastName: 'Noor' }],
])('sends the name "%s" only if it was changed', (fullName, name) => {
  expect(loginUpdate(account, fullName, 'Noor.H@Kestrova.test')).toEqual({
    un: 'noor.h@kestrova.test',
    un2: 'noor.h@kestrova.test',
    uaId: 7,
    updateName: 'firstName' in name,
    ...name,
    confirmEmail: false,
    caseMatch: false,
    forward: 'ajax',
  });
});

it.each([
  ['taken', true],
  ['success', false],
  ['success\nmistaken@club.org', false],
  ['mistaken@club.org: success', false],
])('tells from the reply "%s" whether the address is taken: %s', (reply, isTaken) => {
  expect(ADDRESS_TAKEN.test(reply)).toBe(isTaken);
});
