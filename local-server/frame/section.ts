import type { ServerSection } from '../section.ts';
import { frameActions } from './frame-actions.ts';
import { pictureActions } from './pictures.ts';

export const frameSection: ServerSection = { actions: { ...frameActions, ...pictureActions } };
