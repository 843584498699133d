/*
 * Lets other sections get the create service through a dynamic import.
 */
import type { Section } from '../section';

export const createSection: Section = {
  services: { create: () => import('./create.service').then((m) => m.CreateService) },
};
