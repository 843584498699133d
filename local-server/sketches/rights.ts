import { type Access, mayAdd, mayChange } from '../../src/app/folders/folder-rights.ts';
import { accessToFolder } from '../folders/folder-tree.ts';
import { isChief, isOfAccount, isStaff, owns, type Person } from '../person.ts';
import { sketchById } from './sketch.ts';
import type { Sketch } from './sketch-record.ts';

/**
 * What somebody may do with a drawing, film or picture; nothing for who must not see it. Who may add to its
 * folder may also copy it, since that starts something new.
 */
export function accessToSketch(person: Person, sketch: Sketch): Access | undefined {
  const { authorId, privateContent, sessionFolderId, userProfileId } = sketch;
  if (owns(person, authorId, userProfileId)) return 'owner';
  // In a class's account the folder belongs to all pupils, but what lies in it to one of them.
  const isOtherPupils = isOfAccount(person, authorId);
  const inFolder = isOtherPupils ? undefined : accessToFolder(person, sessionFolderId);
  if (isChief(person) || mayChange(inFolder)) return 'edit';
  if (mayAdd(inFolder)) return 'contribute';
  return !privateContent || isStaff(person) || inFolder ? 'view' : undefined;
}

/** The item of that number, for who may see it, or do with it what is wanted. */
export function sketchFor(
  person: Person,
  id: number,
  may: (access?: Access) => boolean = Boolean,
): Sketch | undefined {
  const sketch = sketchById(person.store, id);
  return sketch && may(accessToSketch(person, sketch)) ? sketch : undefined;
}
