import { expect, it } from 'vitest';
import { chatSentence } from '../item/notification/chat-sentence';
import {
  type InteractionNotification,
  notificationsIn,
} from '../item/notification/interaction-notification';
import {
  mergeCampaign,
  sentence,
  type SentenceContext,
} from '../item/notification/notification-sentence';
import { targetOf } from './notification-target';

const people = (...names: string[]) =>
  names.map((name) => ({
    userAccount: { userAccountId: 1, fullName: `${name} LAST`, firstName: name },
  }));

function notification(
  name: string,
  contentType: string,
  more: object = {},
): InteractionNotification {
  const common = { interactionNotificationId: 1, interactionType: { name }, contentType };
  return { ...common, interactionUsers: people('ANN'), ...more } as InteractionNotification;
}

const practice = {
  sportName: 'Football',
  title: 'T',
  practiceTitle: 'PT',
  pageHref: 'drills/F/c/p.jsp',
  userRating: { rating: 4 },
};
const session = {
  sessionEntityId: 7,
  sportCodeId: 1011,
  title: 'Monday: A<B girls',
  authorId: 41,
  publishedSessionUrl: '',
};
const published = { ...session, publishedSessionUrl: '/drills/F/sessionPlans/x' };
const question = { title: 'Why?', sportName: 'Rugby', pageName: '/drills/answers/Rugby/x.html' };
const answer = { threadId: 5, sportName: 'Rugby', thread: { sportName: 'Rugby' } };
const sketch = { title: 'Autosave 12', description: '', customType: 'CHLK', hasYouTubeVideo: true };

const say = (not: InteractionNotification, context: Partial<SentenceContext> = {}) =>
  sentence(not, {
    personal: true,
    objectPresent: false,
    sessionSport: 'Football',
    userAccountId: 41,
    ...context,
  })
    .map(({ text, star, stars = star ? 1 : 0 }) => text + '*'.repeat(stars))
    .join('')
    .replace(/\s+/g, ' ')
    .trim();

it.each<[InteractionNotification, string]>([
  [
    notification('rated', 'Practice', { practice }),
    'Ann Last has rated your Football drill PT****',
  ],
  [
    notification('addedFavourite', 'Practice', { practice }),
    'Ann Last has added your Football drill T as a favourite',
  ],
  [
    notification('shared', 'SessionFolder', {
      sessionFolder: { folderName: 'Rules &amp; habits &amp; routines' },
      interactionUsers: people('A', 'B', 'C'),
    }),
    'A, B and C have shared the session folder Rules & habits & routines',
  ],
  [
    notification('accepted', 'RoleLink', { interactionUsers: people('A', 'B', 'C', 'D', 'E') }),
    'A & 4 others have accepted your MyTeam invite',
  ],
  [
    notification('following', 'Following', { userAccount: { fullName: 'BOB BAY' } }),
    'Ann Last is now Following Bob Bay',
  ],
  [
    notification('commented', 'PracticeRating', { practice }),
    'Ann Last has commented on your rating of the Football drill PT',
  ],
  [
    notification('commented', 'SessionEntity', { session }),
    'Ann Last has commented on your Football session Monday: A<B girls',
  ],
  [
    notification('commented', 'SessionEntity', { session: { ...session, authorId: 9 } }),
    'Ann Last has commented on the Football session Monday: A<B girls',
  ],
  [
    notification('rated', 'SessionEntity', { session: { ...session, userRating: { rating: 4 } } }),
    'Ann Last has rated your Football session Monday: A<B girls 4*',
  ],
  [
    notification('responded', 'Thread', { question }),
    'Ann Last has answered the Rugby question Why?',
  ],
  [notification('accepted', 'ForumMessage', { answer }), 'Ann Last has accepted your Rugby answer'],
  [
    notification('addedFavourite', 'CustomPractice', { chalkBoard: sketch }),
    'Ann Last has added your web video Untitled as a favourite',
  ],
  [
    notification('commented', 'CustomPractice', { chalkBoard: sketch }),
    'Ann Last has commented on your web video Untitled',
  ],
  [
    notification('commented', 'CustomPractice', { chalkBoard: { ...sketch, authorId: 9 } }),
    'Ann Last has commented on the web video Untitled',
  ],
  [
    notification('commented', 'Practice', { practice }),
    'Ann Last has commented on the Football drill T',
  ],
  [
    notification('commented', 'ForumMessage', { answer: { ...answer, creatorId: 9 } }),
    'Ann Last has commented on the Rugby answer',
  ],
  [
    notification('commented', 'ForumMessage', {
      answer: { ...answer, forumMessageId: 3, creatorId: 41 },
      question: { ...question, question: { forumMessageId: 3 } },
    }),
    'Ann Last has commented on your Rugby question',
  ],
  [
    notification('sent', 'DirectMessage', { directMessage: { message: 'See you at 6' } }),
    'Ann Last: See you at 6',
  ],
  [notification('replied', 'Comment', { interactionUsers: [] }), 'Comment replied'],
])('writes the sentence of notification %#', (not, text) => {
  expect(say(not)).toBe(text);
});

