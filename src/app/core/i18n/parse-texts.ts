import { type Octothorpe, parse, type Token } from '@messageformat/parser';

export type Part = Token | Octothorpe;

/** A text as it was written, with its parts unless it is broken. */
export type ParsedText = [text: string, parts?: Part[]];

/** A catalogue of texts, or a group in it. */
export interface Texts {
  [key: string]: string | ParsedText | Texts;
}

/** Takes apart what has forms or places to fill, once for all uses. */
export function parseTexts(texts: Texts, language: string): Texts {
  const parsed = Object.entries(texts).map(([key, text]) => {
    if (Array.isArray(text)) return [key, text];
    if (typeof text !== 'string') return [key, parseTexts(text, language)];
    return [key, /[{}']/.test(text) ? parseText(text, language) : text];
  });
  return Object.fromEntries(parsed);
}

function parseText(text: string, language: string): ParsedText {
  try {
    const parts = parse(text, { strictPluralKeys: true });
    // Where in the text each part stood is of no use later.
    const short = JSON.stringify(parts, (key, value) => (key === 'ctx' ? undefined : value));
    return [text, JSON.parse(short)];
  } catch (error) {
    console.error('A text does not compile', language, text, error);
    return [text];
  }
}
