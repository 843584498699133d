/*
 * Checks that folder links need a number, that session links keep their whole fragment and that
 * other addresses lead to "/".
 */
import { expect, it } from 'vitest';
import { redirectTarget } from './redirect-target';

it.each([
  ['/app/index.jsp#folders/990004', '/app/folders/990004'],
  ['/app/index.jsp#sessions/Hockey/x/12', '/app/home#sessions/Hockey/x/12'],
  ['/app/index.jsp#folders/../../x', '/'],
  ['/app/index.jsp#elsewhere', '/'],
  ['/app/gone', '/'],
])('redirects %s to %s', (address, page) => expect(redirectTarget(address)).toBe(page));