it.each<[InteractionNotification, ReturnType<typeof chatSentence>]>([
  [notification('shared', 'SessionEntity', { session }), undefined],
  [notification('sent', 'DirectMessage', { directMessage: { message: 'See you' } }), undefined],
  [
    notification('posted', 'Conversation', { conversationTitle: 'U12', interactionUsers: [] }),
    {
      key: 'notifications.sentences.posted',
      params: { objectName: 'U12', interactionUserFullName: 'Team Member' },
    },
  ],
  [
    notification('added', 'Contact', { contactLabel: { name: 'Reds', displayTeam: true } }),
    {
      key: 'notifications.sentences.added.team',
      params: { objectName: 'Reds', interactionUserFullName: 'ANN LAST', count: 1 },
    },
  ],
  [
    notification('fake', 'Contact', { unallocatedUsers: [] }),
    { key: 'notifications.sentences.fake.unallocated', params: { count: 1 } },
  ],
])('writes the sentence of notification %# from the chat product', (not, words) => {
  expect(chatSentence(not)).toEqual(words);
});

it.each([
  [
    notification('addedFavourite', 'Practice', { practice }),
    'Ann Last has added this drill as a favourite',
  ],
  [
    notification('shared', 'SessionEntity', { session }),
    'Ann Last has shared this Football session',
  ],
])("leaves out the item's title on its own page, in notification %#", (not, text) => {
  expect(say(not, { objectPresent: true })).toBe(text);
});

it.each([
  ['Ann', 'Hi Ann, |!firstName!|'],
  [undefined, 'Hi, |!firstName!|'],
])("fills in the name in a campaign's text only once: %s", (firstName, text) => {
  const not = notification('pushed', 'PushCampaign', {
    pushCampaign: { message: 'Hi |!firstName!|, |!firstName!|' },
  });
  mergeCampaign(not, firstName);
  mergeCampaign(not, 'Somebody else');
  expect(say(not)).toBe(text);
});

const campaign = (href: string, sportCodeId = -1) =>
  notification('pushed', 'PushCampaign', { pushCampaign: { message: '', href, sportCodeId } });

it.each<[InteractionNotification, object]>([
  [notification('fake', 'SessionFolder'), {}],
  [notification('fake', 'Practice', { practice }), { route: 'drills/F/c/p.jsp' }],
  [notification('shared', 'SessionEntity', { session }), { plan: 7 }],
  [notification('added', 'SessionEntityPop', { session }), { plan: 7 }],
  [
    notification('rated', 'SessionEntity', { session: published }),
    { route: 'plans/F/sessionPlans/x', sportCodeId: 1011 },
  ],
  [
    notification('commented', 'SessionEntity', { session: { ...published, authorId: 9 } }),
    { route: 'plans/F/sessionPlans/x', sportCodeId: 1011, plan: 7 },
  ],
  [
    notification('shared', 'SessionFolder', { sessionFolder: { sessionFolderId: 3 } }),
    { route: 'folders/3/shared' },
  ],
  [
    notification('added', 'RoleLink', { roleLink: { confirmed: false } }),
    { route: 'home', segment: 'myTeam' },
  ],
  [notification('following', 'Following'), { profile: true }],
  [
    notification('commented', 'ForumMessage', { answer }),
    { route: 'answers/open/5', sportName: 'Rugby' },
  ],
  [notification('rated', 'CustomPracticeRating', { chalkBoard: sketch }), { sketch: true }],
  [notification('rated', 'CustomPracticeRating'), { isDeleted: true }],
  [notification('commented', 'SessionEntity', { session: null }), { isDeleted: true }],
  [notification('responded', 'Thread'), { isDeleted: true }],
  [notification('responded', 'Conversation'), {}],
  [
    notification('responded', 'Thread', { question }),
    { route: 'answers/Rugby/x.html', forward: true, sportName: 'Rugby' },
  ],
  [
    notification('accepted', 'ForumMessage', { answer: { ...answer, forumMessageId: 8 } }),
    { route: 'answers/open/5?message=8' },
  ],
  [
    notification('commented', 'PracticeRating', { practice }),
    { route: 'drills/F/c/p.jsp?comments=1' },
  ],
  [campaign('public/Rugby'), { route: 'community', sportFolder: 'Rugby' }],
  [
    campaign('activity/Rugby', 1001),
    { route: 'home', segment: 'activity', sportFolder: 'Folder1001' },
  ],
  [
    campaign('drills/Rugby/warm-up-activity/tag-R2.jsp'),
    { route: 'drills/Rugby/warm-up-activity/tag-R2.jsp', sportFolder: undefined },
  ],
  [campaign('https://club.test/x'), { route: 'https://club.test/x', sportFolder: undefined }],
])('finds the page or item of notification %#', (not, target) => {
  expect(targetOf(not, { userAccountId: 41, folderOf: (id) => `Folder${id}` })).toEqual(target);
});

it('keeps the valid notifications of a reply, and takes a missing list for an empty one', () => {
  const good = notification('rated', 'Practice');
  const [odd, gone] = [{ interactionNotificationId: 2 }, { userAccount: undefined }] as never[];
  const half = { ...good, interactionUsers: [gone, ...people('ANN')] };
  expect(notificationsIn({ notifications: [odd, null as never, half] })).toEqual([good]);
  expect(notificationsIn({})).toEqual([]);
  for (const reply of [null, [] as never]) expect(notificationsIn(reply)).toBeUndefined();
});
