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
  /** The page is gone; the drill is found by its code. */
  pageMissing?: boolean;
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
  featured?: boolean;
  media?: DrillMedia;
  pageMissing?: boolean;
}

export interface SportLibrary {
  sport: string;
  /** Begins the codes of its drills, and the numbers of their ids. */
  letter: string;
  firstId: number;
  categories: SampleCategory[];
}

/** The drills of a sport's categories, each with an id and code of its own. */
export function drillsOf({ sport, letter, firstId, categories }: SportLibrary): SampleDrill[] {
  let id = firstId;
  return categories.flatMap(({ catFolder = '', drills = [] }) =>
    drills.map((drill) => ({
      featured: false,
      ...drill,
      practiceVariantId: id,
      oldPracticeCode: `${letter}${id++}`,
      sport,
      category: catFolder,
      media: drill.media ?? { fileType: 'CHLK' },
    })),
  );
}
