/** How an item's page arranges its picture and texts. */
export interface ItemLayout {
  /** The item is taller than it is wide. */
  isPortrait: boolean;
  /** There is room beside the item. */
  isSideLayout: boolean;
  /** The page is as narrow as a phone and has a single column. */
  smallView: boolean;
}

/** Maximum width of a page with a single column, in px. */
export const NARROW_PAGE = 600;

/**
 * Where the page shows the item. All but "holder" are places of one element, so that a video plays
 * on when the page's width changes.
 */
export type ItemPlace = 'holder' | 'preview' | 'full' | 'besideTexts';

export function placeIn({ isPortrait, smallView }: ItemLayout, isInFull: boolean): ItemPlace {
  if (!isPortrait) return 'holder';
  if (!smallView) return 'besideTexts';
  return isInFull ? 'full' : 'preview';
}
