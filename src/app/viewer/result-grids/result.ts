/**
 * An entry of a result list: either a search result with the record in `data`, or the record
 * itself.
 */
export type Result<T> = T | { data?: T };

export function recordOf<T>(item: Result<T>, isRecord: boolean): T | undefined {
  return isRecord ? (item as T) : (item as { data?: T }).data;
}
