/*
 * Checks how a publish reply is read and when a plan's existing link may be reused, with tables of
 * inputs and expected results.
 */
import { expect, it } from 'vitest';
import { knownPublishId, passCodeIn, publishIdIn } from './published-link';
import type { SessionEntityBean } from './session-plan';

// The link holds two ids; the greedy pattern must take the last, k2-x, not old.
it.each([
  [
    '<a href="/drills/OPS.do?id=old" target="_blank">https://host/drills/OPS.do?id=k2-x</a>',
    'k2-x',
  ],
  ['<p>Not published</p>', undefined],
  ['', undefined],
])('finds in %s the id %s', (reply, id) => expect(publishIdIn(reply)).toBe(id));

// Each change after the empty one breaks a single condition for reuse.
it.each([
  [{}, 'p1'],
  [{ publishedDate: '01/01/2026' }, undefined],
  [{ pricingTier: 0 }, undefined],
  [{ isPublished: 'PRIVATE' }, undefined],
  [{ publishId: '' }, undefined],
])('reuses the link of a plan with %j: %s', (change, id) => {
  const own = { isPublished: 'PUBLISHED', pricingTier: -1, publishedDate: '', publishId: 'p1' };
  expect(knownPublishId({ ...own, ...change } as SessionEntityBean)).toBe(id);
});

// Entities are decoded and the trailing space is kept.
it.each([
  ['<div><span>Pass Code:</span> a &#38; &lt;b&gt; </div>', 'a & <b> '],
  ['<div><span>Pass Code:</span> </div>', ''],
  ['<a>link</a>', ''],
])('finds in %s the pass code "%s"', (reply, code) => expect(passCodeIn(reply)).toBe(code));
