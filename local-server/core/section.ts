import type { ServerSection } from '../section.ts';
import { liveActions } from './live.ts';
import { mailActions } from './mail.ts';
import { outsidePages } from './outside-pages.ts';
import { settingsActions } from './settings.ts';
import { sportActions } from './sports.ts';

export const coreSection: ServerSection = {
  actions: { ...liveActions, ...mailActions, ...outsidePages, ...settingsActions, ...sportActions },
};
