import type { Values } from '../../../core/http/query';

/** What the editor can change, as the form has it. */
export interface SketchChanges {
  title: string | undefined;
  description: string;
  coachingPoints: string;
  sportCategoryId: number;
  privateContent: boolean;
}

export function saveQuery(
  customPracticeId: number,
  changes: SketchChanges,
  userProfileId: number | undefined,
): Values {
  const { title = '' } = changes;
  return { cpId: customPracticeId, forward: 'ajax', ...changes, title, userProfileId };
}

/** As the page shows it: breaks and runs of blanks in the markup are one blank. */
export function tidyMarkup(markup = ''): string {
  return markup.replace(/[\r\n]+| {2,}/g, ' ');
}
