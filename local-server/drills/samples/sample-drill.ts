import type { Diagram } from '../../pictures/diagram.ts';

/** A drill of the sample library. Texts may hold markup; a line that begins with "-" is a list item. */
export interface SampleDrill {
  practiceVariantId: number;
  /** Unique; it ends the name of the drill's page. */
  oldPracticeCode: string;
  /** The sport's name, and its folder on the server. */
  sport: string;
  category: string;
  title: string;
  setup: string;
  description: string;
  coachingPoints: string;
  progression: string;
  diagram: Diagram;
  /** One of the two drills that a sport shows to its newcomers. */
  featured: boolean;
  media: DrillMedia;
  stars?: number[];
  /** The drill's page is gone: it is still found by its code, or not at all. */
  gone?: 'page' | 'everywhere';
}

/** How the drill is shown, where it is more than its diagram. */
export interface DrillMedia {
  fileType: string;
  fileName?: string;
  width?: number;
  height?: number;
  hasHtml5?: boolean;
  hasMp4?: boolean;
  hasSvg?: boolean;
  svgSource?: string;
  externalFilePath?: string;
  videoDuration?: string;
  videoAudio?: boolean;
}

export interface SampleCategory {
  /** A heading has no folder, and so no drills. */
  type?: 'mainHeading' | 'subFolder';
  catTitle: string;
  catFolder?: string;
  description?: string;
  drills?: DrillText[];
}

export interface DrillText {
  title: string;
  setup: string;
  description: string;
  coachingPoints: string;
  progression: string;
  diagram: Diagram;
  /** In place of the one that is made up. */
  code?: string;
  featured?: boolean;
  media?: DrillMedia;
  /** The stars that the sample people gave; without them some are made up. */
  stars?: number[];
  gone?: SampleDrill['gone'];
}

export interface SportLibrary {
  sport: string;
  /** Begins the codes of its drills, and the numbers of their ids. */
  letter: string;
  firstId: number;
  categories: SampleCategory[];
}

/** The drills of a sport's categories; each category counts its ids and codes for itself. */
export function drillsOf({ sport, letter, firstId, categories }: SportLibrary): SampleDrill[] {
  return categories
    .filter(({ catFolder }) => catFolder)
    .flatMap(({ catFolder = '', drills = [] }, category) =>
      drills.map((drill, index) => {
        const practiceVariantId = firstId + 100 * category + index;
        return {
          featured: false,
          ...drill,
          practiceVariantId,
          oldPracticeCode: drill.code ?? `${letter}${practiceVariantId}`,
          sport,
          category: catFolder,
          media: drill.media ?? { fileType: 'CHLK' },
        };
      }),
    );
}
