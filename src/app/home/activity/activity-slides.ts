import type { InteractionNotification } from '../../item/notification/interaction-notification';
import type { ContentItem } from '../../viewer/content-item';

type Slide = [kind: string, content: (record: InteractionNotification) => unknown];

const SLIDES: Record<string, Slide> = {
  CustomPractice: ['SKETCH', ({ chalkBoard }) => chalkBoard],
  Practice: ['DRILL', ({ practice }) => practice],
  Following: ['USER', ({ userAccount }) => userAccount],
  Thread: ['QUESTION', ({ question }) => question],
  SessionEntity: ['SESSION', ({ session }) => session],
};

/**
 * Returns the viewer's slides: the item of each record, with the record above it. Other records,
 * such as comments on answers, have no slide.
 */
export const slidesOf = (records: readonly InteractionNotification[]): ContentItem[] =>
  records.flatMap((not) => {
    const slide = SLIDES[not.contentType];
    return slide ? [{ contentType: slide[0], content: slide[1](not), not }] : [];
  });

/** Returns the address of the question that a comment on an answer belongs to. */
export function questionOf({ answer }: InteractionNotification): string | undefined {
  if (!answer?.threadId) return undefined;
  const message = answer.forumMessageId ? `?message=${answer.forumMessageId}` : '';
  return `/app/answers/open/${answer.threadId}${message}`;
}
