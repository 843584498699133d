import type { ServerSection } from '../section.ts';
import { plannerActions } from './planner-actions.ts';
import { templateActions } from './template-list.ts';
import { prebuiltPlans } from './read-plan.ts';
import { publishingActions } from './publishing.ts';

export const plannerSection: ServerSection = {
  prebuilt: prebuiltPlans,
  actions: { ...plannerActions, ...publishingActions, ...templateActions },
};
