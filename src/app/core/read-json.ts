/**
 * Parses a JSON text. Returns undefined for anything else, such as a web page or an error message
 * in place of a record.
 */
export function readJson<T>(text: string): T | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
