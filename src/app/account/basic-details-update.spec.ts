/*
 * Turns the parameters of a changed account into a query string and parses them back, so the
 * names, their order and the escaping are all checked.
 */
import { expect, it } from 'vitest';
import { queryOf } from '../core/http/query';
import { basicDetailsUpdate } from './basic-details-update';

it('sends the whole account with a change, every value complete and none invented', () => {
  const account = {
    userAccountId: 7,
    userName: 'a@kestrova.test',
    postCode: '02139',
    telNo: '+44 7700',
    address2: '',
    organisation: 'A & B = #1',
    referrersRaw: 'involvementType1',
  };
  const query = basicDetailsUpdate(account, {
    countryId: '1181',
    countryName: 'Kitts &amp; Nevis',
  });
  // `basicDetailsUpdate` adds only `action` to its fields, so `dec` must come from `queryOf`. An
  // organisation with `&`, `=` and `#` returns whole only if it was escaped.
  const fields = new URLSearchParams(queryOf(query));
  expect([...fields.keys()].join(' ')).toBe(
    'address1 address2 address3 city postCode state organisation countryId countryName ' +
      'preferredGreeting telNo guardianEmail userName email notes referrers title firstName ' +
      'lastName userAccountId action dec',
  );
  // Leaves out the empty parameters, whose names were checked above.
  expect(Object.fromEntries([...fields].filter(([, value]) => value))).toEqual({
    userAccountId: '7',
    userName: 'a@kestrova.test',
    postCode: '02139',
    telNo: '+44 7700',
    organisation: 'A & B = #1',
    referrers: 'involvementType1',
    countryId: '1181',
    countryName: 'Kitts &amp; Nevis',
    action: 'Save',
    dec: 'none',
  });
});
