/*
 * Puts a policy for sample settings into the real start page, then checks its position and its
 * rules.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { phonePolicy, withPolicy } from './phone-policy.ts';

it('adds a security policy to the phone apps’ page that allows the configured servers', () => {
  const policy = phonePolicy({
    mainServer: 'http://localhost:4000',
    framedHosts: ['videos.example.org'],
  });
  const page = readFileSync(join(import.meta.dirname, '../src/index.html'), 'utf8');
  // The policy text itself is the separator, so `before` is all that the browser reads ahead of
  // it. No link or script may stand there, as the policy wouldn't cover it.
  const [before, after] = withPolicy(page, policy).split(policy);
  expect(before).not.toMatch(/<(?:link|script)/);
  expect(after).toContain('<link');
  const rules = Object.fromEntries(
    policy.split('; ').map((rule) => [rule.split(' ')[0], rule.split(' ').slice(1)]),
  );
  expect(rules['script-src']).toEqual(["'self'", 'capacitor://localhost']);
  // The `ws:` address is derived from `mainServer`, which the settings give only as `http:`.
  expect(rules['connect-src']).toEqual(expect.arrayContaining(['ws://localhost:4000', 'https:']));
  expect(rules['frame-src']).toContain('https://videos.example.org');
});
