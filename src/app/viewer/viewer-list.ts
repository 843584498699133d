import type { ContentItem } from './content-item';

export interface ShownList {
  items: ContentItem[];
  /** Where the carousel starts. */
  index: number;
}

const ADVERT: ContentItem = { contentType: 'Advert' };

/** Adverts follow the second drill of a category, and then every sixth. */
export function contentSplicedWithAdverts(content: ContentItem[], start: number): ShownList {
  const items = content.flatMap((item, index) => (index % 6 === 1 ? [item, ADVERT] : [item]));
  const id = variantId(content[start]);
  return { items, index: start ? items.findIndex((item) => variantId(item) === id) : 0 };
}

/** By which a drill is found again among the adverts. */
export function variantId(item: ContentItem | undefined): unknown {
  return (item?.content as { practiceVariantId?: unknown } | undefined)?.practiceVariantId;
}

/** The opener's list without the linked sketch that the viewer shows before it, if it lacks it. */
export function withLinkedSketch(published: ContentItem[], shown: ContentItem[]): ContentItem[] {
  const linked = shown[0];
  return !linked || published[0]?.content === linked.content ? published : [linked, ...published];
}

export function sameItems(a: ContentItem[], b: ContentItem[]): boolean {
  return a.length === b.length && a.every((item, index) => item.content === b[index].content);
}

/** A published plan's own path: what its server path says after "/drills". */
export function planPath(publishedSessionUrl: string | undefined): string | undefined {
  return publishedSessionUrl?.split('/drills')[1];
}
