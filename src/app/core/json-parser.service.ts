import { Service } from '@angular/core';

/** Turns texts inside server records into the booleans and numbers that they stand for, in place. */
@Service()
export class JsonParserService {
  /** Converts "true", "false" and everything that reads as a number; an empty text reads as 0. */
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

/** In which people write: whoever types "true" means the word. */
const WORDS = new Set(
  (
    'title publicTitle practiceTitle heading value text name fullName firstName lastName userName ' +
    'folderName conversationTitle organisation comment message description coachingPoints notes ' +
    'about sessNotes purpose shortStory longStory venue equipment coaches duration ' +
    'address1 address2 address3 city state postCode'
  ).split(' '),
);

/** Turns the texts "true" and "false" into truths, in place and at every depth; people's words stay. */
export function parseBooleans(value: unknown): void {
  const isFlag = (entry: unknown) => entry === 'true' || entry === 'false';
  convert(value, (entry, name) => (isFlag(entry) && !WORDS.has(name) ? entry === 'true' : entry));
}

/** Of a drawing and of a film, in which null says something else than a missing field. */
const TELLING = ['template', 'videoThumbnail'];

/** Makes null fields missing ones, in place and at every depth: whatever reads a record knows those. */
export function dropNulls(value: unknown): void {
  if (typeof value !== 'object' || value === null) return;
  const record = value as Record<string, unknown>;
  for (const [key, entry] of Object.entries(record)) {
    if (entry !== null) dropNulls(entry);
    else if (!Array.isArray(value) && !TELLING.includes(key)) record[key] = undefined;
  }
}

/** A list's entries go by the name of the list. */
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
