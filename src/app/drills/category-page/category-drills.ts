import { tidyDescription } from '../../core/general-utils.service';
import type { IDrill } from '../../core/records/drill';

/** Says in a description that its film has a spoken one. */
const SPOKEN = 'AUDIO DESCRIPTION ON';
const TOP = 5;

/** A published list of drills and the category that it belongs to, by the address of its index. */
export interface PublishedList {
  index: string;
  drills: IDrill[] | undefined;
}

/**
 * The drills of the category at `index` after a new list was published: other categories' lists,
 * the same one again and an empty one in place of drills change nothing.
 */
export function takeList(
  published: PublishedList,
  index: string,
  held: PublishedList | undefined,
): PublishedList {
  const own = held?.index === index ? held : { index, drills: undefined };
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

/** The best-rated drills first, those of equal rating in the category's order. */
export function topRated(drills: readonly IDrill[]): IDrill[] {
  return [...drills].sort((a, b) => (b.rating || 0) - (a.rating || 0)).slice(0, TOP);
}
