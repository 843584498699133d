import { type Actions, json, numberField, type SignedInRequest } from '../action.ts';
import { diagramDocument } from '../chalkboard/diagram-document.ts';
import { showsItem } from '../planner/plan-drills.ts';
import { plans } from '../planner/plan-store.ts';
import { serverDate } from '../server-date.ts';
import { copyStored, removeStored } from '../storage/stored-files.ts';
import type { Store } from '../store.ts';
import { sketchPictureActions } from './pictures.ts';
import { mayCopySketch, mayEditSketch, maySeeSketch, pupilIdOf } from './rights.ts';
import { mayAddTo, saveSketch } from './save-sketch.ts';
import {
  addSketch,
  shownSketches,
  type Sketch,
  sketchById,
  sketches,
  sketchRecord,
} from './sketch.ts';

const REFUSED = 'error';

type Test = (request: SignedInRequest, sketch: Sketch) => boolean;

/** The item that a request names, if this person has that right to it. */
function named(request: SignedInRequest, may: Test): Sketch | undefined {
  const sketch = sketchById(request.store, numberField(request, 'cpId'));
  return sketch && may(request, sketch) ? sketch : undefined;
}

/** The copy lies beside its original where that is allowed. */
function copySketch(request: SignedInRequest, original: Sketch): Sketch {
  const { account, store } = request;
  const {
    customPracticeId: _id,
    created: _made,
    modified: _changed,
    key: _key,
    ...rest
  } = original;
  const copy = addSketch(store, {
    ...structuredClone(rest),
    authorId: account.user.userAccountId,
    userProfileId: pupilIdOf(request),
    privateContent: true,
    poorQuality: false,
    sessionFolderId: mayAddTo(request, original.sessionFolderId)
      ? original.sessionFolderId
      : Number(account.user['psfId']),
  });
  copy.svgSource = copy.svgSource.replace(original.key, copy.key);
  copy.externalFilePath = copy.externalFilePath.replace(original.key, copy.key);
  copyStored(store, original.externalFilePath, copy.externalFilePath);
  return copy;
}

/** Nobody finds it any more; plans that show it still do. */
export function removeSketch(store: Store, sketch: Sketch): void {
  const list = sketches(store);
  list.splice(list.indexOf(sketch), 1);
  const isShown = plans(store).some((plan) => showsItem(plan, sketch.customPracticeId));
  if (isShown) shownSketches(store).push(sketch);
  else removeStored(store, sketch.externalFilePath);
}

/** Samples are drawn from records of their own until somebody saves them. */
function documentOf({ diagram, document, template }: Sketch): object | undefined {
  if (document) return JSON.parse(document);
  return diagram && template ? diagramDocument(diagram) : undefined;
}

export const sketchActions: Actions = {
  ...sketchPictureActions,
  'drills/SaveCustomPractice.do': json((request) => {
    const saved = saveSketch(request);
    return saved ? sketchRecord(request.store, saved) : REFUSED;
  }),
  'drills/JSON/CustomPractice.do': json((request) => {
    const sketch = named(request, maySeeSketch);
    return sketch ? sketchRecord(request.store, sketch) : REFUSED;
  }),
  /** The drawing itself, for the editor. Without one, or for others, there is nothing to draw on. */
  'drills/EditCustomPractice.do': json((request) => {
    const sketch = named(request, mayEditSketch);
    const document = sketch && documentOf(sketch);
    return document ? { ...document, modified: serverDate(sketch.modified) } : {};
  }),
  'drills/DeleteCustomPractice.do': json((request) => {
    const sketch = named(request, mayEditSketch);
    if (!sketch) return REFUSED;
    removeSketch(request.store, sketch);
    return { deleted: sketch.customPracticeId };
  }),
  'drills/ChalkBoard/Copy.do': json((request) => {
    const original = named(request, mayCopySketch);
    return original ? sketchRecord(request.store, copySketch(request, original)) : REFUSED;
  }),
};
