/*
 * Wraps the actions for published plans in a server section.
 */
import type { ServerSection } from '../section.ts';
import { publishedPlanActions } from './plans-actions.ts';

export const plansSection: ServerSection = { actions: publishedPlanActions };
