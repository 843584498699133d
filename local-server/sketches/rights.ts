import { type Access, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import { isAttached } from '../answers/answers.ts';
import { accessThrough } from '../folders/folder-tree.ts';
import { isChief, isOfAccount, isStaff, owns, type Person } from '../person.ts';
import type { Sketch } from './sketch-record.ts';
import { sketchById } from './sketch.ts';

/**
 * Returns a person's rights on a drawing, video or picture, or undefined if they may not see it.
 * Everybody who may add to its folder may also copy it.
 */
export function accessToSketch(person: Person, sketch: Sketch): Access | undefined {
  const { authorId, customPracticeId: id, privateContent, sessionFolderId, userProfileId } = sketch;
  if (owns(person, authorId, userProfileId)) return 'owner';
  // Pupils of a class share the folder, but not each other's content.
  const isOtherPupils = isOfAccount(person, authorId);
  const inFolder = isOtherPupils ? undefined : accessThrough(person, sessionFolderId, authorId);
  if (isChief(person) || mayChange(inFolder)) return 'edit';
  if (mayAdd(inFolder)) return 'contribute';
  const isReader = !privateContent || isStaff(person) || inFolder;
  return isReader || isAttached(person.store, 'customPracticeIds', id, authorId)
    ? 'view'
    : undefined;
}

/** Returns the item if the person may see it or, with `may`, has that right. */
export function sketchFor(
  person: Person,
  id: number,
  may: (access?: Access) => boolean = Boolean,
): Sketch | undefined {
  const sketch = sketchById(person.store, id);
  return sketch && may(accessToSketch(person, sketch)) ? sketch : undefined;
}
