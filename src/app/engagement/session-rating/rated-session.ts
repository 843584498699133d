import { truncate } from '../../core/general-utils.service';
import type { PicturedPlan } from '../../ui/plan-picture';

/** A plan that the coach has used and not rated yet. */
export type RatedSession = PicturedPlan & {
  sessionEntityId: number;
  title: string;
  /** May hold markup. */
  shortStory?: string;
};

const BLOCK = /<(?=\/?(?:br|div|h\d|li|ol|p|ul)\b)/gi;

/** A story's first characters as plain text: a cut inside of markup would swallow the dots. */
export function storyStart(markup: string | undefined, limit: number): string {
  const page = new DOMParser().parseFromString((markup ?? '').replace(BLOCK, ' <'), 'text/html');
  return truncate(page.body.textContent?.replace(/\s+/g, ' ').trim(), limit);
}
