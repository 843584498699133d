import type { ServerSection } from '../section.ts';
import { sketchActions } from './actions.ts';

export const sketchesSection: ServerSection = { actions: sketchActions };
