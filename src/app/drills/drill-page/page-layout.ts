import type { IDrill } from '../../core/records/drill';

/** How a drill page places the picture and the texts, from the widths of both in px. */
export interface PageLayout {
  /** The drill is higher than wide. */
  isPortrait: boolean;
  /** Room for picture and texts side by side. */
  isSideLayout: boolean;
  /** A phone's width: everything in one column. */
  smallView: boolean;
}

const NARROW_PAGE = 600;

/** The layout once the drill's own size is known. */
export function firstLayout(
  { width, height, fileType }: Pick<IDrill, 'width' | 'height' | 'fileType'>,
  pageWidth: number,
): PageLayout {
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
export function resized(layout: PageLayout, drillWidth: number, pageWidth: number): PageLayout {
  return {
    ...layout,
    isSideLayout: drillWidth < 500 && pageWidth > NARROW_PAGE,
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/** Where the drill is shown. */
export type PlayerPlace = 'holder' | 'preview' | 'full' | 'besideTexts';

export function playerPlace(layout: PageLayout, isFullPortrait: boolean): PlayerPlace {
  if (!layout.isPortrait) return 'holder';
  if (!layout.smallView) return 'besideTexts';
  return isFullPortrait ? 'full' : 'preview';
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
