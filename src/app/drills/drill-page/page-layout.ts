import type { IDrill } from '../../core/records/drill';
import { type ItemLayout, NARROW_PAGE } from '../../item/item-layout';

/** Returns the layout as soon as the drill's size is known. */
export function firstLayout(
  { width, height, fileType }: Pick<IDrill, 'width' | 'height' | 'fileType'>,
  pageWidth: number,
): ItemLayout {
  const drillWidth = Number(width);
  const isNarrowDrill = drillWidth < 600;
  const isSideLayout = isNarrowDrill && pageWidth > NARROW_PAGE;
  const isUpload = isNarrowDrill && !isSideLayout && fileType === 'AWSU';
  return {
    // Uploaded videos add their own black bars.
    isPortrait: Number(height) > drillWidth && !isUpload,
    isSideLayout,
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/**
 * Returns the layout after the page's width has changed. A drill must then be narrower to stand
 * beside something.
 */
export function resized(layout: ItemLayout, drillWidth: number, pageWidth: number): ItemLayout {
  return {
    ...layout,
    isSideLayout: drillWidth < 500 && pageWidth > NARROW_PAGE,
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/** Minimum height left free below the texts, in px. */
const FREE = 250;
/** Texts aren't shortened to less than this (px), which is a title and three lines. */
const READABLE = 160;

/**
 * Returns the height to which long texts are cut until the user taps "show more"; 0 for no limit.
 */
export function textCap(scrollAreaHeight: number, textHeight: number): number {
  const cap = scrollAreaHeight - FREE;
  return textHeight > cap && cap >= READABLE ? cap : 0;
}
