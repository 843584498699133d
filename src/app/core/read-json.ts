/** What a text says as JSON; nothing where it is none, as a page or a refusal in place of a record. */
export function readJson<T>(text: string): T | undefined {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
