import { type FileHandle, open, rename, rm } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Store } from '../store.ts';
import { BUCKET, objectionTo } from './policy.ts';
import { receiveForm } from './receive-form.ts';
import { uploadPath, newFilePath } from './stored-files.ts';

/** Allows uploads from pages of other origins, with the header that the app adds. */
const OPEN = {
  'access-control-allow-origin': '*',
  'access-control-allow-methods': 'POST',
  'access-control-allow-headers': 'x-requested-with',
};

export const STORAGE_PATH = `storage/${BUCKET}`;

/** Stands in for the cloud storage: accepts forms with a signed policy and stores their files. */
export async function receiveUpload(
  store: Store,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  if (request.method === 'OPTIONS') {
    response.writeHead(204, OPEN).end();
    return;
  }
  const answer = (status: number, body: string) =>
    response.writeHead(status, { ...OPEN, 'content-type': 'application/xml' }).end(body);
  const refuse = (status: number, code: string) =>
    answer(status, `<Error><Code>${code}</Code></Error>`);
  let refusal: string | undefined;
  let arriving: { file: FileHandle; from: string; filePath: string; key: string } | undefined;
  try {
    await receiveForm(request, async (form) => {
      const key = form.get('key') ?? '';
      refusal = objectionTo(store, form);
      const filePath = refusal ? undefined : newFilePath(store, key.replace(/^standard/, ''));
      if (!filePath) {
        refusal ??= 'InvalidKey';
        return undefined;
      }
      const from = uploadPath(store);
      arriving = { file: await open(from, 'w'), from, filePath, key };
      return arriving.file;
    });
    await arriving?.file.sync();
    await arriving?.file.close();
    if (arriving) await rename(arriving.from, arriving.filePath);
  } catch {
    // The form is incomplete, so its file must not be kept.
    await arriving?.file.close().catch(() => undefined);
    if (arriving) await rm(arriving.from, { force: true });
    if (!response.destroyed) refuse(400, 'MalformedPOSTRequest');
    return;
  }
  if (!arriving) refuse(403, refusal ?? 'AccessDenied');
  else
    answer(
      201,
      `<PostResponse><Bucket>${BUCKET}</Bucket><Key>${arriving.key}</Key></PostResponse>`,
    );
}
