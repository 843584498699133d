import type { ServerSection } from '../section.ts';
import { profileActions } from './profile-actions.ts';

export const profileSection: ServerSection = { actions: profileActions };
