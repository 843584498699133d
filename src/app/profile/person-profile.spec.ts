/*
 * Checks the pure helpers for profiles: which items are public, how the bio and the joining date
 * are read, and how the mail link is built. No Angular set-up is needed, because the helpers take
 * plain values.
 */
import { expect, it } from 'vitest';
import type { UserAccount } from '../account/user-details';
import { bioOf, contactLink, joinedAt, type ProfileSketch, publicSketches } from './person-profile';

/**
 * The cast lets a test give only the fields it needs. The id 7 reappears in the mail subject
 * below.
 */
const account = (more: object) => ({ userAccountId: 7, userName: 'a', ...more }) as UserAccount;

// Four of the six items each break one rule. "unmarked" fails because a missing privateContent is
// not strictly false, while "upload" passes without a picture thanks to its customType.
it('shows only public items that have a sport and a picture', () => {
  const open = { sportCodeId: 1001, privateContent: false };
  const sketches: ProfileSketch[] = [
    { ...open, title: 'drawing', imageSource: '/a.png' },
    { ...open, title: 'private', imageSource: '/a.png', privateContent: true },
    { title: 'unmarked', imageSource: '/a.png', sportCodeId: 1001 },
    { ...open, title: 'no sport', imageSource: '/a.png', sportCodeId: 0 },
    { ...open, title: 'empty', imageSource: '' },
    { ...open, title: 'upload', imageSource: '', customType: 'AWSU' },
  ];
  expect(publicSketches(sketches).map(({ title }) => title)).toEqual(['drawing', 'upload']);
  expect(publicSketches(undefined)).toEqual([]);
});

it.each([
  ['<p>Hello</p>', '<p>Hello</p>'],
  ['null', ''],
  ['', ''],
  [undefined, ''],
])('reads the stored bio %j as %j', (about, bio) => {
  expect(bioOf(account({ profileStatus: { kestrova: { about } } }))).toBe(bio);
});

// Unparsable text gives NaN, which fails the check for a time above zero and so becomes undefined.
it('reads the date of joining from either field', () => {
  const time = Date.parse('2014-08-06T10:00:00Z');
  expect(joinedAt({ madeDate: '2014-08-06T10:00:00Z' })).toBe(time);
  expect(joinedAt({ madeDateTimestamp: time })).toBe(time);
  expect([joinedAt({}), joinedAt({ madeDate: 'soon' })]).toEqual([undefined, undefined]);
});

// Unescaped, the "&" would end the subject and "bcc" would become a second parameter of the link.
it('puts a person’s name into the subject of a mail, whatever characters it contains', () => {
  const link = contactLink('office@kestrova.test', account({ fullName: 'Tom & Ann&bcc=x@y.test' }));
  const mail = new URL(link);
  expect([...mail.searchParams]).toEqual([['subject', 'Contact Coach: Tom & Ann&bcc=x@y.test, 7']]);
  expect(mail.pathname).toBe('office@kestrova.test');
});
