import type { IncomingMessage } from 'node:http';
import type { UploadedFile } from './action.ts';

const LIMIT = 60 * 1024 * 1024;

export interface Body {
  text: string;
  fields: URLSearchParams;
  files: UploadedFile[];
}

/** Reads a request's body: a form, a multipart form with files, or plain text. */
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
  if (type.startsWith('multipart/form-data'))
    return { text: '', ...(await readForm(content, type)) };
  const text = content.toString('utf8');
  const isForm = type.includes('application/x-www-form-urlencoded');
  return { text, fields: new URLSearchParams(isForm ? text : ''), files: [] };
}

async function readForm(content: Buffer<ArrayBuffer>, type: string): Promise<Omit<Body, 'text'>> {
  const form = await new Response(content, { headers: { 'content-type': type } }).formData();
  const fields = new URLSearchParams();
  const files: UploadedFile[] = [];
  for (const [field, value] of form) {
    if (typeof value === 'string') fields.append(field, value);
    else {
      const { name, type } = value;
      files.push({ field, name, type, content: Buffer.from(await value.arrayBuffer()) });
    }
  }
  return { fields, files };
}
