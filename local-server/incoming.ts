/*
 * What people send as JSON, wherever it comes in. Other people's apps read it as it was sent, and so does
 * this server: a title that is no text, or a record that never ends, would stop them and not its sender.
 */

/** Records lie in lists in records; no real one is nearly as deep. */
const DEPTH = 100;

/** What is a text in every record that has it. */
const TEXTS = new Set([
  ...['title', 'publicTitle', 'purpose', 'shortStory', 'longStory', 'description'],
  ...['method', 'uuid', 'userHash', 'userQuery', 'about'],
]);

function isSound(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || !value) return true;
  return (
    depth < DEPTH &&
    Object.entries(value).every(([name, one]) =>
      one && TEXTS.has(name) ? typeof one === 'string' : isSound(one, depth + 1),
    )
  );
}

/** The record in a text; absent when it is broken, or holds what no record holds. */
export function readRecord<T extends object>(text: string | null | undefined): T | undefined {
  try {
    const value = JSON.parse(text ?? '');
    return value && typeof value === 'object' && isSound(value) ? value : undefined;
  } catch {
    return undefined;
  }
}
