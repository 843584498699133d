/*
 * Checks how a user's marks are read from the favourite lists and what is shared for an item. The
 * drill and the sketch carry the same rating in the lists, so that one expected result holds for
 * both kinds.
 */
import { expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import type { DescribedSketch } from '../description/described-item';
import type { UserFavourites, UserRating } from '../favourites/user-favourites';
import { marksOf, sharedItem } from './menu-item';

const drill = { practiceVariantId: 5, pracTitle: 'Gates', linkHref: 'drills/a/b/c.jsp' } as IDrill;
const sketch = { customPracticeId: 9, title: 'Mine', publishId: 'p7' } as DescribedSketch;
const rated = (userRating: UserRating): UserFavourites => ({
  sportCodeId: 1,
  favourites: { drills: [{ ...drill, userRating }], chalkboards: [{ ...sketch, userRating }] },
});

// The expected values are favourite, rating and commented, where `isRated` is the number of the
// rating and not a boolean. A timestamp of -1 with rating 4 gives false and 4, whereas a rating
// without any timestamp counts as 0.
it.each<[string, UserFavourites | undefined, [boolean, number, boolean]]>([
  ['a favourite', rated({ favouriteTimestamp: 1e12 }), [true, 0, false]],
  [
    'a rated one that is no favourite any more',
    rated({ favouriteTimestamp: -1, rating: 4, commentText: '' }),
    [false, 4, false],
  ],
  [
    'a commented one',
    rated({ favouriteTimestamp: -1, rating: 0, commentText: 'Good' }),
    [false, 0, true],
  ],
  ['one without a time', rated({ rating: 4 }), [false, 0, false]],
  ['an unknown one', { sportCodeId: 1, favourites: {} }, [false, 0, false]],
  ['any before the lists are there', undefined, [false, 0, false]],
])("returns the user's marks of %s", (_which, held, [isFavourite, isRated, isCommented]) => {
  const marks = { isFavourite, isRated, isCommented };
  expect(marksOf(held, { drill })).toEqual(marks);
  expect(marksOf(held, { sketch })).toEqual(marks);
});

it('shares links to the public site', () => {
  // The title holds an encoded ampersand, which must come out as a plain one in title and
  // description.
  const described = { ...drill, pracTitle: 'Pass &amp; move' };
  expect(sharedItem({ drill: described }, 'Pass...', 'https://club.test')).toEqual({
    title: 'Pass & move',
    description: 'Pass & move - Pass...',
    url: 'https://club.test/drills/a/b/c.jsp',
  });
  // Without a description, the title stands alone with no dash after it. The sketch's address is
  // built from `publishId`.
  expect(sharedItem({ sketch }, '', 'https://club.test')).toEqual({
    title: 'Mine',
    description: 'Mine',
    url: 'https://club.test/drills/OCB.do?id=p7',
  });
});
