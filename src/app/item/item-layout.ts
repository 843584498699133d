/** How the page of an item places its picture and its texts. */
export interface ItemLayout {
  /** The item is higher than wide. */
  isPortrait: boolean;
  /** Room for two things side by side. */
  isSideLayout: boolean;
  /** A phone's width: everything in one column. */
  smallView: boolean;
}

/** Up to this width a page has one column; px. */
export const NARROW_PAGE = 600;

/** Where the item itself stands; beside its texts the texts' own block draws it. */
export type ItemPlace = 'holder' | 'preview' | 'full' | 'besideTexts';

export function placeIn({ isPortrait, smallView }: ItemLayout, isInFull: boolean): ItemPlace {
  if (!isPortrait) return 'holder';
  if (!smallView) return 'besideTexts';
  return isInFull ? 'full' : 'preview';
}
