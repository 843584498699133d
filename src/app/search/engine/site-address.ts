import type { Sport } from '../../core/sports/sport-definition';

/** What a page of the web site holds, as far as a search can use it. */
export type SiteKind = 'noKnown' | 'blog' | 'answers' | 'sessions' | 'drills';

/** Pages of the web site that no search should lead to, by what their addresses hold. */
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

/** The kind of a site address; "noKnown" for what does not belong to the sport's results. */
export function filterUrls(address: string | undefined, sport: Sport): SiteKind {
  if (!address || noKnownMatches.some((part) => address.includes(part))) return 'noKnown';
  if (address.includes('didYouKnow')) return 'blog';
  if (!address.includes('js')) return 'noKnown';
  const name = sport.sportNameHypenated;
  // The site files one sport under both of its names.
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
