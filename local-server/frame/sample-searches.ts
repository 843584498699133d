/** What coaches of every sport look for. */
const everywhere = [
  'warm up',
  'small sided games',
  'under 10s',
  'fitness',
  'fun games',
  'footwork',
  'finishing',
  '1v1 / 2v1',
  'communication',
  'cool down',
  'agility',
  'relay',
  'pre-season',
  'decision making',
  'large groups',
  'reaction',
  'end of term',
  'rainy day',
];

const bySport: Record<string, string[]> = {
  Hockey: [
    'penalty corner',
    'goalkeeper',
    'indian dribble',
    'press',
    'aerials',
    'reverse stick',
    'tackling',
    'leading',
    'overload',
    'shooting',
    'slap hit',
  ],
  Netball: [
    'centre pass',
    'shooting',
    'zone defence',
    'dodging',
    'circle edge',
    'intercepts',
    'feeding',
    'landing',
    'rebounds',
    'space',
    'bibs',
  ],
  Football: [
    'rondo',
    'crossing',
    'counter attack',
    'goalkeeper',
    'heading',
    'playing out',
    'pressing',
    'third player run',
    'free kicks',
    'shooting',
    'wingers',
  ],
  Rugby: [
    'ruck',
    'tackle technique',
    'line-out',
    'offload',
    'tag rugby',
    'kicking',
    'scrum',
    'maul',
    'defence line',
    'handling',
    'backs moves',
  ],
};

const general = [
  'passing',
  'attacking',
  'defending',
  'balance',
  'coordination',
  'beginners',
  'speed',
  'strength',
  'stations',
  'competition',
  'skills test',
];

/** A sport's popular searches, the most frequent first; the weight runs from 20 down to 1. */
export function popularSearches(sport: string): { searchQuery: string; weight: number }[] {
  const own = bySport[sport] ?? general;
  const terms = [...own.slice(0, 6), sport.toLowerCase(), ...everywhere, ...own.slice(6)];
  if (sport !== 'Netball') terms.splice(4, 0, 'netball');
  return terms.slice(0, 30).map((searchQuery, index) => ({
    searchQuery,
    weight: Math.max(1, Math.round(20 - index * 0.68)),
  }));
}
