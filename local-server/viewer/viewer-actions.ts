import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import {
  type Actions,
  numberField,
  openText,
  Reply,
  type SignedInRequest,
  text,
} from '../action.ts';
import { drills } from '../drills/library.ts';
import { convertedPage } from '../pictures/animation.ts';
import { collection, type Store } from '../store.ts';
import { siteVideoPage, siteVideoScript } from './site-video.ts';

interface SketchReport {
  customPracticeId: number;
  /** Time of the first report for each reason, in epoch ms. */
  flaggedInappropriateMilliseconds?: number;
  flaggedAdvertisementMilliseconds?: number;
  flaggedDuplicateMilliseconds?: number;
}

/** One sample item is reported as advertising. */
const sketchReports = collection<SketchReport>('sketchReports', () => [
  { customPracticeId: 600_016, flaggedAdvertisementMilliseconds: Date.now() - 86_400_000 },
]);

/** Returns the fields of an item's record that tell about reports. */
export function sketchFlags(store: Store, customPracticeId: number): Partial<SketchReport> {
  return sketchReports(store).find((one) => one.customPracticeId === customPracticeId) ?? {};
}

export function clearSketchFlags(store: Store, customPracticeId: number): void {
  const list = sketchReports(store);
  const index = list.findIndex((one) => one.customPracticeId === customPracticeId);
  if (index >= 0) list.splice(index, 1);
}

export const REASONS = ['Inappropriate', 'Advertisement', 'Duplicate'] as const;

/** Returns the reasons in a report. */
export const reasonsOf = ({ fields }: SignedInRequest) =>
  REASONS.filter((reason) => fields.get(`${reason.toLowerCase()}Flag`) === 'true');

function reportSketch(request: SignedInRequest): string {
  const customPracticeId = numberField(request, 'customPracticeId');
  if (!(customPracticeId > 0)) return 'error';
  const reports = sketchReports(request.store);
  let report = reports.find((one) => one.customPracticeId === customPracticeId);
  if (!report) reports.push((report = { customPracticeId }));
  for (const reason of reasonsOf(request)) report[`flagged${reason}Milliseconds`] ??= Date.now();
  return 'success';
}

const animation = (name: string) =>
  openText(() => {
    const file = join(import.meta.dirname, `sample-animations/${name}.svg`);
    return new Reply(readFileSync(file), 200, { 'content-type': 'image/svg+xml' });
  });

/** The page of this animation is incomplete, for trying such a case in the app. */
const CUT_OFF = 'descending-fifties';

export const viewerActions: Actions = {
  'drills/Sketches/Report.do': text(reportSketch),
  'viewer/movies/*/html5a/*': openText(({ store, pathParams: [, file] }) => {
    const name = file.replace(/\.html$/, '');
    const drill = drills(store).find(
      ({ media, oldPracticeCode }) =>
        media.hasHtml5 && (media.fileName ?? oldPracticeCode) === name,
    );
    if (!drill) return new Reply('', 404);
    const page = convertedPage(drill.diagram);
    return new Reply(name === CUT_OFF ? page.slice(0, page.length / 2) : page, 200, {
      'content-type': 'text/html; charset=utf-8',
    });
  }),
  /** Files that contain an attack or are malformed, for trying them in the app. */
  'drills/animations/hostile.svg': animation('hostile'),
  'drills/animations/broken.svg': animation('broken'),
  'embed/player.js': openText(
    () => new Reply(siteVideoScript, 200, { 'content-type': 'text/javascript' }),
  ),
  'embed/*': openText(({ pathParams: [id], fields }) => siteVideoPage(id, fields)),
  /** The help centre's videos are on a host of their own. */
  'video/*': openText(({ pathParams: [id], fields }) => siteVideoPage(id, fields)),
};
