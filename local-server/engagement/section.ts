import type { ServerSection } from '../section.ts';
import { developerActions } from './developer.ts';
import { reelActions } from './reels.ts';

export const engagementSection: ServerSection = {
  actions: { ...reelActions, ...developerActions },
};
