import type { ServerSection } from '../section.ts';
import { chalkboardPictures } from './pictures.ts';

export const chalkboardSection: ServerSection = { actions: chalkboardPictures };
