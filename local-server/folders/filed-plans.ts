/** A sample plan in somebody's folder. */
export interface FiledPlan {
  sessionEntityId: number;
  ownerId: number;
  sport: string;
  title: string;
  sessionFolderId: number;
  daysAgo: number;
  /** Stores its dates as texts, as older plans do. */
  isOld?: boolean;
  hasNoSport?: boolean;
}

const [COACH, COLLEAGUE, JONAS, LEO] = [4101, 4102, 4111, 4117];
const home = (userAccountId: number) => userAccountId + 100_000;

type Sample = [title: string, sport: string, sessionFolderId: number, ownerId?: number];

/** Sample plans, newest first. Some titles are unusual or missing, as in real life. */
const samples: Sample[] = [
  ['Week 10', 'Hockey', home(COACH)],
  ['Week 2', 'Hockey', home(COACH)],
  ['Wednesday, seven a side', 'Football', home(COACH)],
  ['Wednesday, small goals', 'Football', home(COACH)],
  ['', 'Hockey', home(COACH)],
  ['Circle work for shooters who would rather be anywhere else', 'Netball', home(COACH)],
  ['Give and go, four ways', 'Hockey', 9],
  ['Pressing in pairs', 'Hockey', 9],
  ['Short corners: the four we keep', 'Hockey', 990_002],
  ['Free hits outside the circle', 'Hockey', 990_001],
  ['Open evening, all ages', 'Hockey', 990_005],
  ['Autumn, week 1', 'Hockey', 990_101, COLLEAGUE],
  ['Autumn, week 2', 'Hockey', 990_101, COLLEAGUE],
  ['Sunday in the harbour', 'Hockey', 990_102, JONAS],
  ['Rainy Sunday in the harbour', 'Hockey', 990_102, COACH],
  ['Club warm-up', 'Hockey', 990_103, COLLEAGUE],
  ['Under 14s, first evening', 'Hockey', 990_104, COLLEAGUE],
  ['Three against three behind the church', 'Football', 990_110, LEO],
  ['When it rains: the sports hall', 'Hockey', 990_031, 4104],
  ['How we warm up', 'Hockey', 990_041, 4104],
  ['Keeper and friends', 'Hockey', 990_042, 4104],
];

const FIRST_ID = 400_001;

function archived(index: number): Sample {
  const season = 2025 - Math.floor(index / 20);
  return [`${season}, week ${(index % 20) + 1}`, index % 7 === 3 ? 'Football' : 'Hockey', 990_004];
}

export const filedPlans: FiledPlan[] = [
  ...samples,
  ...Array.from({ length: 60 }, (_, index) => archived(index)),
].map(([title, sport, sessionFolderId, ownerId = COACH], index) => ({
  sessionEntityId: FIRST_ID + index,
  ownerId,
  sport,
  title,
  sessionFolderId,
  daysAgo: 20 + index * 3,
  isOld: index % 5 === 3,
  hasNoSport: title === '7',
}));

/** Folders that the app opens by their ids, with the library's plans in them. */
export const curatedPlaces: Record<string, number[]> = {
  Football: [13_217_160, 13_217_160, 13_217_161],
  Rugby: [13_219_814, 13_219_814, 13_219_815, 14_045_818, 14_045_819],
  Hockey: [13_219_816, 13_219_816, 13_219_817, 10_105_322, 10_105_322],
};
