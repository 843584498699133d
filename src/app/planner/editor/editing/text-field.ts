import { htmlToText } from '../../../ui/texts';

/** A text of the plan that the user can edit. */
export interface TextField {
  /** Path to the text; `modified` is the path to the record that contains it. */
  field: string;
  modified?: string;
  /** Label for the user. */
  name: string;
  /** Whether the page shows the name above the text, also while it is edited. */
  hasLabel?: boolean;
  /** The text as stored. */
  text: string;
  /** Whether the text has formatting and several lines. */
  isRich?: boolean;
  /** Font size on the page in px. */
  fontSize: number;
  /** Whether to edit the text below the page, because there is too little room on it. */
  editInFooter?: boolean;
}

/** Texts are edited on the page from this window width on (px). */
const WIDE = 1024;

/** Whether a text is edited on the page itself rather than in the bar below it. */
export function editsInPlace(
  { editInFooter }: Pick<TextField, 'editInFooter'>,
  scale: number,
  windowWidth: number,
): boolean {
  return windowWidth >= WIDE && scale >= 1 && !editInFooter;
}

const MARKS = /<\/?[a-z][^<>]*>|&#?\w+;/i;
const LINE_END = /<(?:br|\/(?:p|li|div))\b[^<>]*>/gi;

/**
 * Returns a text as a single line without formatting. Other templates may allow formatting in the
 * same field.
 */
export function lineOf(text: string): string {
  if (!MARKS.test(text)) return text;
  return htmlToText(text.replace(LINE_END, ' ')).replace(/\s+/g, ' ').trim();
}
