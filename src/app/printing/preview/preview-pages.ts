import type { RenderObject } from '../../plan/layout/render-object';

/** A block on a page, with its measured height in px. */
export interface PreviewPageItem {
  contentType: RenderObject['type'];
  content: RenderObject;
  height: number;
  /** Height added to the last row of a page, so that it reaches the bottom. */
  extraHeight: number;
}

export interface PreviewPage {
  /** Total height of the items on the page. */
  heightOffset: number;
  items: PreviewPageItem[];
}

/**
 * Distributes a plan's blocks over pages. Headings stay with the rows below them. For the plan's
 * picture, which shows only the first page, the header does, too.
 */
export function pagesOf(
  blocks: readonly { content: RenderObject; height: number }[],
  pageHeight: number,
  isPicture = false,
): PreviewPage[] {
  const pages: PreviewPage[] = [{ heightOffset: 0, items: [] }];
  for (const { content, height } of blocks) {
    if (!height) continue;
    const item = { contentType: content.type, content, height, extraHeight: 0 };
    const page = pages[pages.length - 1];
    const isFull = pageHeight - page.heightOffset < height;
    const isKept = ({ contentType }: PreviewPageItem) =>
      contentType === 'sectionHeader' || (isPicture && contentType === 'header');
    if (isFull && (content.type === 'footer' || !page.items.every(isKept))) {
      const headings = content.type === 'sectionHeader' ? [] : takeHeadings(page);
      if (page.items.length) {
        fill(page, pageHeight);
        pages.push({ heightOffset: 0, items: [] });
      }
      for (const heading of headings) put(heading, pages[pages.length - 1]);
    }
    put(item, pages[pages.length - 1]);
  }
  return pages;
}

function put(item: PreviewPageItem, page: PreviewPage): void {
  page.items.push(item);
  page.heightOffset += item.height;
}

/**
 * Removes the headings at the end of a page, so that they can move to the next one with their row.
 */
function takeHeadings(page: PreviewPage): PreviewPageItem[] {
  const taken: PreviewPageItem[] = [];
  while (page.items.at(-1)?.contentType === 'sectionHeader') taken.unshift(page.items.pop()!);
  page.heightOffset -= taken.reduce((sum, { height }) => sum + height, 0);
  return taken;
}

function fill({ items, heightOffset }: PreviewPage, pageHeight: number): void {
  const last = items[items.length - 1];
  if (last.contentType === 'sessionPracticeRow') {
    last.extraHeight = Math.max(0, pageHeight - heightOffset);
  }
}
