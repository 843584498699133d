/*
 * Checks the search functions by calling them directly with small literal inputs, without a
 * server. Tables of cases cover the kinds of addresses, the conversion of site results and the
 * matching of categories. A last test covers the choice of videos. The two sports below matter
 * because one has the same name everywhere, while the other is called both Football and Soccer.
 */
import { expect, it } from 'vitest';
import type { Sport } from '../../core/sports/sport-definition';
import { matchingCategories } from './matching-categories';
import { filterUrls } from './site-address';
import { siteResults } from './site-results';
import { webVideos } from './web-videos';

const hockey: Sport = { sportCodeId: 1001, sportName: 'Hockey', sportNameHypenated: 'Hockey' };
const football: Sport = { sportCodeId: 1011, sportName: 'Football', sportNameHypenated: 'Soccer' };

// The first four are refused for different reasons: no address, an "&", no "js" and the word
// "index". "Support" stands in for the sport's name only in answers, not in session plans. The
// last sport has no name, so even a support address is refused.
it.each([
  [undefined, 'noKnown', hockey],
  ['drills/Hockey/a/b.jsp&x', 'noKnown', hockey],
  ['drills/Hockey/a/b', 'noKnown', hockey],
  ['drills/Hockey/index.jsp', 'noKnown', hockey],
  ['drills/Hockey/didYouKnow.jsp', 'blog', hockey],
  ['drills/answers/Hockey/General/a.jsp', 'answers', hockey],
  ['drills/answers/Support/General/a.jsp', 'answers', hockey],
  ['drills/answers/Netball/General/a.jsp', 'noKnown', hockey],
  ['drills/answers/Football/General/a.jsp', 'answers', football],
  ['drills/Hockey/sessionPlans/a-1.jsp', 'sessions', hockey],
  ['drills/Support/sessionPlans/a-1.jsp', 'noKnown', hockey],
  ['drills/Hockey/a/b-1.jsp', 'drills', hockey],
  ['drills/Netball/a/b-1.jsp', 'noKnown', hockey],
  ['drills/Football/a/b-1.jsp', 'drills', football],
  ['drills/Mini/a/b-1.jsp', 'drills', { ...hockey, useSportVariant: 'Mini' }],
  ['drills/answers/Support/a.jsp', 'noKnown', {}],
])('classifies %s as %s', (address, kind, sport) => {
  expect(filterUrls(address, sport)).toBe(kind);
});

/**
 * Exactly the longest title that is left uncut.
 */
const thirty = 'x'.repeat(30);

it.each([
  [{ title: thirty }, [['drills/Hockey/a/b-1.jsp', thirty]], hockey],
  [
    { title: `The Coaching: ${thirty}12345` },
    [['drills/Hockey/a/b-1.jsp', `${thirty}...`]],
    hockey,
  ],
  [{ title: 'A {name}' }, [], hockey],
  [
    { link: 'https://a.test/drills/Hockey/a/b-1.jsp?c=d' },
    [['drills/Hockey/a/b-1.jsp', '']],
    hockey,
  ],
  [
    { link: 'https://a.test/drills/Soccer/a/b-1.jsp' },
    [['drills/Football/a/b-1.jsp', '']],
    football,
  ],
  [
    { link: 'https://a.test/drills/Hockey/Grass-Root/b-1.jsp' },
    [],
    { ...hockey, sportCodeId: 1012 },
  ],
])("converts the site's search result %j to %j", (entry, expected, sport) => {
  // An entry's own link replaces this default one.
  const page = { link: 'https://a.test/drills/Hockey/a/b-1.jsp', ...entry };
  // The page is passed twice, so each single expected result also proves that duplicates are
  // dropped.
  const found = siteResults([page, page], sport);
  expect(found.map(({ pageHref, title }) => [pageHref, title])).toEqual(expected);
});

/**
 * The heading and the title with a leading "z" must never be found, although both contain
 * "Passing".
 */
const categories = [
  { type: 'mainHeading' as const, catTitle: 'Passing' },
  { catTitle: 'Passing', description: 'Push and slap.' },
  { catTitle: 'Small Games', description: 'Passing without a whistle.' },
  { catTitle: 'Junior Hockey' },
  { catTitle: 'zPassing' },
];

// "pass" is a common word, so the description of Small Games doesn't count. "anything u10" finds
// the junior category through the age alone. In "U12   whistle" the pair fits nothing, so
// "whistle" is looked for by itself and "junior" is added. Titles that already contain a word such
// as "Games" get no "Drills" at the end.
it.each([
  ['pass', ['Passing Drills']],
  ['whistle', ['Small Games']],
  ['without a', ['Small Games']],
  ['anything u10', ['Junior Hockey Drills']],
  ['corner', []],
  ['.', []],
  ['passing drills', ['Passing Drills']],
  ['drills for passing  under pressure', ['Passing Drills']],
  ['U12   whistle', ['Small Games', 'Junior Hockey Drills']],
])('finds the right categories for "%s"', (term, titles) => {
  expect(matchingCategories(categories, term).map(({ catTitle }) => catTitle)).toEqual(titles);
});

it('keeps the first 13 videos about the sport', () => {
  const video = (title: string, description = '') => ({
    id: { videoId: title.slice(-3) },
    snippet: { title, description },
  });
  // 23 videos go in and more than 13 of them name the sport, so the limit decides the length. The
  // third one is expected to come first.
  const about = webVideos(
    [
      video('Hockey practice', 'hockey'),
      video('Ice hockey'),
      video('PASSING', 'Hockey at https://a.test/b now'),
      ...Array.from({ length: 20 }, (_, index) => video(`hockey ${index}`)),
    ],
    hockey,
  );
  expect(about).toHaveLength(13);
  expect(about[0]).toMatchObject({ title: 'Passing', description: 'Hockey at ... now' });
});
