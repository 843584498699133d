import type { Sport } from '../../core/sports/sport-definition';

/** What kind of page an address of the web site leads to. */
export type SiteKind = 'noKnown' | 'blog' | 'answers' | 'sessions' | 'drills';

/** Parts of addresses that must not appear in search results. */
export const noKnownMatches = [
  '&',
  'advent.jsp',
  'Chalkboard.jsp',
  'Club-Coaching.jsp',
  'Drill-Designer.jsp',
  'drills-',
  'drills/Field%20Hockey/',
  'drills.jsp',
  'drills-netball.jsp',
  '/email/',
  '/extras/',
  'facebookLiked',
  'features',
  '.html',
  'index',
  '/join',
  'jsonImport.jsp',
  'lesson-plans.jsp',
  'Lesson-Plans.jsp',
  'Links.jsp',
  'playing-positions.jsp',
  'practiceIndex',
  '/products/',
  '/proplans/',
  'Questions',
  'questions.jsp',
  'rules.jsp',
  '/s/',
  'Scoring-scoring.jsp',
  '-Session-Plans',
  '/sitemap',
  '/subscribe',
  '-Training-Plans',
  'kestrovaTools.jsp',
  'Session-Videos',
  'Session-Planner.jsp',
  'Coaching-Animator.jsp',
  'Coaching-App.jsp',
  'File-Manager.jsp',
  'Coaching-Tools.jsp',
  '/dvd/',
] as const;

/** Returns the kind of page, or "noKnown" if the address doesn't belong in the sport's results. */
export function filterUrls(address: string | undefined, sport: Sport): SiteKind {
  if (!address || noKnownMatches.some((part) => address.includes(part))) return 'noKnown';
  if (address.includes('didYouKnow')) return 'blog';
  if (!address.includes('js')) return 'noKnown';
  const name = sport.sportNameHypenated;
  // The site uses both names for this sport.
  const isOfSport =
    !!name && (address.includes(name) || (name === 'Soccer' && address.includes('Football')));
  if (address.includes('answers')) {
    return isOfSport || (name && address.includes('Support')) ? 'answers' : 'noKnown';
  }
  if (address.includes('sessionPlans')) return isOfSport ? 'sessions' : 'noKnown';
  return name && isDrill(address, name, sport) ? 'drills' : 'noKnown';
}

function isDrill(address: string, name: string, { useSportVariant: variant }: Sport): boolean {
  return (
    (address.includes(name) && !address.includes('Index.jsp')) ||
    (name === 'Soccer' && address.includes('Football')) ||
    (!!variant && address.includes(variant))
  );
}
