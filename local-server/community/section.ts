import type { ServerSection } from '../section.ts';
import { communityActions, communityFiles } from './community.ts';

export const communitySection: ServerSection = {
  actions: communityActions,
  prebuilt: communityFiles,
};
