import type { ServerSection } from '../section.ts';
import { folderActions } from './actions.ts';

export const foldersSection: ServerSection = { actions: folderActions };
