/*
 * Feeds a small upload form to `receiveForm` in pieces of chosen sizes and compares the fields,
 * file name and content that come out. The content nearly repeats the separator, so a reader that
 * stops at a partial match would fail.
 */
import { Readable } from 'node:stream';
import { expect, it } from 'vitest';
import { receiveForm } from './receive-form.ts';

/** Contains text that looks like the end of the file. */
const content = Buffer.from('a\r\n--marker\r\n--mark\r\n\r\n--marking');
const form = Buffer.concat([
  Buffer.from('--mark1\r\nContent-Disposition: form-data; name="key"\r\n\r\nstandard/a\r\n'),
  Buffer.from('--mark1\r\nContent-Disposition: form-data; name="file"; filename="a b.png"\r\n\r\n'),
  content,
  Buffer.from('\r\n--mark1--\r\n'),
]);

async function receive(bytes: Buffer, pieceSize: number) {
  const pieces = Array.from({ length: Math.ceil(bytes.length / pieceSize) }, (_, index) =>
    bytes.subarray(index * pieceSize, (index + 1) * pieceSize),
  );
  // `receiveForm` uses only the headers and the stream's pieces, so a plain stream can replace a
  // request.
  const headers = { 'content-type': 'multipart/form-data; boundary=mark1' };
  const got: Buffer[] = [];
  const seen: string[] = [];
  await receiveForm(
    Object.assign(Readable.from(pieces), { headers }) as never,
    async (fields, name) => {
      seen.push(`${fields}`, name);
      return { write: async (piece) => got.push(Buffer.from(piece)) };
    },
  );
  return { content: Buffer.concat(got).toString(), seen };
}

// Single bytes split every separator; 10,000 bytes hold the whole form at once.
it.each([1, 3, 8, 50, 10_000])('reads a form that comes in pieces of %i bytes', async (size) => {
  expect(await receive(form, size)).toEqual({
    content: content.toString(),
    seen: ['key=standard%2Fa', 'a b.png'],
  });
});

it('rejects a form that ends too early', async () => {
  // The ending has 13 bytes, so only its "\r" remains and the separator after the file never
  // comes.
  await expect(receive(form.subarray(0, -12), 16)).rejects.toThrow('before its file');
});
