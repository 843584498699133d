import { json, numberField, type Actions, type SignedInRequest, text } from '../action.ts';
import { threadRecord, threads } from '../answers/answers.ts';
import { interactions } from '../core/interactions.ts';
import { drawingCategories, drillsOf, toFeedRecord, sportByCode } from '../drills/library.ts';
import { isStaff } from '../person.ts';
import { publishedOf } from '../plans/published-plans.ts';
import { personById } from '../samples/accounts.ts';
import { isListed, sketches, sketchRecord } from '../sketches/sketch.ts';
import { collection, type Store } from '../store.ts';

/**
 * A user's interaction with an item of the trending feed, or its removal by staff. The item itself
 * is stored by its section.
 */
interface Interest {
  sportCodeId: number;
  contentId: number;
  contentType: string;
  /** Epoch ms. */
  at: number;
  removed?: boolean;
}
const interests = collection<Interest>('feedInterests', () => []);

interface FeedItem {
  rankingScore: number;
  latestInteractionTime: number;
  contentId: number;
  contentType: string;
  content: object;
}

/** Number of items of each kind in a feed. */
const EACH = 6;
/** Largest number of items in a feed, which would otherwise grow with every interaction. */
const MOST = 100;

const kinds: Record<string, (request: SignedInRequest, sport: number) => [number, object][]> = {
  DRILL: ({ store }, sport) =>
    drillsOf(store, sport)
      .map((drill): [number, ReturnType<typeof toFeedRecord>] => [
        drill.practiceVariantId,
        toFeedRecord(store, drill),
      ])
      .sort(([, one], [, other]) => other.rating - one.rating),
  COMMUNITY_DRILL: (request, sport) => {
    const { store } = request;
    const found = sportByCode(request, sport);
    const named = found ? drawingCategories(store, found) : [];
    return sketches(store)
      .filter((sketch) => isListed(sketch) && sketch.sportCodeId === sport)
      .sort((one, other) => other.created - one.created)
      .map((sketch) => {
        const category = named.find((one) => one.sportCategoryId === sketch.sportCategoryId);
        const { created, customPracticeId } = sketch;
        return [customPracticeId, { ...sketchRecord(store, sketch), ...category, created }];
      });
  },
  QUESTION: ({ store }, sport) =>
    threads(store)
      .filter(({ sportCodeId }) => sportCodeId === sport)
      .map((thread) => [thread.threadId, questionOf(store, thread)]),
  SESSION: ({ store }, sport) =>
    publishedOf(store, sport).map((plan) => [Number(plan['sessionEntityId']), plan]),
};

/** Returns a thread with its latest answer. */
function questionOf(store: Store, thread: ReturnType<typeof threads>[number]): object {
  const answer = thread.answers.at(-1);
  return {
    ...threadRecord(store, thread),
    dateAdded: thread.question.posted,
    ...(answer && {
      answer: { message: answer.message, datePosted: answer.posted },
      answerUser: personById(store, answer.authorId),
    }),
  };
}

/**
 * Returns a sport's feed. Items that users interacted with recently come first. Then the kinds
 * alternate, each with its best items first.
 */
function feedOf(request: SignedInRequest): FeedItem[] {
  const sport = numberField(request, 'scId');
  const known = interests(request.store).filter(({ sportCodeId }) => sportCodeId === sport);
  const find = (type: string, id: number) =>
    known.findLast(({ contentId, contentType }) => contentId === id && contentType === type);
  const added = interactions(request.store).filter(({ sportCodeId }) => sportCodeId === sport);
  return Object.entries(kinds)
    .flatMap(([contentType, read], kind) => {
      const lately = (id: number) =>
        added.findLastIndex((one) => one.contentType === contentType && one.contentId === id);
      return read(request, sport)
        .filter(([id]) => !known.some((one) => one.removed && isItem(one, contentType, id)))
        .filter(([id], index) => index < EACH || lately(id) >= 0)
        .map(([contentId, content], index) => ({
          rankingScore: lately(contentId) < 0 ? 1000 - index * 10 - kind : 1001 + lately(contentId),
          latestInteractionTime: find(contentType, contentId)?.at ?? 0,
          contentId,
          contentType,
          content,
        }));
    })
    .sort((one, other) => other.rankingScore - one.rankingScore)
    .slice(0, MOST);
}

const isItem = (one: Interest, contentType: string, contentId: number) =>
  one.contentType === contentType && one.contentId === contentId;

function remember(request: SignedInRequest, removed = false): void {
  interests(request.store).push({
    sportCodeId: numberField(request, 'sportCodeId'),
    contentId: numberField(request, 'contentId'),
    contentType: request.fields.get('contentType') ?? '',
    at: Date.now(),
    ...(removed && { removed }),
  });
}

export const feedActions: Actions = {
  'drills/TrendingContent.do': json((request) =>
    sportByCode(request, numberField(request, 'scId')) ? feedOf(request) : [],
  ),
  'drills/Trending/RecordUserInteraction.do': text((request) => {
    remember(request);
    return 'success';
  }),
  'drills/Trending/RemoveContent.do': text((request) => {
    if (!isStaff(request.person)) return 'error';
    remember(request, true);
    return 'success';
  }),
};
