import { maxLength, minLength, required, type SchemaPath } from '@angular/forms/signals';

/**
 * A required text between two lengths; its messages name the field, which may change its name. An empty
 * one only disables.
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
