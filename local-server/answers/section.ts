import type { ServerSection } from '../section.ts';
import { answerActions } from './answers.ts';

export const answersSection: ServerSection = { actions: answerActions };
