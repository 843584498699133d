import type { Values } from '../../../core/http/query';
import { keepLines } from '../../../ui/texts';

/** Returns the key under which unsaved texts of an item are kept on the device. */
export const draftKeyOf = ({ customPracticeId }: { customPracticeId: number }): string =>
  `texts of item ${customPracticeId}`;

/** The fields that the form can change. */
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

/**
 * Replaces line breaks and runs of spaces in markup by one space, as the page shows them. Texts
 * without markup keep their lines.
 */
export function tidyMarkup(markup = ''): string {
  return keepLines(markup).replace(/[\r\n]+| {2,}/g, ' ');
}
