import type { IDrill } from '../core/records/drill';

/*
 * The same value comes under several names, and each place that shows it has its own order of
 * preference. These are the only readers of those names.
 */

type Drill = Partial<IDrill>;

/** Headings of pages and slides, the interaction menu and ordinary cards. */
export const drillTitle = (drill: Drill): string => drill.practiceTitle || drill.pracTitle || '';

/** The description section, which user-made items share. */
export const describedTitle = (drill: Drill): string =>
  drill.title || drill.pracTitle || drill.practiceTitle || '';

export const drillDescription = (drill: Drill): string =>
  drill.description || drill.pracDescription || '';

export const drillCoachingPoints = (drill: Drill): string =>
  drill.coachingPoints || drill.pracCoachingPoints || '';

const TEXTS = ['pracDescription', 'pracCoachingPoints', 'description', 'coachingPoints'] as const;

/** The server escapes the texts of a drill that it sends alone: `read` makes them markup again. */
export function readTexts(drill: Drill, read: (text: string) => string): void {
  for (const name of TEXTS) {
    if (drill[name]) drill[name] = read(drill[name]);
  }
}

/** The id by which ratings, favourites and plans know the drill. */
export const drillId = (drill: Drill): number => Number(drill.pVId || drill.practiceVariantId);

const isPath = (address: string | undefined): address is string =>
  !!address && address.indexOf('/') > 0;

/** Where the page's data and its category's folder are read from. */
export const drillPath = (drill: Drill): string =>
  (isPath(drill.pageHref) ? drill.pageHref : drill.linkHref) ?? '';

/** What is shared and logged. */
export const sharedPath = (drill: Drill): string => drill.pageHref || drill.linkHref || '';

/** The drill's code, which ends its page name. */
export const codeInPath = (path: string): string | undefined => /-([^-/]+)\.jsp/.exec(path)?.[1];

/** The three texts that staff may copy. A whole drill has some under one name, some under another. */
export const copiedTexts = (drill: Drill): (string | undefined)[] =>
  drill.title
    ? [drill.title, drillDescription(drill), drillCoachingPoints(drill)]
    : [
        drill.pracTitle || drill.practiceTitle,
        drill.pracDescription || drill.description,
        drill.pracCoachingPoints || drill.coachingPoints,
      ];

/** The drill itself, out of the record that some replies wrap around it. */
export function unwrapDrill(drill: IDrill): IDrill {
  const inner = drill.data;
  return inner && !drill.sportCodeId
    ? { ...inner, pageHref: drill.pageHref || inner.pageHref }
    : drill;
}
