import { shownText } from '../../../ui/texts';

/** A text of the plan that can be edited where it stands. */
export interface TextField {
  /** The paths to the text and to the record that holds it. */
  field: string;
  modified?: string;
  /** What it is called. */
  name: string;
  /** Its name stands over it on the page, and stays there while it is edited. */
  hasLabel?: boolean;
  /** As it is stored. */
  text: string;
  /** Formatted, of several lines. */
  isRich?: boolean;
  /** Of the text on the page, in px. */
  fontSize: number;
  /** Its place is too narrow for an editor. */
  editInFooter?: boolean;
}

/** In-place editing wants a window of this width in px. */
const WIDE = 1024;

/** Whether a text is edited on the page itself; else it is edited below it. One place, never both. */
export function editsInPlace(
  { editInFooter }: Pick<TextField, 'editInFooter'>,
  scale: number,
  windowWidth: number,
): boolean {
  return windowWidth >= WIDE && scale >= 1 && !editInFooter;
}

const MARKS = /<\/?[a-z][^<>]*>|&#?\w+;/i;
const LINE_END = /<(?:br|\/(?:p|li|div))\b[^<>]*>/gi;

/** A text for a field of one line: where the plan has more room for it, it may have been formatted. */
export function lineOf(text: string): string {
  if (!MARKS.test(text)) return text;
  return shownText(text.replace(LINE_END, ' ')).replace(/\s+/g, ' ').trim();
}
