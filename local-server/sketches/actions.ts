import { type Access, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import { type Actions, json, numberField, type SignedInRequest } from '../action.ts';
import { diagramDocument } from '../chalkboard/diagram-document.ts';
import { writableFolderId, visibleFolderId } from '../folders/folder-tree.ts';
import { type SignedInPerson, type Person, pupilIdOf } from '../person.ts';
import { forgetHidden, showsItem } from '../planner/plan-items.ts';
import { plans } from '../planner/plan-store.ts';
import { serverDate } from '../server-date.ts';
import { pictureFiles } from '../storage/picture-files.ts';
import { copyStored, removeStored } from '../storage/stored-files.ts';
import { drop, type Store } from '../store.ts';
import { sketchPictureActions } from './pictures.ts';
import { sketchFor } from './rights.ts';
import { saveSketch } from './save-sketch.ts';
import type { Sketch } from './sketch-record.ts';
import { addSketch, shownSketches, sketches, sketchRecord } from './sketch.ts';

const REFUSED = 'error';

/** Returns the item in the request if the user may see it or, with `may`, has that right. */
const named = (request: SignedInRequest, may?: (access?: Access) => boolean) =>
  sketchFor(request.person, numberField(request, 'cpId'), may);

/**
 * Copies an item into the folder of the original, or into the personal folder if the user may not
 * add to that one.
 */
function copySketch(person: SignedInPerson, original: Sketch): Sketch {
  const { account, store } = person;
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
    userProfileId: pupilIdOf(person),
    privateContent: true,
    poorQuality: false,
    sessionFolderId: writableFolderId(person, original.sessionFolderId),
  });
  copy.svgSource = copy.svgSource.replace(original.key, copy.key);
  copy.externalFilePath = copy.externalFilePath.replace(original.key, copy.key);
  copyStored(store, original.externalFilePath, copy.externalFilePath);
  if (original.picture) {
    copy.picture = pictureFiles.drawing(copy);
    copyStored(store, original.picture, copy.picture);
  }
  return copy;
}

const isInPlan = (store: Store, { customPracticeId }: Sketch) =>
  plans(store).some((plan) => showsItem(plan, customPracticeId));

function removeFiles(store: Store, { externalFilePath, picture }: Sketch): void {
  for (const path of [externalFilePath, picture]) removeStored(store, path ?? '');
}

/** Deletes an item. If a plan shows it, its record and files are kept for that plan. */
export function removeSketch(store: Store, sketch: Sketch): void {
  drop(sketches(store), (one) => one === sketch);
  if (isInPlan(store, sketch)) shownSketches(store).push(sketch);
  else removeFiles(store, sketch);
}

/** Call this after plans were deleted. It removes the deleted items that were kept for them. */
export function removeUnshown(store: Store): void {
  const gone = shownSketches(store).filter((sketch) => !isInPlan(store, sketch));
  for (const sketch of gone) removeFiles(store, sketch);
  drop(shownSketches(store), (sketch) => gone.includes(sketch));
}

/**
 * Returns a drawing for the editor. Samples are converted from their diagram until somebody saves
 * them.
 */
function documentOf({ diagram, document, template }: Sketch): object | undefined {
  if (document) return JSON.parse(document);
  return diagram && template ? diagramDocument(diagram) : undefined;
}

/** Returns an item in the form that the app reads, with the folder in which the person finds it. */
const recordFor = ({ account, store }: Person, sketch: Sketch) => ({
  ...sketchRecord(store, sketch),
  sessionFolderId: visibleFolderId(store, sketch.sessionFolderId, sketch.authorId, account),
});

export const sketchActions: Actions = {
  ...sketchPictureActions,
  'drills/SaveCustomPractice.do': json((request) => {
    const saved = saveSketch(request);
    return saved ? recordFor(request.person, saved) : REFUSED;
  }),
  'drills/JSON/CustomPractice.do': json((request) => {
    const sketch = named(request);
    return sketch ? recordFor(request.person, sketch) : REFUSED;
  }),
  /**
   * Returns a drawing for the editor, or an empty record if there is none or the user may not edit
   * it.
   */
  'drills/EditCustomPractice.do': json((request) => {
    const sketch = named(request, mayChange);
    const document = sketch && documentOf(sketch);
    return document ? { ...document, modified: serverDate(sketch.modified) } : {};
  }),
  'drills/DeleteCustomPractice.do': json((request) => {
    const sketch = named(request, mayChange);
    if (!sketch) return REFUSED;
    forgetHidden(request.store, sketch);
    removeSketch(request.store, sketch);
    return { deleted: sketch.customPracticeId };
  }),
  'drills/ChalkBoard/Copy.do': json((request) => {
    const original = named(request, mayAdd);
    return original ? sketchRecord(request.store, copySketch(request.person, original)) : REFUSED;
  }),
};
