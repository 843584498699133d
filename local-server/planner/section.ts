/*
 * Joins the planner's prebuilt files and actions into one section. If two groups shared an action
 * name, the later would win.
 */
import type { ServerSection } from '../section.ts';
import { plannerActions } from './planner-actions.ts';
import { publishingActions } from './publishing.ts';
import { prebuiltPlans } from './read-plan.ts';
import { templateActions } from './template-list.ts';

export const plannerSection: ServerSection = {
  prebuilt: prebuiltPlans,
  actions: { ...plannerActions, ...publishingActions, ...templateActions },
};
