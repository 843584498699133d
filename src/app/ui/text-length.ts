import { maxLength, required, type SchemaPath, validate } from '@angular/forms/signals';

/**
 * Requires a text between two lengths. Messages begin with the field's name, which may change. An
 * empty field makes the form invalid, but shows no message. The forum's server doesn't count blanks
 * at the ends; others do, so set `countsEnds` for them.
 */
export function textLength(
  path: SchemaPath<string>,
  name: string | (() => string),
  least: number,
  most: number,
  countsEnds = false,
): void {
  const named = (text: string) => (typeof name === 'string' ? name : name()) + text;
  required(path);
  validate(path, ({ value }) => {
    const text = value();
    const { length } = countsEnds && text.trim() ? text : text.trim();
    return text && length < least
      ? { kind: 'minLength', message: named(` must be longer than ${least - 1} characters`) }
      : undefined;
  });
  longest(path, name, most);
}

/** Allows a text of up to `most` characters. */
export function longest(
  path: SchemaPath<string>,
  name: string | (() => string),
  most: number,
): void {
  maxLength(path, most, {
    message: () =>
      `${typeof name === 'string' ? name : name()} must be shorter than ${most} characters`,
  });
}
