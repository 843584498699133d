import { mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import { numberField, type SignedInRequest } from '../action.ts';
import { interactions } from '../core/interactions.ts';
import {
  accessToFolder,
  mayMoveTo,
  writableFolderId,
  visibleFolderId,
} from '../folders/folder-tree.ts';
import { isPng, readRecord } from '../incoming.ts';
import { isOwner, isPupil, pupilIdOf } from '../person.ts';
import { accessToSketch, sketchFor } from './rights.ts';
import type { Sketch, SketchType } from './sketch-record.ts';
import { addSketch, setPicture } from './sketch.ts';

const TYPES: SketchType[] = ['CHLK', 'ANIM', 'AWSU', 'UVID', 'CUST'];

/**
 * Saves an item. Fields that weren't sent stay as they are, because each part of the app sends only
 * its own. Without an id, creates an item. Returns undefined if the request is refused.
 */
export function saveSketch(request: SignedInRequest): Sketch | undefined {
  const { account, fields, person, store } = request;
  const id = numberField(request, 'cpId');
  const stored = id > 0 ? sketchFor(person, id, mayChange) : undefined;
  if (id > 0 && !stored) return undefined;
  const changes = changesIn(fields);
  // For videos, this field contains an address, which follows from the video's id.
  const picture = fields.get('image');
  const folder = numberField(request, fields.has('sfId') ? 'sfId' : 'sessionFolderId');
  if (changes === undefined) return undefined;
  // This server draws only its samples: a drawing by a user may contain anything, in any number.
  if (fields.has('canvasJson') && !isPng(picture)) return undefined;
  // A pupil's photos and videos may show classmates. The field comes with every text that is saved.
  if (isPupil(person) && changes.privateContent === false) delete changes.privateContent;
  if (stored) {
    // Only the owner may make an item public or private. The drawing editor always sends "true",
    // which doesn't count.
    if (fields.has('canvasJson') || !isOwner(accessToSketch(person, stored))) {
      delete changes.privateContent;
    }
    // A save in the drawing editor must not move the drawing. Its `sfId` always names the personal
    // folder.
    if (fields.has('sessionFolderId')) {
      if (!mayAdd(accessToFolder(person, folder))) return undefined;
      const { authorId, sessionFolderId } = stored;
      if (!mayMoveTo(person, folder, authorId, sessionFolderId)) return undefined;
      const isInFolder = visibleFolderId(store, sessionFolderId, authorId, account) === folder;
      changes.sessionFolderId = isInFolder ? sessionFolderId : folder;
    }
    if (stored.privateContent && changes.privateContent === false) {
      const { customPracticeId: contentId, sportCodeId } = stored;
      const contentType = 'COMMUNITY_DRILL';
      interactions(store).push({ sportCodeId, contentId, contentType });
    }
    // Lists are sorted by this date, so moving an item must not change it.
    const isMoved = !picture && Object.keys(changes).every((name) => name === 'sessionFolderId');
    const modified = isMoved ? stored.modified : Math.max(Date.now(), stored.modified + 1);
    Object.assign(stored, changes, { modified });
    setPicture(store, stored, picture);
    return stored;
  }
  const made = addSketch(store, {
    customType: 'CHLK',
    ...changes,
    authorId: account.user.userAccountId,
    userProfileId: pupilIdOf(person),
    sessionFolderId: writableFolderId(person, folder),
  });
  setPicture(store, made, picture);
  return made;
}

/** Returns the sent fields as a record, or undefined if one is invalid. */
function changesIn(fields: URLSearchParams): Partial<Sketch> | undefined {
  const changes: Partial<Sketch> = {};
  for (const name of ['title', 'description', 'coachingPoints'] as const) {
    const text = fields.get(name);
    if (text !== null) changes[name] = text;
  }
  for (const name of ['width', 'height', 'sportCodeId', 'sportCategoryId'] as const) {
    const value = fields.get(name);
    if (!value) continue;
    if (!Number.isFinite(Number(value))) return undefined;
    changes[name] = Number(value);
  }
  if (fields.has('privateContent'))
    changes.privateContent = fields.get('privateContent') === 'true';
  const customType = TYPES.find((type) => type === fields.get('customType'));
  if (customType) changes.customType = customType;
  const externalId = fields.get('externalId');
  if (externalId) changes.externalId = externalId;
  return { ...changes, ...drawingIn(fields) };
}

function drawingIn(fields: URLSearchParams): Partial<Sketch> {
  const drawing: Partial<Sketch> = {};
  const template = readRecord(fields.get('template'));
  const document = fields.get('canvasJson');
  if (template) drawing.template = template;
  if (document && readRecord(document)) drawing.document = document;
  return drawing;
}
