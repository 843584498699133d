/*
 * Pins the text that queryOf builds: values are encoded but names are not, null and undefined are
 * dropped, and "dec" can be overridden.
 */
import { expect, it } from 'vitest';
import { queryOf } from './query';

it.each([
  [{}, 'dec=none'],
  [
    { seId: 7, fast: true, name: 'Ü & "x" = 1/2?' },
    'seId=7&fast=true&name=%C3%9C%20%26%20%22x%22%20%3D%201%2F2%3F&dec=none',
  ],
  [{ 'scId[0]': 0, note: '', gone: undefined, none: null }, 'scId[0]=0&note=&dec=none'],
  [{ dec: 'dirDrill', a: 1 }, 'dec=dirDrill&a=1'],
])('writes %o as a query', (values, query) => {
  expect(queryOf(values)).toBe(query);
});
