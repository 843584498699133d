/*
 * Declares the two printing routes. Each loads its component on the first visit, which keeps it
 * out of the initial bundle.
 */
import type { Section } from '../section';

export const printingSection: Section = {
  routes: [
    {
      path: 'printPdf',
      loadComponent: () =>
        import('./print-pdf/print-pdf.component').then((m) => m.PrintPdfComponent),
    },
    {
      path: 'sessionOverview',
      loadComponent: () =>
        import('./preview/session-overview.component').then((m) => m.SessionOverviewComponent),
    },
  ],
};
