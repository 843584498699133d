/*
 * Opens two screens for printing directly by their addresses.
 */
import { checkScreens } from '../support/screens.ts';

checkScreens('printing', [
  { name: 'the printing of a plan', at: '/printPdf' },
  { name: 'a preview without a plan', at: '/sessionOverview' },
]);
