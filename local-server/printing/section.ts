import type { ServerSection } from '../section.ts';
import { printingActions } from './printing-actions.ts';

export const printingSection: ServerSection = { actions: printingActions };
