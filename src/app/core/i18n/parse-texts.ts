import { type Octothorpe, parse, type Token } from '@messageformat/parser';

export type Part = Token | Octothorpe;

/** A text and its parsed parts, which are missing if the text is broken. */
export type ParsedText = [text: string, parts?: Part[]];

/** A catalogue of texts, or a group in it. */
export interface Texts {
  [key: string]: string | ParsedText | Texts;
}

/** Parses the texts that have forms or placeholders, once for all uses. */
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
    // Leave out the position of each part, which is not needed later.
    const short = JSON.stringify(parts, (key, value) => (key === 'ctx' ? undefined : value));
    return [text, JSON.parse(short)];
  } catch (error) {
    console.error('A text does not compile', language, text, error);
    return [text];
  }
}
