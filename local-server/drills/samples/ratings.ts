/*
 * Makes up the ratings, comments and favourites that belong to the sample drills and drawings.
 * Hand-written tables, looked up by title, supply the words and the coach's choices; the other
 * stars and the ages in days come from a number generator seeded with ids, so they repeat from run
 * to run. `sampleRatings` goes through all drills, adds the opinions of others and then the
 * coach's own, and ends with the drawings. Ratings and comments take their ids from one shared
 * counter, so the order of creation decides the ids.
 */
import { sampleSketches } from '../../sketches/samples.ts';
import type { Comment, RatedKind, Rating } from '../rating.ts';
import { sampleDrills } from './index.ts';
import type { SampleDrill } from './sample-drill.ts';

/**
 * The author comes first because `say` unpacks the pair by position. In the table below, one title
 * may have several entries, and each becomes a thread of its own: 'Give and Go into the Circle'
 * has three. Titles that match no drill are silently ignored.
 */
type Words = [authorId: number, text: string];

/** Comments on drills, by the drill's title: the comment first, then its replies. */
const comments: [title: string, ...words: Words[]][] = [
  [
    'Give and Go into the Circle',
    [
      4102,
      'Ran this with my under-14s. Put the defender on a towel at first, then they dare to pass early.',
    ],
    [4111, 'A towel! I use a hoop, same idea.'],
    [4101, 'Works. After ten minutes I took the hoop away and nobody noticed.'],
  ],
  [
    'Give and Go into the Circle',
    [
      4116,
      'We play it from the left as well. The return pass on the reverse is a different drill altogether.',
    ],
  ],
  ['Give and Go into the Circle', [4114, 'Simple, and they beg for it every week.']],
  [
    'Four-Corner Push Passing',
    [4118, 'Twelve metres was too far for beginners. Eight is plenty.'],
    [4102, 'Same here. I go out a step whenever they manage ten passes.'],
  ],
  [
    'Third Player Run',
    [
      4113,
      'It took two sessions until C stopped starting too early. Then we scored with it on Saturday.',
    ],
  ],
  ['Gates Race', [4111, 'Best warm-up we have. Sixteen kids, no queue, lots of noise.']],
  [
    'Five Against Two',
    [4116, 'Ten metres is tight on a wet pitch. Twelve, and the ball keeps moving.'],
  ],
  [
    'Over the Press',
    [
      4104,
      'Please practise the throw without anybody in front first. A ball at head height is no fun.',
    ],
    [4116, 'Agreed. We do ten minutes in pairs before we put people in the way.'],
  ],
  [
    'Square or Through?',
    [4112, 'I stole this for netball with a bounce pass. The decision is the same.'],
  ],
  [
    'Quick Release from the Top',
    [4102, 'Thirty seconds feel like five minutes to the shooter. Keep the rests honest.'],
  ],
  [
    'Rebound Alley',
    [4117, 'My goalkeeper asked for it again. That has never happened before.'],
    [4101, 'Ours too. She likes that she may clear as hard as she wants.'],
  ],
  ['Two Against One Recovery', [4111, 'Eight seconds is right. With ten the attack always wins.']],
  [
    'Slip Left',
    [
      4116,
      'Whispering the call is the detail that makes it work. Ours shouted it for a whole season.',
    ],
  ],
  [
    'First Runner, Second Runner',
    [4118, 'Needs masks for everybody, so borrow some before you plan it.'],
    [4104, 'Good point. No mask, no runner.'],
  ],
  [
    'Catch, Turn and Shoot',
    [4112, 'Count to three aloud. They learn how long three seconds really are.'],
    [4102, 'And how short, when the defender is tall.'],
  ],
  [
    'Split the Centre Pass',
    [4112, 'The one-second wait! I have explained it for years, this shows it.'],
  ],
  [
    'Pick and Roll, Three Answers',
    [4115, 'Start without defenders, or they learn the moves and not the reading.'],
  ],
  ['Three-Player Weave', [4115, 'Twelve in two minutes is hard for us. Nine, and we were proud.']],
  [
    'Hands along the Line',
    [4113, 'The 2 m depth is the key. Ours stood flat and every second pass went forward.'],
  ],
  [
    'Tackle from the Knees',
    [
      4113,
      'We do five minutes of this in every session until October. Not one head on the wrong side since.',
    ],
    [4114, 'How old are they?'],
    [4113, 'Nine to eleven.'],
  ],
  ['Find the Third Player', [4117, 'Two groups, two goals, otherwise they stand too long.']],
  [
    'Slalom with the Ball',
    [4117, 'Left foot only was the surprise of the evening. For me as well.'],
  ],
  ['Attack the Stumps', [4118, 'Direct hits went from one to four in ten within three weeks.']],
  ['Cross-Court to Twenty', [4114, 'We got to nineteen twice. Nineteen!']],
  ['003 Catch-Up', [4111, 'Fins help for the first two lengths, then take them off.']],
];

