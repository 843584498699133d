import type { ServerSection } from '../section.ts';
import { drillActions, prebuiltDrillFiles } from './drill-actions.ts';
import { ratingActions } from './rating-actions.ts';

export const drillsSection: ServerSection = {
  actions: { ...drillActions, ...ratingActions },
  prebuilt: prebuiltDrillFiles,
};
