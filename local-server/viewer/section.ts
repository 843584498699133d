import type { ServerSection } from '../section.ts';
import { viewerActions } from './viewer-actions.ts';

export const viewerSection: ServerSection = { actions: viewerActions };
