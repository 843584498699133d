import type { Section } from '../section';

export const clipboardSection: Section = {
  pages: {
    clipboard: () => import('./panel/clipboard.component').then((m) => m.ClipboardComponent),
  },
  services: {
    clipboard: () => import('./clipboard.service').then((m) => m.ClipboardService),
  },
  item: {
    addTargets: { clipboard: () => import('./clipboard-target').then((m) => m.ClipboardTarget) },
  },
};
