import type { Diagram } from '../../pictures/diagram.ts';

/**
 * A drill of the sample library. Its texts may contain HTML; a line that begins with "-" becomes a
 * list item.
 */
export interface SampleDrill {
  practiceVariantId: number;
  /** Unique; the name of the drill's page ends with it. */
  oldPracticeCode: string;
  /** Name of the sport. */
  sport: string;
  category: string;
  title: string;
  setup: string;
  description: string;
  coachingPoints: string;
  progression: string;
  diagram: Diagram;
  /** Whether the app recommends it to new users; a sport has two at most. */
  featured: boolean;
  media: DrillMedia;
  stars?: number[];
  /**
   * "page": it has no page but can be found by its code. "everywhere": it can't be found at all.
   */
  gone?: 'page' | 'everywhere';
}

/** How a drill is shown if it has more than a diagram. */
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
  /** Headings have no folder and no drills. */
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
  /** Replaces the generated code. */
  code?: string;
  featured?: boolean;
  media?: DrillMedia;
  /** Stars given by the sample users; generated if absent. */
  stars?: number[];
  gone?: SampleDrill['gone'];
}

export interface SportLibrary {
  sport: string;
  /** First letter of the drills' codes. */
  letter: string;
  firstId: number;
  categories: SampleCategory[];
}

/** Returns all drills of a sport. Ids and codes are counted separately in each category. */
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
