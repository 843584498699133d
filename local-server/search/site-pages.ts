import { threadRecord, threads } from '../answers/answers.ts';
import type { Sport } from '../core/sample-sports.ts';
import { categories, drillsOf, pageOf } from '../drills/library.ts';
import { publishedOf } from '../plans/published-plans.ts';
import type { Store } from '../store.ts';
import { fitting } from './fitting.ts';

/** A page of the website in the index of the outside search engine. */
interface SitePage {
  path: string;
  title: string;
  snippet: string;
}

/** Most pages of each kind among the ten results. */
const SHARE = { drills: 4, plans: 1, threads: 2 };

/**
 * Returns pages that shouldn't be in the index: notes, templates and deleted pages. A real index
 * contains some, too. Their titles are chosen so that few searches find them.
 */
function oddPages({ DrillsDirectory: folder, PracticeSportName: name }: Sport): SitePage[] {
  return [
    {
      path: `drills/${folder}/didYouKnow.jsp`,
      title: 'Did you know? Passing, shooting and other words',
      snippet: `Where the words of ${name} come from.`,
    },
    {
      path: `drills/${folder}/passing-template.jsp`,
      title: 'Passing {pageTitle}',
      snippet: '{pageDescription}',
    },
    {
      path: `drills/${folder}/fitness/hurdles-on-the-old-pitch-X90001.jsp`,
      title: `${name} Coaching: Hurdles on the old pitch behind the`,
      snippet: 'This drill was taken out of the library.',
    },
  ];
}

function drillPages(store: Store, sport: Sport, term: string): SitePage[] {
  const ofSport = drillsOf(store, sport.SportCodeId).filter(({ gone }) => !gone);
  return fitting(ofSport, term, ({ title, category }) => [title, category]).map((drill) => ({
    path: pageOf(store, drill),
    title: `${sport.PracticeSportName} Coaching: ${drill.title}`,
    snippet: drill.description.split('\n')[0],
  }));
}

function planPages(store: Store, sport: Sport, term: string): SitePage[] {
  const plans = publishedOf(store, sport.SportCodeId);
  return fitting(plans, term, (plan) => [plan['publicTitle']]).map((plan) => ({
    path: String(plan['publishedSessionUrl']).slice(1),
    title: String(plan['publicTitle']),
    snippet: String(plan['shortStory']).replace(/<[^>]+>/g, ''),
  }));
}

function threadPages(store: Store, sport: Sport, term: string): SitePage[] {
  const ofSport = threads(store).filter(({ sportCodeId }) => sportCodeId === sport.SportCodeId);
  return fitting(ofSport, term, ({ title }) => [title])
    .map((thread) => threadRecord(store, thread))
    .map(({ pageName, title }) => ({ path: pageName.slice(1), title, snippet: '' }));
}

/** Returns the ten best pages of the website for a term. */
export function sitePages(store: Store, sport: Sport, term: string): SitePage[] {
  const found = {
    drills: drillPages(store, sport, term).slice(0, SHARE.drills),
    plans: planPages(store, sport, term).slice(0, SHARE.plans),
    threads: threadPages(store, sport, term).slice(0, SHARE.threads),
  };
  const odd = fitting(oddPages(sport), term, ({ title }) => [title]);
  const [lastThread] = found.threads.splice(1);
  // Put the outdated pages in the middle, as in real results.
  return [
    ...found.drills.slice(0, 3),
    ...found.plans,
    ...found.threads,
    ...odd,
    ...found.drills.slice(3),
    ...(lastThread ? [lastThread] : []),
  ].slice(0, 10);
}

export const categoryTitle = (store: Store, sport: string, folder: string): string =>
  categories(store).find((one) => one.sport === sport && one.catFolder === folder)?.catTitle ?? '';
