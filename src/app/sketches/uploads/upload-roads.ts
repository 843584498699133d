import type { WsSendData } from '../../live/socket-data';

export type Fields = Record<string, string | number | boolean | undefined>;

/** By which roads an upload reaches the outside. */
export interface UploadRoads {
  /** A read of the main server; nothing when it gives no reply. */
  getApiCall<T>(path: string, fields: Fields, type: 'json' | 'text'): Promise<T | undefined>;
  wsPush(call: WsSendData): void;
  /** The bucket's address, and the id of the account that may write to it. */
  bucket: string;
  accessKeyId: string;
}

/** The server's answer; fails where none came. */
export async function answerOf<T>(
  { getApiCall }: UploadRoads,
  path: string,
  fields: Fields,
  type: 'json' | 'text' = 'json',
): Promise<T> {
  const reply = await getApiCall<T>(path, fields, type);
  if (reply === undefined) throw new Error('No answer');
  return reply;
}
