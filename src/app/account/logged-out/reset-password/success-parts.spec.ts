/*
 * Checks that linkValues picks the first two parameters by position, decodes them, and returns
 * nothing for a missing or empty one.
 */
import { expect, it } from 'vitest';
import { linkValues } from './success-parts';

it.each([
  ['?ui=a&e=b', { ui: 'a', e: 'b' }],
  ['?first=a%2B1&second=b&third=c', { ui: 'a+1', e: 'b' }],
  ['?ui=a&e=', undefined],
  ['?ui=a', undefined],
  ['', undefined],
])('finds in "%s" the values %j', (search, values) => {
  expect(linkValues(search)).toEqual(values);
});
