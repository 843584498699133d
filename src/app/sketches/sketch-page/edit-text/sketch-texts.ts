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
): string {
  const { title = '', description, coachingPoints, sportCategoryId, privateContent } = changes;
  const pupil = userProfileId === undefined ? '' : `&userProfileId=${userProfileId}`;
  return (
    `cpId=${customPracticeId}&forward=ajax&dec=none&title=${encodeURIComponent(title)}` +
    `&description=${encodeURIComponent(description)}` +
    `&coachingPoints=${encodeURIComponent(coachingPoints)}` +
    `&sportCategoryId=${sportCategoryId}&privateContent=${privateContent}${pupil}`
  );
}

/** As the page shows it: breaks and runs of blanks in the markup are one blank. */
export function tidyMarkup(markup = ''): string {
  return markup.replace(/[\r\n]+| {2,}/g, ' ');
}
