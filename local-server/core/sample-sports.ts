/** A sport in the sport list. The names are those of the XML elements. */
export interface Sport {
  SportCodeId: number;
  PracticeSportName: string;
  SubscriptionSportName: string;
  DrillsDirectory: string;
  MovieDirectory: string;
  fullSport: boolean;
  liveSport: boolean;
  hasAnswers: boolean;
  hasAIBot: boolean;
  hasChalk: boolean;
  hasAnimator: boolean;
  hasExtras: boolean;
  hasSOW: boolean;
  DrillsBoast: string;
  plansBoast: string;
  CoachBoast: string;
  PracticeBackgroundColour: string;
  sportIcon: string;
  Locale: string;
}

const everything: Omit<
  Sport,
  | 'SportCodeId'
  | 'PracticeSportName'
  | 'SubscriptionSportName'
  | 'DrillsDirectory'
  | 'MovieDirectory'
> = {
  fullSport: true,
  liveSport: true,
  hasAnswers: true,
  hasAIBot: true,
  hasChalk: true,
  hasAnimator: true,
  hasExtras: true,
  hasSOW: true,
  // With these three values, the app doesn't say how many drills, plans and coaches there are.
  DrillsBoast: 'Sample',
  plansBoast: '',
  CoachBoast: '',
  PracticeBackgroundColour: '#2f7d4f',
  sportIcon: 'sport.png',
  Locale: 'en_GB',
};

function sport(id: number, name: string, changes: Partial<Sport> = {}): Sport {
  const folder = name.replaceAll(' ', '');
  return {
    ...everything,
    SportCodeId: id,
    PracticeSportName: name,
    SubscriptionSportName: name,
    DrillsDirectory: folder,
    MovieDirectory: folder.toLowerCase(),
    ...changes,
  };
}

/** Sports without a library of drills. They have only what their members create. */
const communityOnly: Partial<Sport> = {
  fullSport: false,
  hasSOW: false,
};

/** The chalkboard has pitches for all of these except the last two, which use blank sheets. */
const drawnSports: [id: number, name: string][] = [
  [3934, 'Australian Football'],
  [1614, 'Badminton'],
  [3762, 'GAA'],
  [3332, 'Korfball'],
  [4020, 'Lacrosse'],
  [4624, 'Pickleball'],
  [4471, 'Rounders'],
  [3849, 'Rugby League'],
  [4472, 'Tee Ball'],
  [4473, 'Ultimate'],
  [4537, 'Wheelchair Basketball'],
  [1699, 'Squash'],
  [3848, 'Table Tennis'],
];

export function sampleSports(): Sport[] {
  return [
    sport(1001, 'Hockey', { DrillsBoast: '30+', plansBoast: '20+' }),
    sport(1002, 'Netball', { PracticeBackgroundColour: '#3a6ea5' }),
    // Its subscription and its addresses use another name.
    sport(1011, 'Football', { SubscriptionSportName: 'Soccer' }),
    sport(1009, 'Rugby'),
    sport(1012, 'Cricket'),
    sport(1008, 'Basketball', { PracticeBackgroundColour: '#b5713a' }),
    sport(1010, 'Tennis', { PracticeBackgroundColour: '#3a6ea5', hasAIBot: false }),
    sport(1003, 'Swimming', { PracticeBackgroundColour: '#3a8fb5', hasAIBot: false }),
    // Its folder isn't spelled like its name.
    sport(2128, 'Ice Hockey', {
      DrillsDirectory: 'iceHockey',
      MovieDirectory: 'iceHockey',
      hasAIBot: false,
    }),
    sport(1020, 'Agility', { DrillsBoast: '200+', hasAnswers: false, hasAIBot: false }),
    sport(4450, 'Athletics', { ...communityOnly, hasAIBot: false }),
    sport(1613, 'Volleyball', { ...communityOnly, hasAIBot: false, hasAnswers: false }),
    ...drawnSports.map(([id, name]) => sport(id, name, { ...communityOnly, hasAIBot: false })),
    // The app asks its members to choose another sport.
    sport(2386, 'Gymnastics', { ...communityOnly, hasAIBot: false }),
    sport(4460, 'Handball', { liveSport: false }),
    // The real list also contains some sports twice.
    sport(1001, 'Hockey', { DrillsBoast: '10' }),
    sport(4278, 'Support', { ...communityOnly, liveSport: false }),
  ];
}

/** Returns the sport list as the XML document that the app reads. */
export function sportsDocument(sports: Sport[]): string {
  const elements = sports.map((entry) => {
    const fields = Object.entries(entry).map(([name, value]) => `<${name}>${value}</${name}>`);
    return `<SportDefinition>${fields.join('')}</SportDefinition>`;
  });
  return `<?xml version="1.0" encoding="UTF-8"?>\n<SportDefinitions>\n${elements.join('\n')}\n</SportDefinitions>\n`;
}
