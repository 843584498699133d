/*
 * Turns the user's marked items into the groups of the favourites page. Drills and sketches are
 * split by two times into favourites and rated ones, while watched answers appear only among the
 * favourites and plans only among the rated items. favouriteGroups joins each list with the fixed
 * settings of its kind, and adds the key, label, empty state and tutorial. No state is kept
 * between calls, so new data needs a new call.
 */
import type { AnswerThread } from '../answers/answer-thread';
import type { FavouriteLists, Rated } from '../item/favourites/user-favourites';
import type { FilterChoice } from '../viewer/result-section/result-filter.component';
import type { FeatureTab, ResultSection } from '../viewer/result-section/result-section';

/** The two parts of the page. */
export type Part = 'favourites' | 'rated';
export type Kind = 'drills' | 'sketches' | 'answers' | 'sessions';

/** Items of one kind in one part of the page. */
export interface FavouriteGroup extends ResultSection<object>, FilterChoice<string> {
  part: Part;
  kind: Kind;
  /** Kind of slide in which the viewer shows the items. */
  contentType: 'DRILL' | 'SKETCH' | 'SESSION' | 'QUESTION';
}

/** Splits items into favourites and rated ones, the latest first. An item can be both. */
export function partitioned<T>(items: readonly Rated<T>[] = []): Record<Part, Rated<T>[]> {
  const marked = (mark: 'favouriteTimestamp' | 'ratingDateTimestamp') => {
    const timeOf = ({ userRating }: Rated<T>) => Number(userRating?.[mark] ?? -1);
    // The filter creates a new array, so the sort, which works in place, leaves the caller's list
    // in its order.
    return items.filter((one) => timeOf(one) > 0).sort((a, b) => timeOf(b) - timeOf(a));
  };
  return { favourites: marked('favouriteTimestamp'), rated: marked('ratingDateTimestamp') };
}

type Texts = (key: string) => string;

/**
 * Settings that depend only on the kind. Apart from the heading and the tutorial they are copied
 * into the group unchanged, so a field added here ends up there as well.
 */
interface Form {
  contentType: FavouriteGroup['contentType'];
  heading: string;
  viewAllAbove: number;
  first: number;
  cardWidth: number;
  feature: FeatureTab;
  /**
   * Keys of the title and text, and name of the picture, that are shown while there are no items.
   */
  tutorial: Partial<Record<Part, [title: string, text: string, picture: string]>>;
}

/**
 * Plans have no tutorial, and answers have none for the rated part. The group's tutorial is
 * undefined in these cases.
 */
const FORMS: Record<Kind, Form> = {
  drills: {
    contentType: 'DRILL',
    heading: 'search.drill.title',
    viewAllAbove: 4,
    first: 8,
    cardWidth: 178,
    feature: 'drills',
    tutorial: {
      favourites: ['storeDrills', 'addDrills', 'favourite-tutorial'],
      rated: ['storeDrills', 'rateDrills', 'rated-tutorial'],
    },
  },
  sketches: {
    contentType: 'SKETCH',
    heading: 'search.community.title',
    viewAllAbove: 5,
    first: 8,
    cardWidth: 178,
    feature: 'community',
    tutorial: {
      favourites: ['storeSketches', 'addSketches', 'favourite-tutorial'],
      rated: ['storeSketches', 'rateSketches', 'rated-tutorial'],
    },
  },
  answers: {
    contentType: 'QUESTION',
    heading: 'favourites.watchedAnswers',
    viewAllAbove: 3,
    first: 5,
    cardWidth: 288,
    feature: 'answers',
    tutorial: { favourites: ['storeQuestions', 'addQuestions', 'answer-tutorial'] },
  },
  sessions: {
    contentType: 'SESSION',
    heading: 'search.session.title',
    viewAllAbove: 2,
    first: 5,
    cardWidth: 218,
    feature: 'plans',
    tutorial: {},
  },
};

export interface Marked {
  /** Undefined until they have loaded. */
  lists: FavouriteLists | undefined;
  watchedAnswers: readonly AnswerThread[];
  /** Whether some of the watched answers are still missing. */
  isLoadingAnswers: boolean;
  /** Whether the sport has no drills library. */
  noDrills: boolean;
  isMobile: boolean;
}

/** Returns all groups of the page, in the order shown. */
export function favouriteGroups(marked: Marked, texts: Texts): FavouriteGroup[] {
  // The default lets the groups be built before the lists have loaded. Use marked.lists, not this
  // variable, to tell missing lists from empty ones.
  const { lists = {}, watchedAnswers, isLoadingAnswers, noDrills, isMobile } = marked;
  const drills = partitioned(lists.drills);
  const sketches = partitioned(lists.chalkboards);
  // Plans don't go through partitioned, so they keep the order in which they came.
  const sessions = (lists.sessions ?? []) as object[];
  const group = (part: Part, kind: Kind, items: readonly object[]): FavouriteGroup => {
    // The heading and the tutorial hold keys that must be translated first; the rest can be copied
    // as it is.
    const { tutorial, heading, ...form } = FORMS[kind];
    const [title, text, picture] = tutorial[part] ?? [];
    const name = kind === 'answers' ? 'watchedAnswers' : kind;
    const label = part === 'favourites' ? texts(`favourites.${name}`) : LABELS[kind];
    // Answers are loaded separately from the lists, so they have their own condition. If three
    // rated drills have loaded and the answers haven't, the labels are "Drills (3)" and the name
    // of the answers without a number, since a 0 would be wrong.
    const isCounted = kind === 'answers' ? !isLoadingAnswers : !!marked.lists;
    // The key, such as "rated drills", identifies a group across calls, because a part and a kind
    // occur together at most once in the result.
    return {
      ...form,
      part,
      kind,
      items,
      key: `${part} ${kind}`,
      isEmpty: !items.length,
      heading: texts(heading).toUpperCase(),
      label: isCounted ? `${label} (${items.length})` : label,
      tutorial: title
        ? {
            title: texts(`favourites.${title}`),
            text: texts(`favourites.${text}`),
            picture: pictureOf(picture ?? '', isMobile),
          }
        : undefined,
    };
  };
  // Empty groups stay in the list, so that their tutorials can be shown. Plans have none, and are
  // left out until there are some.
  return [
    ...(noDrills ? [] : [group('favourites', 'drills', drills.favourites)]),
    group('favourites', 'sketches', sketches.favourites),
    group('favourites', 'answers', watchedAnswers),
    ...(noDrills ? [] : [group('rated', 'drills', drills.rated)]),
    group('rated', 'sketches', sketches.rated),
    ...(sessions.length ? [group('rated', 'sessions', sessions)] : []),
  ];
}

/**
 * Labels for the rated part only; those of the favourites are translated.
 */
const LABELS: Record<Kind, string> = {
  drills: 'Drills',
  sketches: 'Sketches',
  answers: 'Answers',
  sessions: 'Sessions',
};

function pictureOf(name: string, isMobile: boolean): string {
  // Only the answers have a picture with its own name for wide screens: "answer-tutorial" becomes
  // answer-tutorial-desktop.svg or answer-tutorial-mobile.svg, but "rated-tutorial" becomes
  // rated-tutorial.svg or rated-tutorial-mobile.svg.
  const wide = name === 'answer-tutorial' ? `${name}-desktop` : name;
  return `./assets/gfx/favourites/${isMobile ? `${name}-mobile` : wide}.svg`;
}
