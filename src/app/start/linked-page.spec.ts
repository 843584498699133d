/*
 * Checks that only a numeric folder or a session after the "#" leads anywhere other than "/".
 */
import { expect, it } from 'vitest';
import { linkedPage } from './linked-page';

it.each([
  ['/app/index.jsp#folders/990004', '/app/folders/990004'],
  ['/app/index.jsp#sessions/Hockey/x/12', '/app/home#sessions/Hockey/x/12'],
  ['/app/index.jsp#folders/../../x', '/'],
  ['/app/index.jsp#elsewhere', '/'],
  ['/app/gone', '/'],
])('redirects %s to %s', (address, page) => expect(linkedPage(address)).toBe(page));
