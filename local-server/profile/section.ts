import type { ServerSection } from '../section.ts';
import { groupActions } from './group-actions.ts';
import { profileActions } from './profile-actions.ts';

export const profileSection: ServerSection = { actions: { ...profileActions, ...groupActions } };
