import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Actions, openText, Reply } from '../action.ts';
import { drawDocument } from '../chalkboard/draw-document.ts';
import { animate } from '../pictures/animation.ts';
import { type Diagram, drawDiagram } from '../pictures/diagram.ts';
import { drawDocumentPage, drawUploadCard } from '../pictures/file-picture.ts';
import { surfaceOf } from '../pictures/pitches.ts';
import { element, svg } from '../pictures/svg.ts';
import { plans } from '../planner/plan-store.ts';
import { sendFile, typeOf, type Wanted } from '../send-file.ts';
import { storedFile } from '../storage/stored-files.ts';
import type { Store } from '../store.ts';
import type { Sketch } from './sketch-record.ts';
import { shownSketches, sketches } from './sketch.ts';

const MEDIA = join(import.meta.dirname, '../samples/media');
const SVG = 'image/svg+xml';

interface Picture {
  type: string;
  body: string | Buffer;
}

/**
 * Fits a diagram into any size. It is rotated for upright sizes, and the rest is filled with the
 * colour of the ground.
 */
export function drawShaped(of: Diagram, width: number, height: number): string {
  const isUpright = height > width * 1.2;
  const [long, short] = isUpright ? [height, width] : [width, height];
  const inner = Math.max(Math.min(long, short * 1.5), short);
  const inside = { x: (long - inner) / 2, y: (short - inner / 1.5) / 2, width: inner };
  const turn = isUpright ? `rotate(90) translate(0 ${-width})` : undefined;
  return svg(
    width,
    height,
    element('rect', { width, height, fill: surfaceOf(of.pitch).surround }) +
      element('g', { transform: turn }, drawDiagram(of, { inside })),
  );
}

function pictureOf(store: Store, sketch: Sketch): Picture | undefined {
  const { picture, clip, diagram, document, externalFilePath, title } = sketch;
  const [width, height] = sketch.width > 0 ? [sketch.width, sketch.height] : [640, 360];
  const file = picture && storedFile(store, picture);
  if (file) return { type: 'image/png', body: readFileSync(file) };
  if (clip) return { type: 'image/jpeg', body: readFileSync(join(MEDIA, `${clip}.jpg`)) };
  if (diagram) return { type: SVG, body: drawShaped(diagram, width, height) };
  if (document) return { type: SVG, body: drawDocument(JSON.parse(document)) };
  return externalFilePath ? { type: SVG, body: drawUploadCard(title, width, height) } : undefined;
}

const withKey = (store: Store, key: string) =>
  [...sketches(store), ...shownSketches(store)].find((sketch) => sketch.key === key);

/**
 * Browsers may cache pictures, because the app appends the date of the last change to their
 * address.
 */
const KEPT = { 'cache-control': 'max-age=86400' };

function reply(picture: Picture | undefined): Reply {
  if (!picture) return new Reply('', 404);
  return new Reply(picture.body, 200, { 'content-type': picture.type, ...KEPT });
}

/** All sizes of a picture, "a.png" to "d.png", are the same file. */
export const sketchPictureActions: Actions = {
  'sketches/*/animation.svg': openText(({ store, pathParams: [key] }) => {
    const { diagram, svg } = withKey(store, key) ?? {};
    const body = svg ?? (diagram && animate(diagram));
    // Not cached, because its address stays the same when it changes.
    return new Reply(body ?? '', body ? 200 : 404, { 'content-type': SVG });
  }),
  'sketches/*/*.png': openText(({ store, pathParams: [key] }) => {
    const sketch = withKey(store, key);
    return reply(sketch && pictureOf(store, sketch));
  }),
};

/** Returns a placeholder for the first page of a document: this server can't render documents. */
function documentPicture(store: Store, directory: string): Picture | undefined {
  const plan = plans(store).find((one) => one.directory === directory && one.resourceLocation);
  if (!plan) return undefined;
  const kind = /\.(\w+)$/.exec(plan.resourceLocation)?.[1].toUpperCase() ?? 'FILE';
  return { type: SVG, body: drawDocumentPage(plan.title.replace(/\.\w+$/, ''), kind) };
}

/**
 * Serves uploads on the media host: files below "upload/", and their pictures below "thumbnail/".
 * Returns false if the path isn't one of them.
 */
export function sendUpload({ path, store, request, response }: Wanted): boolean {
  const [, thumbnail, directory, key, name] =
    /^(thumbnail\/)?(upload\/users\/\d+\/(\w+))\/([^/]+)$/.exec(path) ?? [];
  if (!directory) return false;
  const sketch = withKey(store, key);
  const file = storedFile(store, (thumbnail && sketch?.externalFilePath) || `${directory}/${name}`);
  // Most browsers can't show the photos of iPhones (HEIC).
  const isPicture = !!file && /^image\/(?!hei)/.test(typeOf(file));
  if (file && (!thumbnail || isPicture)) {
    sendFile(file, request, response, KEPT);
    return true;
  }
  if (!thumbnail && sketch?.clip) {
    sendFile(join(MEDIA, `${sketch.clip}.mp4`), request, response);
    return true;
  }
  const picture = sketch ? pictureOf(store, sketch) : documentPicture(store, directory);
  if (!picture) return false;
  response.writeHead(200, { 'content-type': picture.type, ...KEPT }).end(picture.body);
  return true;
}
