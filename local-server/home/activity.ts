import { json, numberField, type Actions, type SignedInRequest } from '../action.ts';
import { threadRecord, threads } from '../answers/answers.ts';
import type { PrebuiltFiles } from '../core/prebuilt.ts';
import { drillsOf, toFeedRecord } from '../drills/library.ts';
import { ratings } from '../drills/ratings.ts';
import { publishedOf } from '../plans/published-plans.ts';
import { accountById, accounts, personById, personRecord } from '../samples/accounts.ts';
import { isListed, sketches, sketchRecord } from '../sketches/sketch.ts';
import type { Store } from '../store.ts';
import { follows, teamIds } from './team.ts';

/** Something that a coach did, derived from ratings, questions, plans and followers. */
interface Event {
  id: string;
  at: number;
  by: number;
  did: string;
  contentType: string;
  content: () => object;
}

/** Returns the events of a sport, newest first. */
function eventsIn(store: Store, sport: number): Event[] {
  const own = drillsOf(store, sport);
  const shown = sketches(store).filter((one) => isListed(one) && one.sportCodeId === sport);
  const rated = ratings(store).flatMap((one): Event[] => {
    const { itemId, kind, rating, ratingDateTimestamp: at, userAccountId: by } = one;
    const drill = kind === 'drill' && own.find((each) => each.practiceVariantId === itemId);
    const sketch = kind === 'sketch' && shown.find((each) => each.customPracticeId === itemId);
    const event = { id: `r${one.practiceVariantRatingId}`, at, by, did: 'rated' };
    const withStars = (item: object) => ({ ...item, userRating: { rating } });
    if (rating < 1) return [];
    if (drill) {
      const content = () => ({ practice: withStars(toFeedRecord(store, drill)) });
      return [{ ...event, contentType: 'Practice', content }];
    }
    const content = () => ({ chalkBoard: withStars(sketch ? sketchRecord(store, sketch) : {}) });
    return sketch ? [{ ...event, contentType: 'CustomPractice', content }] : [];
  });
  const asked = threads(store)
    .filter(({ sportCodeId }) => sportCodeId === sport)
    .map((thread) => ({
      id: `t${thread.threadId}`,
      at: thread.question.posted,
      by: thread.question.authorId,
      did: 'posted',
      contentType: 'Thread',
      content: () => ({ question: threadRecord(store, thread) }),
    }));
  const planned = publishedOf(store, sport).map((plan) => ({
    id: `p${plan['sessionEntityId']}`,
    at: Number(plan['modifiedMillis']),
    by: Number(plan['authorId']),
    did: 'shared',
    contentType: 'SessionEntity',
    content: () => ({ session: plan }),
  }));
  const followed = follows(store)
    .filter(({ sportCodeId }) => sportCodeId === sport)
    .map(({ at, by, whom }) => ({
      id: `f${by}-${whom}`,
      at,
      by,
      did: 'following',
      contentType: 'Following',
      content: () => ({ userAccount: personById(store, whom) }),
    }));
  return [...rated, ...asked, ...planned, ...followed]
    .filter(({ by }) => accountById(store, by))
    .sort((one, other) => other.at - one.at);
}

const PAGE = 20;

function recordOf(store: Store, event: Event): object {
  return {
    interactionNotificationId: event.id,
    interactionType: { name: event.did },
    contentType: event.contentType,
    viewedMillis: String(event.at),
    lastInteractionMillis: String(event.at),
    createdMillis: String(event.at),
    interactionUsers: [{ userAccount: personById(store, event.by) }],
    ...event.content(),
  };
}

/**
 * Returns one page of events before a time, optionally only those of some people. Events of the
 * same millisecond stay together, because the next page begins before it.
 */
function page(store: Store, sports: number[], before: number, people?: number[]): object[] {
  const found = sports
    .flatMap((sport) => eventsIn(store, sport))
    .filter(({ at, by }) => at < before && (!people || people.includes(by)))
    .sort((one, other) => other.at - one.at);
  return found
    .filter(({ at }, index) => index < PAGE || at === found[PAGE - 1].at)
    .map((event) => recordOf(store, event));
}

function sportsIn({ fields }: SignedInRequest): number[] {
  const named = [...fields].filter(([name]) => name.startsWith('scId'));
  return [...new Set(named.map(([, value]) => Number(value)))];
}

/** Returns the most active coaches of a sport. */
function topCoaches(store: Store, sport: number): object[] {
  const scores = new Map<number, number>();
  for (const { by } of eventsIn(store, sport)) scores.set(by, (scores.get(by) ?? 0) + 10);
  return accounts(store)
    .filter(({ user }) => scores.has(user.userAccountId))
    .map((account) => ({
      ...personRecord(account),
      portraitSource: account.user['portraitSrc'],
      score: scores.get(account.user.userAccountId) ?? 0,
    }))
    .sort((one, other) => other.score - one.score)
    .slice(0, 10);
}

export const activityActions: Actions = {
  'drills/Interactions/GeneralNotifications.do': json((request) => {
    const before = numberField(request, 'before') || Infinity;
    return { notifications: page(request.store, sportsIn(request), before) };
  }),
  'drills/Interactions/FollowingNotifications.do': json((request) => {
    const { account, store } = request;
    const people = [...account.following, ...teamIds(store, account)];
    const before = numberField(request, 'before') || Infinity;
    return { notifications: page(store, sportsIn(request), before, people) };
  }),
  'drills/TopCoaches.do': json((request) => ({
    topCoaches: topCoaches(request.store, numberField(request, 'sportCodeId')),
  })),
};

/**
 * Netball has a fresh file, Football an outdated one, and all other sports have none, so that each
 * case can be tried.
 */
export const prebuiltActivity: PrebuiltFiles = {
  'cachedNotifications/*': ({ store }, [name]) => {
    const sport = Number(/^general_(\d+)\.html$/.exec(name)?.[1]);
    if (sport !== 1002 && sport !== 1011) return undefined;
    const cachedTimestamp = Date.now() - (sport === 1002 ? 60_000 : 3_600_000);
    return { cachedTimestamp, notifications: page(store, [sport], Infinity) };
  },
};
