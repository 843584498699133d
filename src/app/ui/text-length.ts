import { maxLength, minLength, required, type SchemaPath } from '@angular/forms/signals';

/** A required text between two lengths; its messages name the field. An empty one only disables. */
export function textLength(
  path: SchemaPath<string>,
  name: string,
  least: number,
  most: number,
): void {
  required(path);
  minLength(path, least, { message: `${name} must be longer than ${least - 1} characters` });
  maxLength(path, most, { message: `${name} must be shorter than ${most} characters` });
}
