/** How the page places an item and its texts. */
export interface SketchLayout {
  /** At least as high as wide. */
  isPortrait: boolean;
  /** The author stands beside a small picture. */
  isSideLayout: boolean;
  /** A phone's width: everything in one column. */
  smallView: boolean;
}

const NARROW_PAGE = 600;
const FILM_WIDTH = 500;

/** From the item's size, which may come as text, and the page's own width in px. */
export function sketchLayout(
  item: { width?: number | string; height?: number | string; externalId?: unknown },
  pageWidth: number,
): SketchLayout {
  const [width, height] = [Number(item.width), Number(item.height)];
  // Until an upload is processed, its size is -1.
  const isKnown = width >= 1 && height >= 1;
  const shownWidth = width >= 1 ? width : item.externalId ? FILM_WIDTH : NaN;
  return {
    isPortrait: isKnown && height >= width,
    isSideLayout: shownWidth < NARROW_PAGE && pageWidth > NARROW_PAGE && item.externalId === '',
    smallView: pageWidth <= NARROW_PAGE,
  };
}

/** Where the item itself stands; beside its texts the texts' own block draws it. */
export type StagePlace = 'holder' | 'preview' | 'full' | 'besideTexts';

export function stagePlace(layout: SketchLayout, isExpanded: boolean): StagePlace {
  if (!layout.isPortrait) return 'holder';
  if (!layout.smallView) return 'besideTexts';
  return isExpanded ? 'full' : 'preview';
}
