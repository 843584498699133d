import type { PlanComment, PlanRating } from './plan-rating.ts';

/** Stars for each plan of a sport, newest plan first. Further plans start again at the top. */
const STARS = [
  [5, 5, 4, 5, 4, 4, 5, 3, 5, 4, 5, 4],
  [5, 5, 4],
  [5, 4, 3, 3, 3],
  [5, 4, 4, 4, 5],
  [3, 3, 3],
  [5, 5, 5, 4, 5, 4],
  [2, 3],
  [],
  [4, 5, 4, 4],
  [5, 4, 5, 3, 5, 4, 4],
  [4, 4, 3],
  [5],
  [5, 3, 4, 4, 5, 5, 4, 4],
];

/** Accounts that rate plans, the most active first. */
const RATERS = [4111, 4116, 4102, 4118, 4113, 4104, 4117, 4112, 4115, 4114, 4107, 4109];

export const starsOf = (index: number): number[] => STARS[index % STARS.length];

/** Hockey plans that the main sample coach has rated. */
const RATED_BY_COACH = [100_103, 100_104, 100_108];

/** Comments on the first hockey plan. Plans of other sports have only stars. */
const WORDS = [
  'Ran it as written with fourteen girls. The over-the-top ball needs a cone at first, then they find the space by themselves.',
  'The middle part is worth the whole hour. We did it twice.',
  'Good for a Monday. I cut the last game to ten minutes, the lights go out at nine here.',
  'Easy to set up alone. I had three colours of bibs and needed four.',
  'My defenders asked what took me so long.',
  'Solid plan. Younger ones need more room, add five metres on each side.',
  'Worked in the hall as well, with a softer ball.',
  'Too much standing in the second drill with more than sixteen players. Split them.',
  'Printed it, laminated it, it lives in my bag now.',
  'The coaching points are short enough to shout. Thank you for that.',
  'Third time this season, and they still count the passes aloud.',
  'Nice flow from one drill to the next. I missed a word about the goalkeeper.',
];

/** One comment for each of the hockey plans after the first. */
const FURTHER_WORDS = [
  'We play on half a pitch and it still fits.',
  'The goal of the evening is one sentence. More of this, please.',
  'Swapped the first two parts. Better for cold legs.',
  'My under-tens asked for the same evening again.',
  'Two of the drills were too hard for us, the last game saved the hour.',
  'Needs more balls than it says. We had twelve and waited a lot.',
];

/** Replies to comments on the first plan: index of the comment, author and text. */
const REPLIES: [to: number, userAccountId: number, text: string, isDeleted?: boolean][] = [
  [0, 4107, 'A cone is a good idea, I have put it into the plan.'],
  [0, 4101, 'We used a bucket. Same thing, more laughter.'],
  [3, 4111, 'Roll up one sleeve, that is a colour too.'],
  [7, 4107, 'Buy my boots, half price, link in my profile!', true],
  [7, 4107, 'True. Two groups from sixteen on.'],
];

/** Returns the comment with the rating at place `at` of a hockey plan, if there is one. */
function wordsOn(index: number, at: number): string | undefined {
  if (!index) return WORDS[at];
  return at === 1 ? FURTHER_WORDS[index - 1] : undefined;
}

const HOUR = 3_600_000;

/** Returns the ratings of a library plan, by its index in the sport's list. */
export function sampleRatingsOf(
  sessionEntityId: number,
  index: number,
  isHockey: boolean,
  newId: () => number,
): PlanRating[] {
  const now = Date.now();
  return starsOf(index).map((rating, at) => {
    const made = now - ((index * 7 + 1) * 24 - at * 5) * HOUR;
    const isOwn = at === 0 && RATED_BY_COACH.includes(sessionEntityId);
    const userAccountId = isOwn ? 4101 : RATERS[(at + index) % RATERS.length];
    const own = isHockey && wordsOn(index, at);
    const say = (author: number, comment: string, isDeleted = false): PlanComment => ({
      commentId: newId(),
      userAccountId: author,
      comment,
      made,
      deletorDate: isDeleted ? '02/12/2026' : '',
    });
    const root = own ? [say(userAccountId, own)] : [];
    const replies = isHockey && index === 0 ? REPLIES.filter(([to]) => to === at) : [];
    return {
      sessionRatingId: newId(),
      sessionEntityId,
      userAccountId,
      rating,
      made,
      rootCommentId: root[0]?.commentId ?? -1,
      comments: [
        ...root,
        ...replies.map(([, author, text, isDeleted]) => say(author, text, isDeleted)),
      ],
    };
  });
}
