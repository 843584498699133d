import type { ServerSection } from '../section.ts';
import { plannerActions } from './planner-actions.ts';

export const plannerSection: ServerSection = { actions: plannerActions };
