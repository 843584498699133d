/* What loads with the first printed plan, in one piece. */

export { drawLetters } from '../drawing/letters';
export { loadPicture } from '../drawing/pictures';
export { buildPdf, getRequiredFiles } from './build-pdf';
export { errorPdf } from './error-pdf';
