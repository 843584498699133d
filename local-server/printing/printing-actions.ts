import { randomBytes } from 'node:crypto';
import { writeFile } from 'node:fs/promises';
import { mayAdd } from '../../src/app/folders/folder-rights.ts';
import {
  type ActionRequest,
  type Actions,
  numberField,
  openText,
  Reply,
  type SignedInRequest,
  text,
} from '../action.ts';
import { readAddress } from '../address.ts';
import { isPng } from '../incoming.ts';
import { mayChangeData } from '../own-calls.ts';
import { removePage } from '../planner/plan-store.ts';
import { planFor } from '../planner/rights.ts';
import { pictureFiles, storePicture } from '../storage/picture-files.ts';
import { newFilePath, removeStored, storedFile } from '../storage/stored-files.ts';
import type { Store } from '../store.ts';

/**
 * Returns the file of the picture at an address such as "upload/plans/f3a/i/a.png". All sizes are
 * the same picture.
 */
export function storedPage(path: string, store: Store): string | undefined {
  const directory = /^\/?(?:thumbnail\/)?(upload\/plans\/[\w-]+)\/i\/[a-d]\.png$/.exec(path)?.[1];
  return directory && storedFile(store, pictureFiles.page(`/${directory}`));
}

const editablePlan = (request: SignedInRequest) =>
  planFor(request.person, numberField(request, 'seId'), mayAdd);

function createThumbnails(request: SignedInRequest): string {
  const plan = editablePlan(request);
  const image = request.fields.get('imageData');
  if (!plan || !isPng(image)) return 'error';
  removePage(request.store, plan);
  // Each new picture gets a new folder, because browsers cache the old one.
  plan.directory = `/upload/plans/${randomBytes(12).toString('hex')}`;
  storePicture(request.store, pictureFiles.page(plan.directory), image);
  return 'success';
}

/** Stores the PDF of a plan in place of the previous one. */
async function uploadPdf(request: SignedInRequest): Promise<string> {
  const { files, fields, store } = request;
  const plan = editablePlan(request);
  const file = files.find(({ field }) => field === 'uploadFile')?.content;
  if (!plan || !file?.subarray(0, 5).equals(Buffer.from('%PDF-'))) return 'error';
  // Phones open it without a session, so its address must be impossible to guess.
  const path = `/upload/users/${plan.ownerId}/${randomBytes(12).toString('hex')}/plan.pdf`;
  await writeFile(newFilePath(store, path)!, file, { flush: true });
  if (plan.pdfUrl !== plan.resourceLocation) removeStored(store, plan.pdfUrl ?? '');
  plan.pdfUrl = path;
  plan.publicTitle = fields.get('publicTitle') || plan.publicTitle;
  return 'success';
}

/**
 * Serves pictures that a script can't read from another host. Only this server's own pictures are
 * allowed, because otherwise any page could read from this machine's network, and no actions.
 */
const proxy = (field: string) => async (request: ActionRequest) => {
  const { fields, origin, ownOrigin } = request;
  const address = URL.parse(fields.get(field) ?? '', origin);
  const isOther = address?.origin !== origin;
  if (isOther || mayChangeData('GET', readAddress(address.pathname).path))
    return new Reply('', 403);
  // Don't use `origin` here: it comes from the browser and may name another server.
  const picture = await fetch(ownOrigin + address.pathname, { redirect: 'manual' });
  const type = picture.headers.get('content-type') ?? '';
  if (!picture.ok || !type.startsWith('image/')) return new Reply('', 404);
  return new Reply(Buffer.from(await picture.arrayBuffer()), 200, { 'content-type': type });
};

export const printingActions: Actions = {
  'drills/Session/CreateThumbnails.do': text(createThumbnails),
  'drills/Session/UploadPDF.do': text(uploadPdf),
  'drills/i/v5/imageProxy.jsp': openText(proxy('url')),
  'corvane/proxy/imgProxy.jsp': openText(proxy('imgURL')),
};
