import type { Folder } from './folder.ts';

const [COACH, COLLEAGUE, STAFF, EDITOR] = [4101, 4102, 4104, 4107];
const [JONAS, LEO] = [4111, 4117];
/** Returns the id of an account's personal folder. */
const home = (userAccountId: number) => userAccountId + 100_000;

const folder = (
  sessionFolderId: number,
  folderName: string,
  authorId: number,
  more: Partial<Folder> = {},
): Folder => ({
  sessionFolderId,
  parentSessionFolderId: home(authorId),
  folderName,
  description: '',
  authorId,
  icon: '',
  live: false,
  shareSubFolders: true,
  shares: [],
  ...more,
});

const share = (userAccountId: number, level: 'view' | 'contribute' | 'edit' = 'view') => ({
  userAccountId,
  editAccess: level === 'edit',
  contributeAccess: level === 'contribute',
});

/** Folders of the main sample coach. The first two have the same name. */
const own = [
  folder(9, 'Drills', COACH, { icon: '/drills/folderIcons/whistle.svg' }),
  folder(12, 'Drills', COACH),
  folder(990_001, 'Set pieces', COACH, { description: 'Corners, free hits and all that stands' }),
  folder(990_002, 'Penalty corners', COACH, { parentSessionFolderId: 990_001 }),
  folder(990_003, 'Corvane Attachments', COACH),
  folder(990_004, 'Season archive', COACH, { icon: '/drills/folderIcons/cup.svg' }),
  folder(990_005, 'Open training', COACH, {
    live: true,
    shares: [share(COLLEAGUE, 'contribute'), share(JONAS)],
  }),
];

/** Folders that others share with the coach, each with different rights. */
const received = [
  folder(990_101, 'Under 12s, autumn term', COLLEAGUE, {
    // Folders that are older than this setting leave their subfolders out.
    shareSubFolders: false,
    shares: [share(COACH)],
  }),
  folder(990_102, 'Harbour exchange', JONAS, {
    description: 'Add what worked for you',
    // The coach has moved it into an own folder.
    keptIn: { [COACH]: 990_001 },
    shares: [share(COACH, 'contribute'), share(COLLEAGUE)],
  }),
  folder(990_103, 'Club plans', COLLEAGUE, {
    shares: [share(COACH, 'edit')],
  }),
  folder(990_104, 'Under 14s', COLLEAGUE, {
    parentSessionFolderId: 990_103,
    shares: [share(COACH, 'edit')],
  }),
];

/** Open to everybody with its address. */
const strangers = [folder(990_110, 'Street football', LEO, { live: true })];

/** Folders of groups, open to their members. */
const groups = [
  folder(990_031, 'Fernhill School', STAFF, { description: 'For all our classes' }),
  folder(990_041, 'Larkfield Hockey Club', STAFF, { description: 'Plans for all our teams' }),
  folder(990_042, 'Goalkeepers', STAFF, { parentSessionFolderId: 990_041 }),
  folder(990_032, 'Rainy days', STAFF, { parentSessionFolderId: 990_031 }),
];

const preseason = (id: number) => [
  folder(id, 'Pre-season 2023', EDITOR, { bespokeClass: 'preseason' }),
  folder(id + 1, 'Week one', EDITOR, {
    parentSessionFolderId: id,
    bespokeClass: 'preseasonSub',
  }),
];

/** Folders that the app opens by their ids. */
const curated = [
  ...preseason(13_217_160),
  ...preseason(13_219_814),
  ...preseason(13_219_816),
  folder(14_045_818, 'Webinars', EDITOR, { bespokeClass: 'webinars' }),
  folder(14_045_819, 'Coaching the coaches', EDITOR, {
    parentSessionFolderId: 14_045_818,
    bespokeClass: 'webinars',
  }),
  folder(10_105_322, 'Hockey Masterclass', EDITOR, {
    description: 'Core Skills Masterclass',
    bespokeClass: 'masterclass',
  }),
].map((one) => ({ ...one, live: true }));

export function sampleFolders(): Folder[] {
  return structuredClone([...own, ...received, ...strangers, ...groups, ...curated]);
}
