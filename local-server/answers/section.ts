/*
 * Merges the four groups of answers actions into one table; where two share a key, the later group
 * wins.
 */
import type { ServerSection } from '../section.ts';
import { moderationActions } from './moderation.ts';
import { readingActions } from './reading.ts';
import { tendingActions } from './tending.ts';
import { writingActions } from './writing.ts';

export const answersSection: ServerSection = {
  actions: { ...readingActions, ...writingActions, ...tendingActions, ...moderationActions },
};
