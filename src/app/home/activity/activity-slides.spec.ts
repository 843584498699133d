/*
 * Checks that a record without a slide is skipped and that its question's address is built from
 * the answer's ids.
 */
import { expect, it } from 'vitest';
import type { InteractionNotification } from '../../item/notification/interaction-notification';
import { questionOf, slidesOf } from './activity-slides';

const record = (contentType: string, more: Partial<InteractionNotification>) =>
  ({ contentType, ...more }) as InteractionNotification;

it('a comment on an answer has no slide, but leads to its question', () => {
  const practice = { pageHref: 'drills/Hockey/a/b-1.jsp' };
  const drill = record('Practice', { practice });
  const comment = record('ForumMessage', { answer: { threadId: 7, forumMessageId: 9 } });
  // Two records give one slide, so the drill, second in the list, becomes slide 0. `not` points
  // back to its record.
  expect(slidesOf([comment, drill])).toEqual([
    { contentType: 'DRILL', content: practice, not: drill },
  ]);
  expect(questionOf(comment)).toBe('/app/answers/open/7?message=9');
});
