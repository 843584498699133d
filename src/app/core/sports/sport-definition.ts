/** One sport of the server's sport list. */
export interface SportDefinition {
  coachBoast: string;
  /** The number of drills, as shown in texts. */
  drillsBoast: string;
  /** The sport's folder on the server. */
  drillsDirectory: string;
  /** True if the sport has a drills library. Other sports only have a community. */
  fullSport: boolean;
  hasAnimator: boolean;
  hasAnswers: boolean;
  hasAIBot: boolean;
  hasChalk: boolean;
  hasExtras: boolean;
  /** Whether there are sessions of the week. */
  hasSOW: boolean;
  liveSport: boolean;
  locale: string;
  movieDirectory: string;
  plansBoast: string;
  practiceBackgroundColour: string;
  practiceSportName: string;
  sportCodeId: number;
  sportIcon: string;
  sportName: string;
  sportNameHypenated: string;
  subscriptionSportName: string;
  useSportVariant?: string;
}

/** A sport with the fields that are known; empty until one is chosen. */
export type Sport = Partial<SportDefinition>;

/** Sports that have no drills library, by their code. */
const WITHOUT_DRILLS = new Set([4624, 4537, 4622, 4450, 4536]);

export const hasNoDrills = ({ sportCodeId }: Sport): boolean =>
  WITHOUT_DRILLS.has(Number(sportCodeId));

/** False also for sports that only have a community, although these have the tab "Drills". */
export const hasDrillsLibrary = (sport: Sport): boolean =>
  sport.fullSport !== false && !hasNoDrills(sport);

/** Sports that only have a community have no library of session plans. */
export const hasPlansLibrary = ({ fullSport }: Sport): boolean => fullSport !== false;

/** Sports that always have the assistant, whatever the server's list says. */
const BOT_SPORTS = [1002, 1009, 1011];

/** Reads the server's list. Returns the sports that the app offers, each once. */
export function parseSportDefinitions(document: string): SportDefinition[] {
  const parsed = new DOMParser().parseFromString(document, 'application/xml');
  if (parsed.querySelector('parsererror')) throw new Error('The sport list is not readable.');
  const ids = new Set<number>();
  return [...parsed.querySelectorAll('SportDefinitions > SportDefinition')]
    .map(readDefinition)
    .filter((sport) => sport.liveSport || sport.sportName === 'Support')
    .filter((sport) => !ids.has(sport.sportCodeId) && ids.add(sport.sportCodeId));
}

function readDefinition(element: Element): SportDefinition {
  const texts = new Map([...element.children].map((child) => [child.tagName, child.textContent]));
  const find = (name: string) => texts.get(name) ?? undefined;
  const text = (name: string) => find(name) ?? '';
  const flag = (name: string) => find(name) === 'true';
  const sportCodeId = parseInt(text('SportCodeId'), 10);
  return {
    coachBoast: text('CoachBoast'),
    drillsBoast: text('DrillsBoast'),
    drillsDirectory: text('DrillsDirectory'),
    fullSport: flag('fullSport'),
    hasAnimator: flag('hasAnimator'),
    hasAnswers: flag('hasAnswers'),
    hasAIBot: flag('hasAIBot') || BOT_SPORTS.includes(sportCodeId),
    hasChalk: flag('hasChalk'),
    hasExtras: flag('hasExtras'),
    hasSOW: flag('hasSOW'),
    liveSport: flag('liveSport'),
    locale: text('Locale'),
    movieDirectory: text('MovieDirectory'),
    plansBoast: text('plansBoast'),
    practiceBackgroundColour: text('PracticeBackgroundColour'),
    practiceSportName: text('PracticeSportName'),
    sportCodeId,
    sportIcon: text('sportIcon'),
    sportName: text('PracticeSportName'),
    sportNameHypenated: text('SubscriptionSportName').replace(' ', '-'),
    subscriptionSportName: text('SubscriptionSportName'),
    useSportVariant: find('useSportVariant'),
  };
}
