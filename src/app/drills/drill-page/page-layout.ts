import type { IDrill } from '../../core/records/drill';
import { type ItemLayout, NARROW_PAGE } from '../../item/item-layout';

/** The layout once the drill's own size is known. */
export function firstLayout(
  { width, height, fileType }: Pick<IDrill, 'width' | 'height' | 'fileType'>,
  pageWidth: number,
): ItemLayout {
  const drillWidth = Number(width);
  const isNarrowDrill = drillWidth < 600;
  const isSideLayout = isNarrowDrill && pageWidth > NARROW_PAGE;
  const isUpload = isNarrowDrill && !isSideLayout && fileType === 'AWSU';
  return {
    // Uploaded films letterbox themselves.
    isPortrait: Number(height) > drillWidth && !isUpload,
    isSideLayout,
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/** The layout after the page has changed its width; a drill that then stands beside its texts is narrower. */
export function resized(layout: ItemLayout, drillWidth: number, pageWidth: number): ItemLayout {
  return {
    ...layout,
    isSideLayout: drillWidth < 500 && pageWidth > NARROW_PAGE,
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/** What the texts leave free below them, at least; px. */
const FREE = 250;
/** Where less would be left than a title and three lines, they are not cut; px. */
const READABLE = 160;

/** The height to which long texts are cut until the reader asks for more; 0 for none. */
export function textCap(scrollAreaHeight: number, textHeight: number): number {
  const cap = scrollAreaHeight - FREE;
  return textHeight > cap && cap >= READABLE ? cap : 0;
}
