/*
 * Answers the app's upload forms in place of a cloud storage. The policy is checked as soon as the
 * fields before the file are known, so a refused file is never written. An accepted one goes to a
 * temporary path and is renamed when the form is complete, so that its final path never shows half
 * a file. `refusal` and `upload` carry the outcome from the callback to the answer.
 */
import { type FileHandle, open, rename, rm } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Store } from '../store.ts';
import { BUCKET, objectionTo } from './policy.ts';
import { receiveForm } from './receive-form.ts';
import { unfinishedPath, newFilePath } from './stored-files.ts';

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
  // Browsers ask this before they send a form with an extra header from another origin.
  if (request.method === 'OPTIONS') {
    response.writeHead(204, OPEN).end();
    return;
  }
  const answer = (status: number, body: string) =>
    response.writeHead(status, { ...OPEN, 'content-type': 'application/xml' }).end(body);
  const refuse = (status: number, code: string) =>
    answer(status, `<Error><Code>${code}</Code></Error>`);
  let refusal: string | undefined;
  let upload: { file: FileHandle; unfinished: string; filePath: string; key: string } | undefined;
  try {
    await receiveForm(request, async (form) => {
      const key = form.get('key') ?? '';
      refusal = objectionTo(store, form);
      // Keys such as "standard/upload/users/7/k3f/a.png" lose their first word to become storage
      // paths.
      const filePath = refusal ? undefined : newFilePath(store, key.replace(/^standard/, ''));
      if (!filePath) {
        refusal ??= 'InvalidKey';
        // The rest of the form is still read, but its file is skipped.
        return undefined;
      }
      const unfinished = unfinishedPath(store);
      upload = { file: await open(unfinished, 'w'), unfinished, filePath, key };
      return upload.file;
    });
    // The content must be on the disk before the rename makes it visible.
    await upload?.file.sync();
    await upload?.file.close();
    if (upload) await rename(upload.unfinished, upload.filePath);
  } catch {
    // The form is incomplete, so its file must not be kept.
    await upload?.file.close().catch(() => undefined);
    if (upload) await rm(upload.unfinished, { force: true });
    // If the sender has broken the connection, nobody is left to answer.
    if (!response.destroyed) refuse(400, 'MalformedPOSTRequest');
    return;
  }
  if (!upload) refuse(403, refusal ?? 'AccessDenied');
  else
    answer(201, `<PostResponse><Bucket>${BUCKET}</Bucket><Key>${upload.key}</Key></PostResponse>`);
}
