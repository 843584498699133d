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

/** Returns the viewer's slides: the item of each record, with the record above it. */
export const slidesOf = (records: readonly InteractionNotification[]): ContentItem[] =>
  records.map((not) => {
    const slide = SLIDES[not.contentType];
    return slide
      ? { contentType: slide[0], content: slide[1](not), not }
      : { contentType: 'SOMETHING ELSE', not };
  });
