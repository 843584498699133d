import { maxLength, required, type SchemaPath, validate } from '@angular/forms/signals';

/** Splits a name before its first space. A single word is a last name. */
export function splitName(fullName: string): { firstName: string; lastName: string } {
  const blank = Math.max(0, fullName.indexOf(' '));
  return { firstName: fullName.slice(0, blank), lastName: fullName.slice(blank) };
}

/** "ada o'neil-brook" becomes "Ada O'Neil-Brook"; letters inside words stay as typed. */
export function capitalizeName(name: string): string {
  return name.replace(/(?<![\p{L}\p{M}\p{N}_])\p{L}/gu, (letter) => letter.toUpperCase());
}

/** The rules for a full name in every form that asks for one. */
export function nameRules(path: SchemaPath<string>): void {
  const missing = 'Name is required';
  required(path, { message: missing });
  maxLength(path, 100, { message: 'Name cant be longer than 100 characters' });
  longEnough(path, 3, 'Name must be longer than 2 characters', missing);
}

/**
 * Returns the length of a name without spaces around it. A Chinese, Japanese or Korean character
 * counts as two letters, because it stands for a syllable or a word.
 */
export function nameLength(name: string): number {
  const syllables = /[\p{Script=Han}\p{Script=Hiragana}\p{Script=Katakana}\p{Script=Hangul}]/gu;
  return name.trim().replace(syllables, 'xx').length;
}

/** Requires a length of a name; see `nameLength`. */
export function longEnough(
  path: SchemaPath<string>,
  least: number,
  message: string,
  onlyBlanks = message,
): void {
  validate(path, ({ value }) => {
    const length = nameLength(value());
    if (!value() || length >= least) return undefined;
    return { kind: 'minLength', message: length ? message : onlyBlanks };
  });
}