/** Drills that the main sample coach has rated or added to the favourites. */
const coachRatings: Record<string, { stars: number; isFavourite: boolean }> = {
  'Around the Clock': { stars: 0, isFavourite: true },
  'Lead and Lay Off': { stars: 4, isFavourite: true },
  'Rebound Alley': { stars: 5, isFavourite: false },
  'Over the Press': { stars: 0, isFavourite: true },
  'Left, Right, Gone': { stars: 3, isFavourite: false },
  'Square or Through?': { stars: 4, isFavourite: false },
  'Zig-Zag under Pressure': { stars: 5, isFavourite: false },
  'On the Half-Turn': { stars: 0, isFavourite: true },
  'First Touch Away': { stars: 0, isFavourite: true },
  'The Y': { stars: 0, isFavourite: true },
  'Four Bumpers': { stars: 0, isFavourite: true },
  'Quick Free Hit': { stars: 0, isFavourite: true },
  'Channel and Tackle': { stars: 0, isFavourite: true },
  'Slip Left': { stars: 0, isFavourite: true },
  'Wide, Cross, Three Runs': { stars: 0, isFavourite: true },
};

/** Drawings of others that the coach has added to the favourites, with the coach's stars. */
const coachDrawings: Record<string, number> = {
  'Passing gates for ten': 0,
  'Diamond with a spare player': 5,
  'Outlet after a save': 0,
  'Three colours': 0,
  'Keeper: two balls, one save': 0,
  'Corner with a dummy': 0,
};

/** Accounts that rate drills, the most active first. */
const RATERS = [4102, 4111, 4116, 4118, 4113, 4104, 4117, 4112, 4115, 4114];
/**
 * In milliseconds, like `Date.now()`, so that whole days can be subtracted from it.
 */
const DAY = 86_400_000;

/** Returns a pseudorandom number below `limit`, always the same one for a seed. */
const mixed = (seed: number, limit: number) => (Math.imul(seed, 0x9e3779b1) >>> 12) % limit;

/** Makes up the stars of a drill without given ones. */
function madeUpStars({ practiceVariantId: id, featured }: SampleDrill): number[] {
  // `mixed` keeps the upper 20 bits of a 32-bit product; `>>>` makes them non-negative, so the
  // remainder runs from 0 to `limit - 1`. Seed 1 gives 648055, and with limit 9 that is 1.
  // Featured drills thus get 6 to 10 stars, no more than there are `RATERS`, and others 0 to 8.
  const count = featured ? 6 + mixed(id, 5) : mixed(id, 9);
  return Array.from({ length: count }, (_, index) => {
    // One in five consecutive stars is a 4: with an id ending in 2, those at index 3 and 8. For
    // other drills the factor 31 keeps the seeds of neighbouring ids apart, as the index stays
    // below 8.
    if (featured) return (index + id) % 5 ? 5 : 4;
    return [5, 4, 4, 5, 3, 4, 5, 4][mixed(id * 31 + index, 8)];
  });
}

