import { expect, it } from 'vitest';
import { searchAddress } from './search-address';

it.each([
  ['3 v 2 / what?', ['/app/search', '3 v 2 / what?']],
  [' press ', ['/app/search', 'press']],
  ['...', ['/app/search', '...']],
  ['   ', ['/app/search']],
  ['.', ['/app/search', '. ']],
  ['..', ['/app/search', '.. ']],
])('searches for "%s" at %j', (term, address) => {
  expect(searchAddress(term)).toEqual(address);
});
