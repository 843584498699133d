import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { RatingPerson } from '../comments/rating';
import { drillCoachingPoints, drillDescription } from '../drill-fields';

/** The record of a user-made item on its own page. */
export type DescribedSketch = CustomPracticeBean & {
  user?: RatingPerson;
  /** Dates as text, as the server sends them. */
  created?: string;
  modified?: string;
  modifiedTimeMillis?: number;
  transcodingStatus?: string;
  publishId?: string;
  /** When the item was reported, as text. */
  flaggedInappropriate?: string;
};

/** One section of a drill's notes. The heading is a translation key. */
export interface NoteSection {
  heading: string;
  /** HTML; empty while it is loading. */
  text: string;
  /** Setup and progression need no clean-up, because the server sends them clean. */
  isRaw?: boolean;
}

/** A marker for videos with a spoken description, which is hidden from users. */
const SPOKEN = /(<p>\s*)?AUDIO DESCRIPTION ON(\s*<\/p>)?/g;

export const withoutMarker = (text: string | undefined) => text?.replace(SPOKEN, '');

/**
 * Returns the notes in two columns: what happens in the drill, and what to look for. While the drill
 * is loading, missing texts have a section, too.
 */
export function noteSections(
  item: Partial<IDrill>,
  isLoading = false,
): [NoteSection[], NoteSection[]] {
  const section = (name: string, text = '', isRaw = false): NoteSection[] =>
    text || isLoading ? [{ heading: `drill.notesSection.${name}`, text, isRaw }] : [];
  return [
    [
      ...section('setup', item.setup, true),
      ...section('description', withoutMarker(drillDescription(item))),
    ],
    [
      ...section('coaching', drillCoachingPoints(item)),
      ...section('progression', item.progression, true),
    ],
  ];
}

/** Whether a text has no content. Editors leave empty paragraphs behind. */
export const isBlank = (markup: string): boolean => !markup.replace(/<br>|<\/?p>/g, '');
