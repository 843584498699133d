import { truncate } from '../../core/general-utils.service';
import type { PicturedPlan } from '../../ui/plan-picture';

/** A plan that the coach has used but not rated. */
export type RatedSession = PicturedPlan & {
  sessionEntityId: number;
  title: string;
  /** May hold markup. */
  shortStory?: string;
};

const BLOCK = /<(?=\/?(?:br|div|h\d|li|ol|p|ul)\b)/gi;

/**
 * Returns the beginning of a story as plain text. Markup is removed first, because a cut inside a
 * tag would hide the dots at the end.
 */
export function storyStart(markup: string | undefined, limit: number): string {
  const page = new DOMParser().parseFromString((markup ?? '').replace(BLOCK, ' <'), 'text/html');
  return truncate(page.body.textContent?.replace(/\s+/g, ' ').trim(), limit);
}
