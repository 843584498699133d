import { dropNulls } from './json-parser.service';

/**
 * Reads a reply that the server writes as a JavaScript object: names without quotes, single quotes,
 * trailing commas, line breaks in texts, comments. None of it is run as code.
 */
export function readLenient(text: string): unknown {
  try {
    // Most long lists are valid JSON, which the browser reads many times faster.
    return JSON.parse(text);
  } catch {
    return JSON.parse(toJson(text));
  }
}

/** The same for replies that may not be data, for which it returns undefined. */
export function tryReadLenient<T>(text: string): T | undefined {
  try {
    const value = readLenient(text);
    dropNulls(value);
    return value as T;
  } catch {
    return undefined;
  }
}

const COMMENT = /\/\/.*|\/\*[\s\S]*?\*\//.source;
/** A comma or semicolon before a closing bracket or the end. */
const NEEDLESS = `[,;](?=(?:\\s|${COMMENT})*(?:[\\]}]|$))`;
const QUOTED = /(["'`])((?:\\[\s\S]|(?!\1)[^\\])*)\1/.source;
/** A name, which a colon follows, or a value. */
const WORD = /([\w$.+-]+)(\s*:)?/.source;
const NOT_JSON = new RegExp([QUOTED, COMMENT, NEEDLESS, WORD].join('|'), 'g');

const ESCAPE = /\\(?:u([\da-fA-F]{4})|x([\da-fA-F]{2})|([\s\S]))/g;
const ESCAPED: Record<string, string> = {
  n: '\n',
  r: '\r',
  t: '\t',
  b: '\b',
  f: '\f',
  v: '\v',
  0: '\0',
  '\n': '',
};

const unescape = (text: string): string =>
  text.replace(ESCAPE, (_, long?: string, short?: string, character = '') => {
    const code = long ?? short;
    return code ? String.fromCharCode(parseInt(code, 16)) : (ESCAPED[character] ?? character);
  });

const toJson = (text: string): string =>
  text.replace(NOT_JSON, (_, quote?: string, quoted = '', word?: string, colon?: string) => {
    if (quote) return JSON.stringify(unescape(quoted));
    if (!word) return ' ';
    return colon ? `${JSON.stringify(word)}:` : valueOf(word);
  });

/** Returns a word that is no value unchanged, which makes the text invalid. */
function valueOf(word: string): string {
  if (/^(undefined|NaN)$/.test(word)) return 'null';
  return Number.isNaN(Number(word)) ? word : JSON.stringify(Number(word));
}
