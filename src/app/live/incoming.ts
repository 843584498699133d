import type { CallMetadata, SocketData } from './socket-data';

/** A message as the server sends it, as far as the app reads it. */
export interface IncomingMessage {
  method?: string;
  responseData?: unknown;
  responseMessage?: string;
  responseType?: string;
  club?: string;
  broadcastData?: unknown;
  metadata?: CallMetadata;
  /** Of pings and closers. */
  type?: string;
  message?: string;
  userName?: string;
}

export interface Frame {
  /** Absent when there is nothing to go on with. */
  message?: IncomingMessage;
  /** The server is recovering; "silent" when the user need not know. */
  conflict?: 'silent' | 'shown';
}

/** Reads what came over the socket, the server's texts about its own troubles included. */
export function readFrame(text: string): Frame {
  const lower = text.toLowerCase();
  if (lower.includes('error invoking')) {
    const method = methodIn(text);
    if (method) return { message: { method: `r_${method}`, responseType: 'error' } };
  } else if (lower.includes('error: 999:')) {
    console.log('The live server reports', text.slice(0, 200));
  } else if (lower.includes('conflict with recovery')) {
    if (!lower.includes('r_clubregistrationoptionanswers')) return { conflict: 'shown' };
    return { message: parse(text), conflict: 'silent' };
  }
  return { message: parse(text) };
}

/** The method that the server failed to run: after its last "r_", else after the last ">". */
function methodIn(text: string): string {
  const reply = text.lastIndexOf('r_');
  if (reply >= 0) return text.slice(reply + 2).split(/\s/)[0];
  const mark = text.lastIndexOf('>');
  return mark < 0
    ? ''
    : text
        .slice(mark + 1)
        .split('\n')[0]
        .trim();
}

function parse(text: string): IncomingMessage | undefined {
  try {
    const message: unknown = JSON.parse(text);
    if (typeof message === 'object' && message) return message;
  } catch {
    // Told below.
  }
  console.log('Not a message of the live connection:', text.slice(0, 200));
  return undefined;
}

export function isPing({ type }: IncomingMessage): boolean {
  return String(type ?? '').includes('Ping');
}

/** The server asks its clients to drop the connection and connect anew. */
export function isCloser({ userName, type }: IncomingMessage): boolean {
  return userName === 'KestrovaAdmin' && type === 'Closer';
}

/** Errors that are nobody's concern. */
const UNREPORTED = ['getSupportContact', 'getFacebookFeed', 'viewedEvent'];

export type ErrorKind = 'unsentMessage' | 'intent' | 'other';

/** What kind of failure a message reports, if any. */
export function errorKind(message: IncomingMessage): ErrorKind | undefined {
  if (message.responseType !== 'error') return undefined;
  const text = String(message.responseMessage ?? '');
  if (UNREPORTED.some((known) => text.includes(known))) return undefined;
  if (text.includes('sendMessageMkII')) return 'unsentMessage';
  return text.includes('Intent') ? 'intent' : 'other';
}

export function toSocketData(
  message: IncomingMessage,
  client: { userAccountId?: number; clubCode?: string },
): SocketData {
  const { method, responseData, responseMessage, responseType, broadcastData, metadata } = message;
  return {
    method,
    data: responseData ?? { message: responseMessage },
    userAccountId: client.userAccountId,
    clubCode: message.club ?? client.clubCode,
    broadcastData,
    responseType,
    responseMessage,
    metadata,
  };
}
