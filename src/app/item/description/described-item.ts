import type { CustomPracticeBean } from '../../core/records/custom-practice';
import type { IDrill } from '../../core/records/drill';
import type { RatingPerson } from '../comments/rating';
import { drillCoachingPoints, drillDescription } from '../drill-fields';

/** A user-made item as its own page holds it. */
export type DescribedSketch = CustomPracticeBean & {
  user?: RatingPerson;
  /** The server's date texts. */
  created?: string;
  modified?: string;
  modifiedTimeMillis?: number;
  transcodingStatus?: string;
  publishId?: string;
  /** When somebody reported it; the time as text. */
  flaggedInappropriate?: string;
};

/** A text that coaches read, with the key of its heading. */
export interface NoteSection {
  heading: string;
  /** Markup. */
  text: string;
  /** Setup and progression come clean from the server. */
  isRaw?: boolean;
}

/** Tells the library that a film has a spoken description; readers get nothing from it. */
const SPOKEN = /(<p>\s*)?AUDIO DESCRIPTION ON(\s*<\/p>)?/g;

const withoutMarker = (text: string | undefined) => text?.replace(SPOKEN, '');

/** The texts in the two columns in which they are read: what happens, and what to look for. */
export function noteSections(item: Partial<IDrill>): [NoteSection[], NoteSection[]] {
  const section = (name: string, text: string | undefined, isRaw = false): NoteSection[] =>
    text ? [{ heading: `drill.notesSection.${name}`, text, isRaw }] : [];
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

/** Editors leave paragraphs behind where nothing was written. */
export const isBlank = (markup: string): boolean => !markup.replace(/<br>|<\/?p>/g, '');
