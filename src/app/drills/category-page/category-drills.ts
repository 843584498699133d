import { tidyDescription } from '../../core/general-utils.service';
import type { IDrill } from '../../core/records/drill';

/** Marks a drill whose video has a spoken description. */
const SPOKEN = 'AUDIO DESCRIPTION ON';
const TOP = 5;

/**
 * A loaded list of drills. `index` is the address of the category's index and identifies the
 * category.
 */
export interface PublishedList {
  index: string;
  drills: IDrill[] | undefined;
}

/**
 * Returns the drills of the category at `index` after a list was loaded. Keeps the current list if
 * the new one belongs to another category, is the same, or is empty.
 */
export function takeList(
  published: PublishedList,
  index: string,
  current: PublishedList | undefined,
): PublishedList {
  const own = current?.index === index ? current : { index, drills: undefined };
  const { drills } = published;
  if (published.index !== index || !drills) return own;
  const isNew = !own.drills || (drills.length && drills[0].linkHref !== own.drills[0]?.linkHref);
  return isNew ? { index, drills: drills.map(withTexts) } : own;
}

function withTexts(drill: IDrill): IDrill {
  drill.tidyDescription = tidyDescription(drill);
  if (drill.pracDescription?.includes(SPOKEN)) drill.showVolume = true;
  return drill;
}

/** Returns the best-rated drills. Drills with equal ratings keep their order. */
export function topRated(drills: readonly IDrill[]): IDrill[] {
  return [...drills].sort((a, b) => (b.rating || 0) - (a.rating || 0)).slice(0, TOP);
}
