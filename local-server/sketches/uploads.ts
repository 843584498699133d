import { mayAdd } from '../../src/app/folders/folder-rights.ts';
import {
  type ActionRequest,
  type Actions,
  json,
  numberField,
  openJson,
  Reply,
  type SignedInRequest,
} from '../action.ts';
import { onePlan, planEntry } from '../folders/folder-contents.ts';
import { writableFolderId } from '../folders/folder-tree.ts';
import type { LiveMethods, LiveServer } from '../live.ts';
import {
  isOfAccount,
  isOwner,
  type SignedInPerson,
  owns,
  type Person,
  pupilIdOf,
} from '../person.ts';
import { isTooLong } from '../planner/plan-length.ts';
import type { PlanRecord } from '../planner/plan-record.ts';
import { newPlan, planById, plans } from '../planner/plan-store.ts';
import { accessToPlan, planFor } from '../planner/rights.ts';
import { serverDate } from '../server-date.ts';
import { mediaFacts } from '../storage/media-facts.ts';
import { issuePolicy, type UploadPolicy } from '../storage/policy.ts';
import { storedFile } from '../storage/stored-files.ts';
import { collection, drop, type Store } from '../store.ts';
import { lendVideo, lendStored } from '../viewer/videos.ts';
import { accessToSketch, sketchFor } from './rights.ts';
import type { Sketch } from './sketch-record.ts';
import { makeSketch, sketchById, sketches, sketchRecord } from './sketch.ts';

/** An upload that has begun. Its item is added to a folder only when the file has arrived. */
interface ExpectedUpload {
  id: number;
  userAccountId: number;
  userProfileId: number;
  /** Such as "/upload/users/7/k3f". */
  directory: string;
  sketch?: Sketch;
  plan?: PlanRecord;
}

const expected = collection<ExpectedUpload>('expectedUploads', () => [], 'userAccountId');

/** Time that this server pretends to need for processing a picture or video. */
const WORK_MS = 2500;

function expect(
  person: SignedInPerson,
  id: number,
  record: Pick<ExpectedUpload, 'sketch' | 'plan'>,
): UploadPolicy & { theDirectoryKey: string } {
  const { account, store } = person;
  const { userAccountId } = account.user;
  const key = record.sketch?.key ?? crypto.randomUUID().replaceAll('-', '').slice(0, 12);
  const directory = `/upload/users/${userAccountId}/${key}`;
  const userProfileId = pupilIdOf(person);
  expected(store).push({ id, userAccountId, userProfileId, directory, ...record });
  return { theDirectoryKey: directory, ...issuePolicy(store, `standard${directory}/`) };
}

const expectedBy = (person: Person, id: number): ExpectedUpload | undefined =>
  expected(person.store).find(
    (one) => one.id === id && owns(person, one.userAccountId, one.userProfileId),
  );

/** Whether the person has begun to upload the item with this id. */
export const isOnItsWay = (person: Person, id: number): boolean => !!expectedBy(person, id)?.sketch;

function setUpMedia(request: SignedInRequest): object {
  const { account, fields, person, store } = request;
  const sketch = makeSketch(store, {
    customType: 'AWSU',
    title: fields.get('title') ?? '',
    mimeType: fields.get('fileMimeType') ?? '',
    sportCodeId: numberField(request, 'sportCodeId') || -1,
    authorId: account.user.userAccountId,
    userProfileId: pupilIdOf(person),
    sessionFolderId: writableFolderId(person, numberField(request, 'sessionFolderId')),
  });
  const upload = expect(person, sketch.customPracticeId, { sketch });
  return { ...upload, sketch: sketchRecord(store, sketch) };
}

function setUpDocument(request: SignedInRequest): object {
  const { fields, person } = request;
  const plan: PlanRecord = {
    ...newPlan(person, numberField(request, 'sessionFolderId')),
    title: fields.get('title') ?? '',
    publicTitle: fields.get('title') ?? '',
    purpose: '',
    shortStory: '',
    longStory: '',
    fileType: fields.get('fileType') ?? '',
    sessionType: numberField(request, 'sessionType'),
    sportCodeId: numberField(request, 'sportCodeId') || -1,
    date: serverDate(Date.now()),
    template: '',
    headerFields: [],
    sections: [],
    sessionPractices: [],
  };
  return { ...expect(person, plan.sessionEntityId, { plan }), session: plan };
}

