import { maxLength, minLength, required, type SchemaPath } from '@angular/forms/signals';

/**
 * Requires a text between two lengths. Messages begin with the field's name, which may change. An
 * empty field makes the form invalid, but shows no message.
 */
export function textLength(
  path: SchemaPath<string>,
  name: string | (() => string),
  least: number,
  most: number,
): void {
  const named = (words: string) => (typeof name === 'string' ? name : name()) + words;
  required(path);
  minLength(path, least, { message: () => named(` must be longer than ${least - 1} characters`) });
  maxLength(path, most, { message: () => named(` must be shorter than ${most} characters`) });
}
