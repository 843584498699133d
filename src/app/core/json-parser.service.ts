import { Service } from '@angular/core';

/** Converts texts in server records to booleans and numbers, in place. */
@Service()
export class JsonParserService {
  /**
   * Converts "true", "false" and everything that can be read as a number; an empty text becomes 0.
   */
  strictAll<T>(value: T): T {
    convert(value, (entry) => {
      if (entry === 'true' || entry === 'false') return entry === 'true';
      if (typeof entry !== 'string' && typeof entry !== 'boolean') return entry;
      const number = Number(entry);
      return Number.isNaN(number) ? entry : number;
    });
    return value;
  }

  parseBooleans(value: unknown): void {
    parseBooleans(value);
  }
}

/** Fields that users write in, where "true" is just a word. */
const WORDS = new Set(
  (
    'title publicTitle practiceTitle heading value text name fullName firstName lastName userName ' +
    'folderName conversationTitle organisation comment message description coachingPoints notes ' +
    'about sessNotes purpose shortStory longStory venue equipment coaches duration ' +
    'address1 address2 address3 city state postCode'
  ).split(' '),
);

/**
 * Converts the texts "true" and "false" to booleans, in place and at every depth, except in users'
 * texts.
 */
export function parseBooleans(value: unknown): void {
  const isFlag = (entry: unknown) => entry === 'true' || entry === 'false';
  convert(value, (entry, name) => (isFlag(entry) && !WORDS.has(name) ? entry === 'true' : entry));
}

/** Fields of drawings and videos in which null has another meaning than a missing field. */
const NULLABLE = ['template', 'videoThumbnail'];

/**
 * Removes null values, in place and at every depth, because the code that reads records only
 * expects missing fields.
 */
export function dropNulls(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  const record = value as Record<string, unknown>;
  for (const [key, entry] of Object.entries(record)) {
    if (entry !== null) dropNulls(entry);
    else if (!Array.isArray(value) && !NULLABLE.includes(key)) record[key] = undefined;
  }
}

/** The entries of a list are treated like a field with the list's name. */
function convert(
  value: unknown,
  change: (entry: unknown, name: string) => unknown,
  list?: string,
): void {
  if (typeof value !== 'object' || value === null) return;
  const record = value as Record<string, unknown>;
  for (const [key, entry] of Object.entries(record)) {
    const name = Array.isArray(value) ? (list ?? '') : key;
    if (typeof entry === 'object') convert(entry, change, name);
    else record[key] = change(entry, name);
  }
}
