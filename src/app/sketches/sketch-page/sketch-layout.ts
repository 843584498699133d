import { type ItemLayout, NARROW_PAGE } from '../../item/item-layout';

const VIDEO_WIDTH = 500;

/** Returns the layout for an item's size, which may be text, and the page's width in px. */
export function sketchLayout(
  item: { width?: number | string; height?: number | string; externalId?: unknown },
  pageWidth: number,
): ItemLayout {
  const [width, height] = [Number(item.width), Number(item.height)];
  // The size is -1 until an upload is processed.
  const isKnown = width >= 1 && height >= 1;
  const shownWidth = width >= 1 ? width : item.externalId ? VIDEO_WIDTH : NaN;
  return {
    isPortrait: isKnown && height >= width,
    isSideLayout: shownWidth < NARROW_PAGE && pageWidth > NARROW_PAGE && item.externalId === '',
    smallView: pageWidth <= NARROW_PAGE,
  };
}