/** Returns an expected upload if its file has arrived, and removes it from the list. */
function arrived(person: SignedInPerson, id: number, path: string): ExpectedUpload | undefined {
  const { store } = person;
  const upload = expectedBy(person, id);
  const isUploaded = !!upload && path.startsWith(`${upload.directory}/`) && storedFile(store, path);
  if (!isUploaded) return undefined;
  drop(expected(store), (one) => one === upload);
  // The folder may have been deleted during a long upload.
  const item = (upload.sketch ?? upload.plan)!;
  item.sessionFolderId = writableFolderId(person, Number(item.sessionFolderId));
  return upload;
}

/** Adds an uploaded document to its folder. Returns the existing plan if that was already done. */
function registerDocument(request: SignedInRequest): PlanRecord | undefined {
  const { fields, person, store } = request;
  const path = fields.get('resourceLocation') ?? '';
  const id = numberField(request, 'seId');
  const upload = arrived(person, id, path);
  if (!upload?.plan) {
    // The app repeats the request if it got no answer.
    const plan = planFor(person, id, mayAdd);
    return plan?.resourceLocation === path ? plan : undefined;
  }
  const { directory, plan } = upload;
  Object.assign(plan, { resourceLocation: path, directory: directory.slice(1) });
  // This tells the app that the document is a file without pages to show.
  if (!path.endsWith('.pdf')) plan.pdfUrl = `standard${path}`;
  plans(store).push(plan);
  return plan;
}

/**
 * Adds an uploaded picture or video to its folder. Returns the existing item if that was already
 * done.
 */
async function registerMedia(request: SignedInRequest): Promise<Sketch | undefined> {
  const { fields, person, store } = request;
  const id = numberField(request, 'cpId');
  const externalFilePath = fields.get('efp') ?? '';
  const sketch = arrived(person, id, externalFilePath)?.sketch;
  if (!sketch) return sketchFor(person, id, isOwner);
  const mimeType = fields.get('mimeType') || sketch.mimeType;
  sketches(store).push(Object.assign(sketch, { externalFilePath, mimeType }));
  await measure(store, sketch);
  return sketch;
}

async function measure(store: Store, sketch: Sketch): Promise<void> {
  const file = storedFile(store, sketch.externalFilePath);
  const { width, height, duration } = (file && (await mediaFacts(file))) || {};
  if (width && height) Object.assign(sketch, { width, height });
  if (duration) sketch.videoDuration = duration;
}

/** Pretends to process a picture or video, then notifies all open apps of its author. */
function process(store: Store, live: LiveServer, sketch: Sketch): void {
  const finish = async () => {
    // If the item was deleted in the meantime, a message would make the app show it again.
    if (sketchById(store, sketch.customPracticeId) !== sketch) return;
    const isVideo = sketch.mimeType.includes('video');
    if (isVideo) sketch.transcodingStatus = '202';
    // The app then loads the pictures again, but the item keeps its place among the newest.
    sketch.modified++;
    store.changed();
    const data = { sketch: sketchRecord(store, sketch) };
    const message = isVideo
      ? { method: 'b_transcodeComplete', broadcastData: data }
      : { method: 'r_lambdaResizeImages', responseType: 'success', responseData: data };
    live.notify((person) => (isOwner(accessToSketch(person, sketch)) ? message : undefined));
  };
  setTimeout(() => void finish().catch(console.error), WORK_MS).unref();
}

/** Accepts a picture or video for processing. The live connection reports when it is done. */
const finalise = json(async (request) => {
  const { fields, live, store } = request;
  const sketch = await registerMedia(request);
  if (!sketch) return 'error';
  if (fields.get('overwriteExisting') === 'true') process(store, live, sketch);
  return { accepted: sketch.customPracticeId };
});

