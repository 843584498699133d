import type { ContentItem } from './content-item';

export interface ShownList {
  items: ContentItem[];
  /** Index of the slide that the carousel shows first. */
  index: number;
}

/** Inserts an advert after the second drill of a category and then after every sixth. */
export function contentSplicedWithAdverts(content: ContentItem[], start: number): ShownList {
  const items = content.flatMap((item, index): ContentItem[] =>
    index % 6 === 1 ? [item, { contentType: 'Advert' }] : [item],
  );
  const id = variantId(content[start]);
  return { items, index: start ? items.findIndex((item) => variantId(item) === id) : 0 };
}

/** Returns the drill's id, by which it is found in a list with adverts. */
export function variantId(item: ContentItem | undefined): unknown {
  return (item?.content as { practiceVariantId?: unknown } | undefined)?.practiceVariantId;
}

/**
 * Returns the opener's new list, with the sketch that was opened by link in front unless the list
 * already begins with it.
 */
export function withLinkedSketch(published: ContentItem[], shown: ContentItem[]): ContentItem[] {
  const linked = shown[0];
  return !linked || published[0]?.content === linked.content ? published : [linked, ...published];
}

export function sameItems(a: ContentItem[], b: ContentItem[]): boolean {
  return a.length === b.length && a.every((item, index) => item.content === b[index].content);
}

/** Returns the path of a published plan: the part of its server path after the first "/drills". */
export function planPath(publishedSessionUrl = ''): string | undefined {
  return /\/drills(.*)/.exec(publishedSessionUrl)?.[1];
}
