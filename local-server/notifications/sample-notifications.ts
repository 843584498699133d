/**
 * What others did with the receiver's content, or a message to the receiver. The content itself is
 * looked up by its id.
 */
export interface SampleNotification {
  interactionNotificationId: number;
  receiver: number;
  did: string;
  contentType: string;
  /** Who acted, the latest first. */
  by: number[];
  at: number;
  /** Epoch ms; 0 while unread. */
  viewed: number;
  /** When each pupil of a class read it, by `userProfileId`. */
  viewedBy?: Record<number, number>;
  drillId?: number;
  planId?: number;
  threadId?: number;
  /** The answer in the thread that it is about. */
  forumMessageId?: number;
  sketchId?: number;
  folder?: { sessionFolderId: number; folderName: string };
  /** Whether a team request was accepted. */
  confirmed?: boolean;
  follows?: number;
  campaign?: { message: string; href: string; sportCodeId: number; tracking: string };
  rating?: number;
}

const HOUR = 3_600_000;
const COACH = 4101;
/** A question of the main sample coach with many answers. */
const PRESSING = 52_005;
/** Two of the coach's drawings. */
const [CORNER, PRESS] = [600_001, 600_002];

type Sample = Omit<SampleNotification, 'interactionNotificationId' | 'receiver' | 'at' | 'viewed'>;

const unread: Sample[] = [
  { did: 'rated', contentType: 'Practice', by: [4102], drillId: 21_001, rating: 4 },
  { did: 'following', contentType: 'Following', by: [4112], follows: COACH },
  { did: 'responded', contentType: 'Thread', by: [4113, 4111, 4102], threadId: PRESSING },
  {
    did: 'addedFavourite',
    contentType: 'CustomPractice',
    by: [4114, 4115],
    sketchId: CORNER,
  },
  {
    did: 'shared',
    contentType: 'SessionFolder',
    by: [4102, 4111, 4113],
    folder: { sessionFolderId: 990_101, folderName: 'Under 12s, autumn term' },
  },
  { did: 'added', contentType: 'RoleLink', by: [4116], confirmed: false },
  { did: 'commented', contentType: 'PracticeRating', by: [4111], drillId: 21_004 },
  {
    did: 'pushed',
    contentType: 'PushCampaign',
    by: [],
    campaign: {
      message: 'New indoor drills are in, |!firstName!|: have a look!',
      href: 'drills/Hockey',
      sportCodeId: 1001,
      tracking: 'indoor-hockey',
    },
  },
];

const read: Sample[] = [
  { did: 'accepted', contentType: 'RoleLink', by: [4111, 4112], confirmed: true },
  { did: 'shared', contentType: 'SessionEntity', by: [4102], planId: 100_152 },
  { did: 'rated', contentType: 'SessionEntity', by: [4118], planId: 100_150, rating: 5 },
  { did: 'commented', contentType: 'SessionEntity', by: [4117], planId: 100_151 },
  { did: 'accepted', contentType: 'ForumMessage', by: [4116], threadId: 52_001 },
  { did: 'commented', contentType: 'ForumMessage', by: [4117], threadId: PRESSING },
  { did: 'posted', contentType: 'Thread', by: [4115], threadId: 52_008 },
  {
    did: 'rated',
    contentType: 'CustomPractice',
    by: [4116],
    sketchId: PRESS,
    rating: 3,
  },
  { did: 'addedFavourite', contentType: 'Practice', by: [4111, 4102], drillId: 21_002 },
  { did: 'replied', contentType: 'Comment', by: [4118] },
];

export function sampleNotifications(): SampleNotification[] {
  const now = Date.now();
  const older = Array.from({ length: 15 }, (_, index): Sample => ({
    did: index % 2 ? 'rated' : 'addedFavourite',
    contentType: 'Practice',
    by: [4111 + (index % 8)],
    drillId: 21_001 + index,
    rating: 3 + (index % 3),
  }));
  return [...unread, ...read, ...older].map((sample, index) => {
    const at = now - (index * index + 1) * HOUR;
    const viewed = index < unread.length ? 0 : at + HOUR / 2;
    return { ...sample, interactionNotificationId: 8_001 + index, receiver: COACH, at, viewed };
  });
}
