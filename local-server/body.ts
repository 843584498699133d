import type { IncomingMessage } from 'node:http';
import type { UploadedFile } from './action.ts';

const LIMIT = 60 * 1024 * 1024;

export interface Body {
  text: string;
  fields: URLSearchParams;
  files: UploadedFile[];
}

/** Reads a request's body: a form, a multipart form with its files, or plain text. */
export async function readBody(request: IncomingMessage): Promise<Body> {
  const parts: Buffer[] = [];
  let size = 0;
  for await (const part of request) {
    size += part.length;
    if (size > LIMIT) throw new Error('The request is too large.');
    parts.push(part);
  }
  const content = Buffer.concat(parts);
  const type = request.headers['content-type'] ?? '';
  const boundary = /multipart\/form-data.*boundary="?([^";]+)/i.exec(type)?.[1];
  if (boundary) return { text: '', ...readMultipart(content, boundary) };
  const text = content.toString('utf8');
  const isForm = type.includes('application/x-www-form-urlencoded');
  return { text, fields: new URLSearchParams(isForm ? text : ''), files: [] };
}

function readMultipart(content: Buffer, boundary: string): Omit<Body, 'text'> {
  const fields = new URLSearchParams();
  const files: UploadedFile[] = [];
  const mark = Buffer.from(`--${boundary}`);
  let start = content.indexOf(mark);
  while (start >= 0) {
    const end = content.indexOf(mark, start + mark.length);
    if (end < 0) break;
    // Between two marks: a line break, headers, an empty line, the value, a line break.
    const part = content.subarray(start + mark.length + 2, end - 2);
    const gap = part.indexOf('\r\n\r\n');
    const headers = part.subarray(0, gap).toString('utf8');
    const value = part.subarray(gap + 4);
    const field = /name="([^"]*)"/.exec(headers)?.[1] ?? '';
    const name = /filename="([^"]*)"/.exec(headers)?.[1];
    if (name === undefined) fields.append(field, value.toString('utf8'));
    else {
      const type = /content-type:\s*([^\r\n]+)/i.exec(headers)?.[1] ?? 'application/octet-stream';
      files.push({ field, name, type, content: Buffer.from(value) });
    }
    start = end;
  }
  return { fields, files };
}
