import type { WsSendData } from '../../live/socket-data';

export type Fields = Record<string, string | number | boolean | undefined>;

/** The connections that an upload uses. */
export interface UploadConnections {
  /** Sends a request to the main server. Resolves to nothing if there is no reply. */
  getApiCall<T>(path: string, fields: Fields, type: 'json' | 'text'): Promise<T | undefined>;
  wsPush(call: WsSendData): void;
  /** Address of the storage, and id of the account that may write to it. */
  bucket: string;
  accessKeyId: string;
}

/** Returns the server's reply; rejects if there is none. */
export async function answerOf<T>(
  { getApiCall }: UploadConnections,
  path: string,
  fields: Fields,
  type: 'json' | 'text' = 'json',
): Promise<T> {
  const reply = await getApiCall<T>(path, fields, type);
  if (reply === undefined) throw new Error('No answer');
  return reply;
}
