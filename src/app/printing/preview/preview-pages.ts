import type { RenderObject } from '../../plan/layout/render-object';

/** One block on a page, with the height that it took when it was drawn. */
export interface PreviewPageItem {
  contentType: RenderObject['type'];
  content: RenderObject;
  height: number;
  /** Below a row that ends its page, so that it reaches the page's foot. */
  extraHeight: number;
}

export interface PreviewPage {
  /** How much of the page is taken. */
  heightOffset: number;
  items: PreviewPageItem[];
}

/** Deals a plan's blocks out on pages of a height; headings go where their rows go. */
export function pagesOf(
  blocks: readonly { content: RenderObject; height: number }[],
  pageHeight: number,
): PreviewPage[] {
  const pages: PreviewPage[] = [{ heightOffset: 0, items: [] }];
  for (const { content, height } of blocks) {
    if (!height) continue;
    const item = { contentType: content.type, content, height, extraHeight: 0 };
    const page = pages[pages.length - 1];
    const isFull = pageHeight - page.heightOffset < height;
    if (isFull && content.type !== 'header') {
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

/** The headings at a page's foot, which would stand there alone. */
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
