import type { ServerSection } from '../section.ts';
import { animatorActions } from './actions.ts';

export const animatorSection: ServerSection = { actions: animatorActions };
