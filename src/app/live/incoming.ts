import type { CallMetadata, SocketData } from './socket-data';

/** The parts of a server message that the app reads. */
export interface IncomingMessage {
  method?: string;
  responseData?: unknown;
  responseMessage?: string;
  responseType?: string;
  club?: string;
  broadcastData?: unknown;
  metadata?: CallMetadata;
  /** Set for pings and for requests to reconnect. */
  type?: string;
  message?: string;
  userName?: string;
}

export interface Frame {
  /** Undefined if there is nothing to process. */
  message?: IncomingMessage;
  /** Set if the server reports that it is recovering; "silent" if the user need not know. */
  conflict?: 'silent' | 'shown';
}

/** Parses a text from the socket, including the server's plain-text error messages. */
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

/**
 * Returns the method that the server failed to run. Its name follows the last "r_" or else the last
 * ">".
 */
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
    // Logged below.
  }
  console.log('Not a message of the live connection:', text.slice(0, 200));
  return undefined;
}

export function isPing({ type }: IncomingMessage): boolean {
  return String(type ?? '').includes('Ping');
}

/** Returns whether the server asks its clients to reconnect. */
export function isCloser({ userName, type }: IncomingMessage): boolean {
  return userName === 'KestrovaAdmin' && type === 'Closer';
}

/** Failures of these methods are ignored. */
const UNREPORTED = ['getSupportContact', 'getFacebookFeed', 'viewedEvent'];

export type ErrorKind = 'unsentMessage' | 'intent' | 'other';

/** Returns the kind of failure that a message reports; undefined if there is none to report. */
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
