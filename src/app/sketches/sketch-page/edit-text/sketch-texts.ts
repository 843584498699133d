import type { Values } from '../../../core/http/query';

/** Under which words that the server has not taken are kept. */
export const placeOfTexts = ({ customPracticeId }: { customPracticeId: number }): string =>
  `texts of item ${customPracticeId}`;

/** What the editor can change, as the form has it. */
export interface SketchChanges {
  title: string;
  description: string;
  coachingPoints: string;
  sportCategoryId: number;
  privateContent: boolean;
}

export function saveQuery(
  customPracticeId: number,
  changes: Partial<SketchChanges>,
  userProfileId: number | undefined,
): Values {
  return { cpId: customPracticeId, forward: 'ajax', ...changes, userProfileId };
}

/** As the page shows it: breaks and runs of blanks in the markup are one blank. */
export function tidyMarkup(markup = ''): string {
  return markup.replace(/[\r\n]+| {2,}/g, ' ');
}
