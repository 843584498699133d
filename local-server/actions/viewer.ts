import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Actions, openText, Reply } from '../action.ts';
import { drills } from '../library.ts';
import { convertedPage } from '../pictures/animation.ts';
import { siteFilmPage, siteFilmScript } from '../site-film.ts';

const animation = (name: string) =>
  openText(() => {
    const file = join(import.meta.dirname, `../samples/animations/${name}.svg`);
    return new Reply(readFileSync(file), 200, { 'content-type': 'image/svg+xml' });
  });

/** This one's page lost its end when it was converted. */
const CUT_OFF = 'descending-fifties';

export const viewerActions: Actions = {
  'viewer/movies/*/html5a/*': openText(({ store, wild: [, file] }) => {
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
  /** What a stranger and a failing export would leave behind. */
  'drills/animations/hostile.svg': animation('hostile'),
  'drills/animations/broken.svg': animation('broken'),
  'embed/player.js': openText(
    () => new Reply(siteFilmScript, 200, { 'content-type': 'text/javascript' }),
  ),
  'embed/*': openText(({ wild: [id], fields }) => siteFilmPage(id, fields)),
};
