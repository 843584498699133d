import type { ServerSection } from '../section.ts';
import { activityActions, prebuiltActivity } from './activity.ts';
import { feedActions } from './feed.ts';
import { hubPictures } from './hub-pictures.ts';
import { partnerPictures } from './partner-pictures.ts';
import { teamActions } from './team-actions.ts';

export const homeSection: ServerSection = {
  actions: {
    ...activityActions,
    ...feedActions,
    ...hubPictures,
    ...partnerPictures,
    ...teamActions,
  },
  prebuilt: prebuiltActivity,
};