/** Returns a temporary address for a document if the user or guest may see its plan. */
function lendDocument(request: ActionRequest): unknown {
  const { fields, person, store } = request;
  const path = /\/upload\/users\/.+$/.exec(fields.get('pdfUrl') ?? '')?.[0] ?? '';
  const plan = plans(store).find(
    (one) => path && [one.resourceLocation, one.pdfUrl].includes(path),
  );
  if (!plan || !accessToPlan(person, plan)) return new Reply('', 404);
  const name = fields.get('wantedDownloadFileName') ?? '';
  return { expiringUrl: lendStored(store, path, Number(fields.get('ex')) || 15, name) };
}

/** Returns temporary addresses for an uploaded video if the user may see its item. */
export function lendSketchVideo(request: SignedInRequest): unknown {
  const { store } = request;
  const sketch = sketchFor(request.person, numberField(request, 'cpId'));
  if (!sketch) return {};
  const minutes = numberField(request, 'em') || 15;
  if (sketch.clip) return lendVideo(store, sketch.clip, minutes);
  if (!storedFile(store, sketch.externalFilePath)) return {};
  const address = lendStored(store, sketch.externalFilePath, minutes);
  return { expiringUrl: address, mp4ExpiringUrl: address };
}

/**
 * Adds an uploaded document, or changes the texts of a plan. Fields that weren't sent stay as they
 * are.
 */
function saveSession(request: SignedInRequest): unknown {
  const { fields, person } = request;
  if (fields.has('resourceLocation')) return registerDocument(request) ? onePlan(request) : 'error';
  const plan = planFor(person, numberField(request, 'seId'), mayAdd);
  if (!plan) return 'error';
  const names = ['title', 'publicTitle', 'purpose', 'shortStory', 'longStory'];
  const texts = Object.fromEntries(names.map((name) => [name, fields.get(name) ?? plan[name]]));
  if (isTooLong({ ...plan, ...texts }, plan)) return 'error';
  const now = Date.now();
  Object.assign(plan, texts, { modifiedMillis: now, modifiedTime: now });
  return onePlan(request);
}

export const uploadActions: Actions = {
  'drills/Sketch/SetupAws.do': json(setUpMedia),
  'drills/Session/SetupAws.do': json(setUpDocument),
  'drills/Sketch/LambdaResizeImages.do': finalise,
  'drills/Sketch/DesktopTranscodeVideo.do': finalise,
  'drills/Sketch/MobileTranscodeVideo.do': finalise,
  'drills/Sketch/SaveExternalFilePath.do': json(async (request) => {
    const { live, store } = request;
    const sketch = await registerMedia(request);
    if (!sketch) return 'error';
    process(store, live, sketch);
    return sketchRecord(store, sketch);
  }),
  'drills/Newsletter/GetPdfEmbedableTempUrl.do': openJson(lendDocument),
  'drills/Session/Save.do': json(saveSession),
  'drills/Session/MakePdfThumbs.do': json((request) => {
    const plan = planFor(request.person, numberField(request, 'seId'), mayAdd);
    return plan ? onePlan(request) : 'error';
  }),
};

const isSamePath = (sent: unknown, stored: unknown) => !!stored && sent === stored;

/**
 * Live connections of phones identify a class but not the pupil. The file's path proves who
 * uploaded it, because nobody else can guess it.
 */
export const uploadMethods: LiveMethods = {
  /** Called after the HTTP request that has added the file. */
  sketchSaveExternalFilePath: ({ data, live, person, store }) => {
    const sketch = sketchById(store, Number(data.customPracticeId));
    const isOwn = isOfAccount(person, sketch?.authorId);
    if (!sketch || !isOwn || !isSamePath(data.externalFilePath, sketch.externalFilePath))
      throw new Error('This file is not there.');
    process(store, live, sketch);
    return { responseData: { sketch: sketchRecord(store, sketch) } };
  },
  sessionSave: ({ data, person, store }) => {
    const plan = planById(store, Number(data.sessionEntityId));
    const isOwn = isOfAccount(person, plan?.ownerId);
    if (!plan || !isOwn || !isSamePath(data.resourceLocation, plan.resourceLocation))
      throw new Error('There is no such document.');
    return { responseData: { session: planEntry(person, plan) } };
  },
};
