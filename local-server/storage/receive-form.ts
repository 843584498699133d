import type { IncomingMessage } from 'node:http';

/** Receives the content of a file, piece by piece. */
export interface FileSink {
  write(piece: Buffer): Promise<unknown>;
}

/** In bytes; our own forms have no longer fields. */
const FIELD_LIMIT = 64 * 1024;

/**
 * Reads a multipart form whose last field is a file. `open` gets the other fields and returns where
 * to write the file, which is never kept in memory as a whole. If it returns undefined, the file is
 * skipped.
 */
export async function receiveForm(
  request: IncomingMessage,
  open: (fields: URLSearchParams, name: string) => Promise<FileSink | undefined>,
): Promise<void> {
  const type = request.headers['content-type'] ?? '';
  const boundary = /boundary="?([^";]+)/i.exec(type)?.[1];
  if (!boundary) throw new Error('The form names no boundary.');
  const mark = Buffer.from(`\r\n--${boundary}`);
  const fields = new URLSearchParams();
  /** Undefined before the file, null after it. */
  let sink: { to?: FileSink } | null | undefined;
  let rest = Buffer.from('\r\n');

  for await (const piece of request) {
    if (sink === null) continue;
    rest = Buffer.concat([rest, piece as Buffer]);
    while (sink === undefined) {
      const part = nextPart(rest, mark);
      if (!part) break;
      const { headers, start } = part;
      const field = /\bname="([^"]*)"/.exec(headers)?.[1] ?? '';
      const file = /filename="([^"]*)"/.exec(headers)?.[1];
      if (file !== undefined) {
        sink = { to: await open(fields, file) };
        rest = rest.subarray(start);
        break;
      }
      const end = rest.indexOf(mark, start);
      if (end < 0) break;
      fields.append(field, rest.toString('utf8', start, end));
      rest = rest.subarray(end);
    }
    if (!sink) {
      if (rest.length > FIELD_LIMIT) throw new Error('A field before the file is too long.');
      continue;
    }
    const end = rest.indexOf(mark);
    // The last bytes may be the start of the text that separates two form fields.
    const ready = end < 0 ? Math.max(0, rest.length - mark.length + 1) : end;
    if (ready) await sink.to?.write(rest.subarray(0, ready));
    rest = rest.subarray(ready);
    if (end >= 0) sink = null;
  }
  if (sink !== null) throw new Error('The form ended before its file.');
}

function nextPart(rest: Buffer, mark: Buffer): { headers: string; start: number } | undefined {
  const from = rest.indexOf(mark);
  const gap = from < 0 ? -1 : rest.indexOf('\r\n\r\n', from + mark.length);
  if (gap < 0) return undefined;
  return { headers: rest.toString('utf8', from + mark.length, gap), start: gap + 4 };
}
