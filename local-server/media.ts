import { drillPictures } from './drills/library.ts';
import { reelPictureAt } from './engagement/reels.ts';
import { chosenPortrait } from './frame/pictures.ts';
import { packedFor } from './packed.ts';
import { introductionAt } from './pictures/introduction.ts';
import { drawMedia, type MediaSource } from './pictures/media.ts';
import { planPictures } from './plans/published-plans.ts';
import { storedPage } from './printing/printing-actions.ts';
import { accounts } from './samples/accounts.ts';
import { sendFile, type Wanted } from './send-file.ts';
import { videoStill } from './viewer/video-stills.ts';

const people: MediaSource = (store) => ({
  personByFolder: (folder) =>
    accounts(store).find(({ user }) => user.usersDirectory === folder && user.hasProfileImage)?.user
      .userAccountId,
});

/** Sections whose records have pictures. The first one that finds a picture's record is used. */
const sources: MediaSource[] = [people, drillPictures, planPictures];

/** Serves the pictures of the media host. Returns false if the path isn't one of them. */
export function sendMedia({ path, store, request, response }: Wanted): boolean {
  const file = chosenPortrait(path, store) ?? storedPage(path, store);
  if (file) {
    sendFile(file, request, response);
    return true;
  }
  const still = videoStill(path);
  if (still) {
    response.writeHead(200, { 'content-type': still.type }).end(still.body);
    return true;
  }
  const finders = sources.map((source) => source(store));
  const introduction = introductionAt(`/${path.replace(/^\/+/, '')}`) ?? reelPictureAt(path);
  const media = introduction
    ? { type: 'image/svg+xml', body: introduction }
    : drawMedia(path, {
        drillByFile: (...of) => first(finders, (source) => source.drillByFile?.(...of)),
        itemByFolder: (...of) => first(finders, (source) => source.itemByFolder?.(...of)),
        personByFolder: (...of) => first(finders, (source) => source.personByFolder?.(...of)),
      });
  if (!media) return false;
  const { body, headers } = packedFor(request, media.type, media.body);
  response
    .writeHead(200, { 'content-type': media.type, 'cache-control': 'max-age=60', ...headers })
    .end(body);
  return true;
}

function first<T, R>(list: T[], of: (item: T) => R | undefined): R | undefined {
  for (const item of list) {
    const found = of(item);
    if (found !== undefined) return found;
  }
  return undefined;
}
