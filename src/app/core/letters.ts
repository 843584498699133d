/** Emojis may consist of several characters, and letters with accents, too. */
const LETTER = /(?:\p{RI}{2}|[^])(?:\p{M}|\p{EMod}|\u200d[^])*/gu;

/** Splits a text into what users see as letters. */
export const lettersOf = (text: string): string[] =>
  // Firefox has no `Segmenter` before version 125.
  Intl.Segmenter
    ? Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment)
    : (text.match(LETTER) ?? []);
