import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { mayChange } from '../../src/app/folders/folder-rights.ts';
import {
  type Actions,
  json,
  numberField,
  openText,
  Reply,
  type SignedInRequest,
} from '../action.ts';
import { writableFolderId } from '../folders/folder-tree.ts';
import { isPupil, pupilIdOf } from '../person.ts';
import { accessToSketch } from '../sketches/rights.ts';
import type { Sketch } from '../sketches/sketch-record.ts';
import { makeSketch, setPicture, sketchById, sketches } from '../sketches/sketch.ts';
import { collection } from '../store.ts';

/** Animations that were opened but never saved. They appear in no folder. */
const begun = collection<Sketch>('begunAnimations', () => []);

const refusal = (errorCode: string, errorMessage: string) => ({ errorCode, errorMessage });

function find({ person, store }: SignedInRequest, id: number): Sketch | undefined {
  const isIt = ({ customPracticeId }: Sketch) => customPracticeId === id;
  const sketch = sketchById(store, id) ?? begun(store).find(isIt);
  return sketch && mayChange(accessToSketch(person, sketch)) ? sketch : undefined;
}

function begin(request: SignedInRequest): Sketch {
  const { account, person, store } = request;
  const sketch = makeSketch(store, {
    customType: 'ANIM',
    title: 'New animation',
    sportCodeId: numberField(request, 'sportId') || -1,
    authorId: account.user.userAccountId,
    userProfileId: pupilIdOf(person),
    sessionFolderId: writableFolderId(person, numberField(request, 'folderId')),
    privateContent: isPupil(person) || request.fields.get('privateContent') !== 'false',
  });
  begun(store).push(sketch);
  return sketch;
}

function open(request: SignedInRequest): object {
  const id = numberField(request, 'animatorId');
  const sketch = id > 0 ? find(request, id) : begin(request);
  if (!sketch) {
    return refusal('noAccess', 'You may not open this animation.');
  }
  return {
    animatorId: sketch.customPracticeId,
    uaId: request.account.user.userAccountId,
    folderId: sketch.sessionFolderId,
    privateContent: sketch.privateContent,
    sportId: sketch.sportCodeId,
    title: sketch.title,
    data: sketch.animation ?? '',
  };
}

/** Saves the parts that were sent. The editor saves in three steps, each with another part. */
function save(request: SignedInRequest): object {
  const { account, fields, store } = request;
  const sketch = find(request, numberField(request, 'animatorId'));
  if (!sketch) {
    return refusal('noAccess', 'You may not save this animation.');
  }
  const list = begun(store);
  if (list.includes(sketch)) {
    list.splice(list.indexOf(sketch), 1);
    sketches(store).push(sketch);
  }
  const [width, height] = [numberField(request, 'width'), numberField(request, 'height')];
  if (width > 0 && height > 0) Object.assign(sketch, { width, height });
  sketch.title = fields.get('title') ?? sketch.title;
  sketch.animation = fields.get('data') ?? sketch.animation;
  setPicture(store, sketch, fields.get('imageData'));
  const drawing = fields.get('svgData');
  if (drawing) {
    sketch.svg = drawing;
    sketch.svgSource = `/sketches/${sketch.key}/animation.svg`;
  }
  sketch.modified = Math.max(Date.now(), sketch.modified + 1);
  return { animatorId: sketch.customPracticeId, uaId: account.user.userAccountId };
}

const TYPES = { html: 'text/html', js: 'text/javascript', css: 'text/css' };

/** Serves a file of a small animation editor, which stands in for the outside application. */
const page = (name: string, type: keyof typeof TYPES) =>
  openText(
    () =>
      new Reply(readFileSync(join(import.meta.dirname, 'page', `${name}.${type}`)), 200, {
        'content-type': `${TYPES[type]}; charset=utf-8`,
        'content-security-policy': "default-src 'self'; img-src 'self' data: blob:",
      }),
  );

export const animatorActions: Actions = {
  'drills/Animator/Open.do': json(open),
  'drills/Animator/Save.do': json(save),
  'animator/': page('animator', 'html'),
  'animator/animator.js': page('animator', 'js'),
  'animator/animator.css': page('animator', 'css'),
};