/**
 * Every call starts the counter afresh and builds new objects. Ages are counted back from one
 * `now`, so the dates move along with the day of the call.
 */
export function sampleRatings(): Rating[] {
  let lastId = 600_000;
  const now = Date.now();

  const say = ([userAccountId, comment]: Words, made: number, rootCommentId?: number): Comment => {
    // Taken first, because a comment that opens a thread names itself as its root.
    const commentId = ++lastId;
    return {
      commentId,
      rootCommentId: rootCommentId ?? commentId,
      userAccountId,
      comment,
      made,
      deletorDate: '',
      flaggedAdvertisement: false,
      flaggedInappropriate: false,
      flaggedDuplicate: false,
      replies: [],
    };
  };
  const thread = ([first, ...replies]: Words[], made: number): Comment => {
    const comment = say(first, made);
    // The first comment must exist by now, since replies carry its id. They follow at steps of two
    // hours: the first after two, the second after four.
    comment.replies = replies.map((words, index) =>
      say(words, made + (index + 1) * 7_200_000, comment.commentId),
    );
    return comment;
  };

  /**
   * Returns the ratings of a drill. Users with a comment come first and give at least four stars.
   */
  const opinions = (drill: SampleDrill): Rating[] => {
    const { practiceVariantId: itemId, title } = drill;
    const threads = comments.filter(([of]) => of === title).map(([, ...words]) => words);
    // Authors lead so that `threads[index]` belongs to the person at the same index; the set
    // removes them from the raters behind. This holds only while the threads of one drill have
    // different first authors.
    const people = [...new Set([...threads.map(([[author]]) => author), ...RATERS])];
    const stars = drill.stars ?? madeUpStars(drill);
    // Taking the larger length keeps every thread, even when fewer stars were made up.
    return people.slice(0, Math.max(stars.length, threads.length)).map((userAccountId, index) => {
      const made = now - (1 + mixed(itemId + index, 300)) * DAY;
      const words = threads[index];
      // The fallback 0 covers a thread beyond the made-up stars and is raised to 4. Index 0, 3, 6
      // and 9 also become favourites. Without words the spread adds no `comment` key.
      return {
        practiceVariantRatingId: ++lastId,
        kind: 'drill',
        itemId,
        userAccountId,
        rating: words && !drill.stars ? Math.max(4, stars[index] ?? 0) : stars[index],
        ratingDateTimestamp: made,
        favouriteTimestamp: index % 3 ? -1 : made,
        ...(words && { comment: thread(words, made) }),
      };
    });
  };
  // Account 4101 is not among `RATERS`, so its ratings don't double theirs. Zero stars mean a
  // favourite without a rating, hence the date -1.
  const own = (kind: RatedKind, itemId: number, stars: number, isFavourite: boolean): Rating => {
    const made = now - (1 + mixed(itemId, 40)) * DAY;
    return {
      practiceVariantRatingId: ++lastId,
      kind,
      itemId,
      userAccountId: 4101,
      rating: stars,
      ratingDateTimestamp: stars ? made : -1,
      favouriteTimestamp: isFavourite ? made : -1,
    };
  };
  const ownOpinion = ({ practiceVariantId, title }: SampleDrill): Rating[] => {
    const { stars, isFavourite } = coachRatings[title] ?? {};
    // Compares with `undefined` because 0 stars is a valid entry.
    return stars === undefined ? [] : [own('drill', practiceVariantId, stars, !!isFavourite)];
  };
  // Tests for the key, not the value, since most drawings have 0 stars.
  const drawings = sampleSketches().filter(({ title }) => title in coachDrawings);
  return [
    ...sampleDrills().flatMap((drill) => [...opinions(drill), ...ownOpinion(drill)]),
    ...drawings.map(({ customPracticeId, title }) =>
      own('sketch', customPracticeId, coachDrawings[title], true),
    ),
  ];
}
