import type { IDrill } from '../core/records/drill';

/*
 * The servers use several names for the same value, and each place in the app prefers another one.
 * Read these fields only through the functions of this file.
 */

type Drill = Partial<IDrill>;

/** Title for headings of pages and slides, the interaction menu and most cards. */
export const drillTitle = (drill: Drill): string => drill.practiceTitle || drill.pracTitle || '';

/** Title above the description, also for user-made items. */
export const describedTitle = (drill: Drill): string =>
  drill.title || drill.pracTitle || drill.practiceTitle || '';

export const drillDescription = (drill: Drill): string =>
  drill.description || drill.pracDescription || '';

export const drillCoachingPoints = (drill: Drill): string =>
  drill.coachingPoints || drill.pracCoachingPoints || '';

const TEXTS = [
  'pracDescription',
  'pracCoachingPoints',
  'description',
  'coachingPoints',
  'progression',
  'setup',
] as const;

/**
 * Replaces the texts by what `read` returns. The server escapes them when it sends a single drill.
 */
export function readTexts(drill: Drill, read: (text: string) => string): void {
  for (const name of TEXTS) {
    if (drill[name]) drill[name] = read(drill[name]);
  }
}

/** The id that ratings, favourites and plans use. */
export const drillId = (drill: Drill): number => Number(drill.pVId || drill.practiceVariantId);

/** Whether id and sport are known; for a drill opened by its address, only once it is loaded. */
export const isIdentified = (drill: Drill): boolean => {
  const { sportCodeId, sportDetail, pracSportName, sportName } = drill;
  return !!(
    drillId(drill) &&
    (sportCodeId || sportDetail?.sportCodeId || pracSportName || sportName)
  );
};

const isPath = (address: string | undefined): address is string =>
  !!address && address.indexOf('/') > 0;

/** Path of the drill's page, used to load its data and find its category. */
export const drillPath = (drill: Drill): string =>
  (isPath(drill.pageHref) ? drill.pageHref : drill.linkHref) ?? '';

/** Path used for sharing and analytics. */
export const sharedPath = (drill: Drill): string => drill.pageHref || drill.linkHref || '';

/** Returns the drill's code from the end of its page name. */
export const codeInPath = (path: string): string | undefined => /-([^-/]+)\.jsp/.exec(path)?.[1];

/**
 * Title, description and coaching points, for staff to copy. Which fields are preferred depends on
 * whether the record has a `title`.
 */
export const copiedTexts = (drill: Drill): (string | undefined)[] =>
  drill.title
    ? [drill.title, drillDescription(drill), drillCoachingPoints(drill)]
    : [
        drill.pracTitle || drill.practiceTitle,
        drill.pracDescription || drill.description,
        drill.pracCoachingPoints || drill.coachingPoints,
      ];

/** A drill in a plan or on the clipboard, which has its texts in records of their own. */
interface PlannedDrill extends IDrill {
  practice?: {
    oldPracticeCode?: string;
    practiceDetail?: { practiceName?: string; description?: string };
  };
  practiceVariantDetail?: Pick<IDrill, 'coachingPoints' | 'progression' | 'setup'>;
}

/**
 * Some replies wrap the drill in another record, and plans wrap its texts. Returns the drill itself
 * with its texts.
 */
export function unwrapDrill(drill: PlannedDrill): IDrill {
  const { data: inner, practice, practiceVariantDetail } = drill;
  if (practice) {
    const { practiceName: pracTitle, description: pracDescription } = practice.practiceDetail ?? {};
    const { coachingPoints: pracCoachingPoints, progression, setup } = practiceVariantDetail ?? {};
    return { pracTitle, pracDescription, pracCoachingPoints, progression, setup, ...drill };
  }
  return inner && !drill.sportCodeId
    ? { ...inner, pageHref: drill.pageHref || inner.pageHref }
    : drill;
}
