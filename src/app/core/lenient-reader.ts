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
    return readLiteral(text);
  }
}

function readLiteral(text: string): unknown {
  const reader = new LiteralReader(text);
  const value = reader.value();
  reader.end();
  return value;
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

const ESCAPES: Record<string, string> = {
  n: '\n',
  r: '\r',
  t: '\t',
  b: '\b',
  f: '\f',
  v: '\v',
  0: '\0',
};
const CONSTANTS: Record<string, unknown> = {
  true: true,
  false: false,
  null: null,
  undefined: undefined,
  NaN: NaN,
  Infinity: Infinity,
};

class LiteralReader {
  private at = 0;

  constructor(private readonly text: string) {}

  value(): unknown {
    this.skipGaps();
    const next = this.text[this.at];
    if (next === '{') return this.record();
    if (next === '[') return this.list();
    if (next === '"' || next === "'" || next === '`') return this.quoted(next);
    return this.word();
  }

  end(): void {
    this.skipGaps();
    if (this.text[this.at] === ';') this.at++;
    this.skipGaps();
    if (this.at < this.text.length) this.fail();
  }

  private record(): Record<string, unknown> {
    const record: Record<string, unknown> = {};
    this.at++;
    while (!this.closes('}')) {
      const next = this.text[this.at];
      const name = next === '"' || next === "'" ? this.quoted(next) : this.bare(/[\w$-]+/y);
      this.skipGaps();
      if (this.text[this.at++] !== ':') this.fail();
      // An assignment would give a name such as "__proto__" a special meaning.
      Object.defineProperty(record, name, {
        value: this.value(),
        enumerable: true,
        configurable: true,
        writable: true,
      });
      this.comma('}');
    }
    return record;
  }

  private list(): unknown[] {
    const list: unknown[] = [];
    this.at++;
    while (!this.closes(']')) {
      list.push(this.value());
      this.comma(']');
    }
    return list;
  }

  /** Skips the closing bracket if it comes next. */
  private closes(bracket: string): boolean {
    this.skipGaps();
    if (this.at >= this.text.length) this.fail();
    if (this.text[this.at] !== bracket) return false;
    this.at++;
    return true;
  }

  private comma(bracket: string): void {
    this.skipGaps();
    if (this.text[this.at] === ',') this.at++;
    else if (this.text[this.at] !== bracket) this.fail();
  }

  private quoted(quote: string): string {
    let result = '';
    this.at++;
    for (;;) {
      const character = this.text[this.at++];
      if (character === undefined) this.fail();
      if (character === quote) return result;
      result += character === '\\' ? this.escape() : character;
    }
  }

  private escape(): string {
    const character = this.text[this.at++];
    const digits = { u: 4, x: 2 }[character];
    if (digits) {
      const code = this.text.slice(this.at, this.at + digits);
      this.at += digits;
      return String.fromCharCode(parseInt(code, 16));
    }
    if (character === '\n') return '';
    return ESCAPES[character] ?? character;
  }

  private word(): unknown {
    const word = this.bare(/[-+\w.$]+/y);
    if (Object.hasOwn(CONSTANTS, word)) return CONSTANTS[word];
    const number = Number(word);
    if (Number.isNaN(number)) this.fail();
    return number;
  }

  private bare(pattern: RegExp): string {
    pattern.lastIndex = this.at;
    const found = pattern.exec(this.text)?.[0];
    if (!found) this.fail();
    this.at += found.length;
    return found;
  }

  private skipGaps(): void {
    const gaps = /(?:\s|\/\/[^\n]*|\/\*[\s\S]*?\*\/)*/y;
    gaps.lastIndex = this.at;
    this.at += gaps.exec(this.text)?.[0].length ?? 0;
  }

  private fail(): never {
    throw new SyntaxError(
      `Not a data literal at ${this.at}: ${this.text.slice(this.at, this.at + 20)}`,
    );
  }
}
