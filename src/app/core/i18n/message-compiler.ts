/*
 * Turns a tree of parsed texts into a tree of the same shape, whose leaves are plain strings or
 * functions of the parameters. Such a function walks its parts with `fill`, which calls itself for
 * the tokens of the chosen plural or select case. A failure stays within one text, which is then
 * shown with its placeholders unfilled.
 */
import type { FunctionArg } from '@messageformat/parser';
import {
  type InterpolateFunction,
  TranslateCompiler,
  type TranslationObject,
} from '@ngx-translate/core';
import type { ParsedText, Part, Texts } from './parse-texts';

type Params = Record<string, unknown>;

/**
 * Fills in texts with plural and select forms. It reads the parsed parts at each use, because the
 * page's security policy forbids to generate code from them.
 */
export class MessageCompiler extends TranslateCompiler {
  override compile(text: string): string {
    return text;
  }

  override compileTranslations(
    texts: TranslationObject | Texts,
    language: string,
  ): TranslationObject {
    const compiled = Object.entries(texts as Texts).map(([key, text]) => {
      if (typeof text === 'string') return [key, text];
      // Arrays must be caught before the recursion, which would take a parsed pair for a group
      // with the keys 0 and 1.
      if (Array.isArray(text)) return [key, filling(text, language)];
      return [key, this.compileTranslations(text, language)];
    });
    return Object.fromEntries(compiled);
  }
}

function filling([text, parts]: ParsedText, language: string): InterpolateFunction {
  return (params = {}) => {
    if (!parts) {
      console.warn('This text is shown as it stands', text);
      return text;
    }
    try {
      return fill(parts, params as Params, language);
    } catch (error) {
      console.error('A text could not be filled', text, error);
      return text;
    }
  };
}

/** `count` is the number that "#" stands for. */
function fill(parts: Part[], params: Params, language: string, count?: number): string {
  const write = (part: Part): string => {
    switch (part.type) {
      case 'content':
        return part.value;
      case 'octothorpe':
        return count === undefined ? '#' : new Intl.NumberFormat(language).format(count);
      case 'argument':
        return String(params[part.arg] ?? '');
      case 'function':
        return format(part.key, styleOf(part), params[part.arg], language);
      case 'select': {
        const wanted = String(params[part.arg]);
        const chosen = part.cases.find(({ key }) => key === wanted) ?? other(part.cases);
        // Passes the count on, so that "#" in a select inside a plural still shows the plural's
        // number.
        return fill(chosen.tokens, params, language, count);
      }
      default: {
        const value = Number(params[part.arg]);
        // Exact keys are compared with the full value, categories and "#" with the rest. With
        // offset 1, n = 3 has no "=3", so the rest 2 selects "other" and gives "you and 2 more".
        const rest = value - (part.pluralOffset ?? 0);
        const type = part.type === 'plural' ? 'cardinal' : 'ordinal';
        const category = new Intl.PluralRules(language, { type }).select(rest);
        // Exact keys come first: 0 is "other" in English, but "=0" must win.
        const chosen =
          part.cases.find(({ key }) => key === `=${value}`) ??
          part.cases.find(({ key }) => key === category) ??
          other(part.cases);
        return fill(chosen.tokens, params, language, rest);
      }
    }
  };
  return parts.map(write).join('');
}

function styleOf({ param }: FunctionArg): string {
  const texts = param?.map((part) => (part.type === 'content' ? part.value : ''));
  return texts?.join('').trim() ?? '';
}

function other<T extends { key: string }>(cases: T[]): T {
  const found = cases.find(({ key }) => key === 'other');
  if (!found) throw new Error('No form fits, and there is no "other".');
  return found;
}

/**
 * A style that is not listed gives no options, and so the language's default number format.
 */
const NUMBERS: Record<string, Intl.NumberFormatOptions | undefined> = {
  integer: { maximumFractionDigits: 0 },
  percent: { style: 'percent' },
  currency: { style: 'currency', currency: 'USD' },
};

/** `style` is what follows the kind: "{price, number, currency}", "{made, date, long}". */
function format(kind: string, style: string, value: unknown, language: string): string {
  if (kind === 'number') {
    return new Intl.NumberFormat(language, NUMBERS[style]).format(Number(value));
  }
  if (kind !== 'date' && kind !== 'time') return String(value ?? '');
  // The cast only satisfies the compiler. Intl throws on an unknown size, as it does on an invalid
  // date, and `filling` then shows the raw text.
  const size = (style || 'medium') as 'medium';
  const options = kind === 'date' ? { dateStyle: size } : { timeStyle: size };
  return new Intl.DateTimeFormat(language, options).format(new Date(value as number));
}
