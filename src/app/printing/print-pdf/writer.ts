/* Everything needed for printing, loaded together when the first plan is printed. */

export { drawLetters } from '../drawing/letters';
export { loadPicture } from '../drawing/pictures';
export { buildPdf, getRequiredFiles } from './build-pdf';
export { errorPdf } from './error-pdf';
