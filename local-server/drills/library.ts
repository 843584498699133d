/*
 * Holds the drill library of the local server and turns its drills into the record shapes that
 * lists, pages, feeds, the viewing history and plans expect. Drills lie in two lists per store,
 * the ordinary ones and the warm-up bank, and lookups pick the list from the id, code, file or
 * category they are given. The record functions share one base, which adds the sport, the media
 * and the current average rating, so records are built anew on each call and are not stored.
 * Categories and sports are matched to drills by name and folder. The last part finds the diagram
 * that belongs to a requested picture file or video folder.
 */
import { escaped } from '../core/escaped.ts';
import type { Sport } from '../core/sample-sports.ts';
import { sports } from '../core/sports.ts';
import type { Diagram } from '../pictures/diagram.ts';
import type { MediaSource } from '../pictures/media.ts';
import { library, type Store } from '../store.ts';
import { averageOf } from './ratings.ts';
import { libraries, sampleDrills } from './samples/index.ts';
import type { SampleDrill } from './samples/sample-drill.ts';
import { isWarmUp, WARM_UPS, warmUpBank } from './samples/warm-up-bank.ts';

export const drills = library('drills', sampleDrills);

/** A list of its own, so that other drills are still found fast by their ids. */
const warmUps = library('warmUps', warmUpBank);

/**
 * Chooses the list from the key alone, which may be a drill's id, its code or a file name. Callers
 * must pass a key of the drill itself, or they search the wrong list.
 */
const listWith = (store: Store, key: string | number) =>
  isWarmUp(key) ? warmUps(store) : drills(store);

/**
 * Does not look at whether a drill has been withdrawn; a caller that must hide such drills has to
 * check that itself.
 */
export function drillById(store: Store, id: number): SampleDrill | undefined {
  return listWith(store, id).find((drill) => drill.practiceVariantId === id);
}

export function drillByCode(store: Store, code: string | null): SampleDrill | undefined {
  // The empty text merely lets a missing code through the choice of the list. The search still
  // compares with the original value, so null matches no drill that has a code.
  return listWith(store, code ?? '').find((drill) => drill.oldPracticeCode === code);
}

/** Returns the drills of a category, by the sport's name and the category's folder. */
export function drillsIn(store: Store, sport: string | undefined, category: string): SampleDrill[] {
  // The sport is compared in the warm-up bank too, so its category under another sport gives an
  // empty list, and so does an undefined sport. The result is a new array, which callers may sort
  // without touching the store.
  const list = category === WARM_UPS ? warmUps(store) : drills(store);
  return list.filter((drill) => drill.sport === sport && drill.category === category);
}

/** Returns all drills of a sport, including deleted ones. */
export function drillsOf(store: Store, sportCodeId: number): SampleDrill[] {
  // An unknown code leaves the name undefined, which no drill's sport equals, so the result is
  // empty and nothing is thrown.
  const name = sportByCode({ store }, sportCodeId)?.PracticeSportName;
  return [...drills(store), ...warmUps(store)].filter((drill) => drill.sport === name);
}

/**
 * Throws where the other lookups return undefined, because a drill's address and media folder
 * cannot be built without its sport. A sample drill with a misspelt sport thus fails at once.
 */
export function sportOf(store: Store, drill: SampleDrill): Sport {
  const found = sports(store).find(({ PracticeSportName }) => PracticeSportName === drill.sport);
  if (!found) throw new Error(`The sport ${drill.sport} is not in the list.`);
  return found;
}

/** Removes the number before a title, which only sorts the drills within a category. */
const titleOf = ({ title }: SampleDrill) => title.replace(/^\d{3} /, '');

/** "drills/Hockey/passing/give-and-go-H21001.jsp" */
export function pageOf(store: Store, drill: SampleDrill): string {
  // Each run of characters other than letters and digits becomes one hyphen, so "Four-Corner Push
  // Passing" gives "four-corner-push-passing". Letters with accents stay as they are.
  const name = titleOf(drill)
    .toLowerCase()
    .replace(/[^\p{L}\d]+/gu, '-');
  const { DrillsDirectory } = sportOf(store, drill);
  // The code at the end keeps the addresses of two drills with the same title apart.
  return `drills/${DrillsDirectory}/${drill.category}/${name}-${drill.oldPracticeCode}.jsp`;
}

/** Turns lines into HTML paragraphs; lines that begin with "-" become list items. */
export function markup(text: string): string {
  // For the lines "Setup", "- one" and "- two", the steps first give a paragraph and two bare
  // items. Next, the last item of a run gets the closing list tag, and an item at the start or
  // after a paragraph gets the opening one. The text is not escaped here, so HTML in it passes
  // through. A line such as "-5" has no space after the hyphen and stays a paragraph.
  return text
    .trim()
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .map((line) => (line.startsWith('- ') ? `<li>${line.slice(2)}</li>` : `<p>${line}</p>`))
    .join('')
    .replace(/(<li>.*?<\/li>)(?!<li>)/gs, '$1</ul>')
    .replace(/(^|<\/p>|<\/ul>)<li>/g, '$1<ul><li>')
    .replaceAll('</p><', '</p>\n<');
}

/**
 * Tags become spaces and not nothing, so that words on both sides of a tag do not run together;
 * the second step then reduces repeated spaces to one.
 */
const plain = (text: string) =>
  text
    .replace(/<[^>]+>/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();

/** Returns the fields that every record of a drill has. */
function common(store: Store, drill: SampleDrill) {
  const sport = sportOf(store, drill);
  const { practiceVariantId, oldPracticeCode, media } = drill;
  const { average, count } = averageOf(store, 'drill', practiceVariantId);
  // The order of the fields matters. The drill's media come after the defaults, so a media entry
  // can replace the size, the flags and the file name, for which the drill's code is the default.
  // The rating comes last and always reflects the stored ratings.
  return {
    practiceVariantId,
    oldPracticeCode,
    sportCodeId: sport.SportCodeId,
    languageCode: 'en',
    fileName: oldPracticeCode,
    width: 600,
    height: 400,
    hasHtml5: false,
    hasMp4: false,
    hasSvg: false,
    ...(media.hasSvg && { svgSource: `/drills/animations/${oldPracticeCode}.svg` }),
    ...media,
    rating: average,
    ratingCount: count,
  };
}

const mediaFolder = (store: Store, drill: SampleDrill) =>
  `viewer/movies/${sportOf(store, drill).MovieDirectory.toLowerCase()}`;

/** Returns a drill as a category's list contains it. */
export function toListRecord(store: Store, drill: SampleDrill) {
  // This record keeps the sorting number in `pracTitle`, whereas the page, feed, history and plan
  // records remove it.
  return {
    ...common(store, drill),
    linkHref: pageOf(store, drill),
    pracTitle: drill.title,
    pracDescription: markup(drill.description),
    drillCategoryFolder: drill.category,
    pracSportDir: mediaFolder(store, drill),
    pracSportName: drill.sport,
  };
}

/** Returns a drill as its page contains it: with the HTML of its texts escaped. */
export function toPageRecord(store: Store, drill: SampleDrill) {
  // The texts are first turned into HTML and then escaped as a whole, so the tags that `markup`
  // adds are escaped too.
  const shown = (text: string) => escaped(markup(text));
  const category = categoryOf(store, drill);
  return {
    ...common(store, drill),
    pVId: String(drill.practiceVariantId),
    pageHref: pageOf(store, drill),
    practiceTitle: titleOf(drill),
    pracTitle: titleOf(drill),
    pracDescription: shown(drill.description),
    description: shown(drill.description),
    coachingPoints: shown(drill.coachingPoints),
    progression: shown(drill.progression),
    setup: shown(drill.setup),
    introduction: '',
    discussion: '',
    categoryName: category?.catTitle ?? '',
    baseDir: mediaFolder(store, drill),
    pracSportName: drill.sport,
  };
}

/** Returns a drill as feeds, favourites and searches contain it. */
export function toFeedRecord(store: Store, drill: SampleDrill) {
  return {
    ...common(store, drill),
    pageHref: pageOf(store, drill),
    linkHref: pageOf(store, drill),
    practiceTitle: titleOf(drill),
    description: markup(drill.description),
    categoryName: categoryOf(store, drill)?.catTitle ?? '',
    baseDir: mediaFolder(store, drill),
    sportName: drill.sport,
  };
}

/** Returns a drill as the list of recently viewed drills contains it. */
export function toRecentRecord(store: Store, drill: SampleDrill, lastViewed: string) {
  // The number is removed before the length is measured. A title of 26 characters stays whole; one
  // of 27 is cut to 24 plus two dots, so the clipped text never exceeds 26.
  const title = titleOf(drill);
  const { fileName, fileType, rating, ratingCount, sportCodeId } = common(store, drill);
  // Unlike `pageHref` in the other records, `practiceUrl` begins with a slash. The featured drills
  // in the app are compared with these fields by a test, so a change here may need one there.
  return {
    title,
    titleClipped: title.length > 26 ? `${title.slice(0, 24)}..` : title,
    category: categoryOf(store, drill)?.catTitle ?? '',
    descriptionStripped: plain(drill.description.replace('AUDIO DESCRIPTION ON', '')),
    fileName,
    fileType,
    sportDirectory: mediaFolder(store, drill),
    practiceUrl: `/${pageOf(store, drill)}`,
    rating,
    ratingCount,
    sportCodeId,
    sportName: drill.sport,
    lastViewed,
  };
}

/** Returns a drill as plans contain it. */
export function planShape(store: Store, drill: SampleDrill) {
  // Takes the shared fields apart, because plans nest them: the file and its size belong to
  // `practice`, while the rating stays at the top. Other media fields remain in `rest` and are not
  // passed on.
  const { width, height, fileType, fileName, hasHtml5, hasMp4, hasSvg, ...rest } = common(
    store,
    drill,
  );
  const { oldPracticeCode, practiceVariantId, rating, ratingCount, sportCodeId } = rest;
  // A drill has one id here, so it also serves as the id of the practice and of both detail
  // records. Level, distance and group sizes are fixed at zero and do not come from the drill.
  return {
    practiceVariantId,
    oldPracticeCode,
    fileType,
    variantCode: 'U18',
    distance: 0,
    groupSizeMax: 0,
    groupSizeMin: 0,
    level: 0,
    rating,
    ratingCount,
    lastRated: '',
    typeCore: false,
    typeEndGame: false,
    typeWarmup: false,
    practice: {
      practiceId: practiceVariantId,
      authorName: '',
      colour: '',
      externalFilePath: drill.media.externalFilePath ?? '',
      fileName,
      fileType,
      width,
      height,
      hasMp4,
      hasHtml5,
      hasSvg,
      hasData: false,
      oldPracticeCode,
      sportDetail: {
        sportDetailId: sportCodeId,
        sportDirectory: mediaFolder(store, drill),
        sportCodeId,
        sportName: drill.sport,
        languageId: 1000,
      },
      practiceDetail: {
        practiceDetailId: practiceVariantId,
        practiceName: titleOf(drill),
        description: markup(drill.description),
        equipment: '',
        languageId: 1000,
      },
    },
    practiceVariantDetail: {
      about: '',
      editorsNotes: '',
      progression: markup(drill.progression),
      setup: markup(drill.setup),
      coachingPoints: markup(drill.coachingPoints),
      discussion: '',
      introduction: '',
      languageId: 1000,
      practiceVariantDetailId: practiceVariantId,
    },
  };
}

/**
 * A category without `catFolder` has no drills matched to it and is not offered for drawings.
 * `catTitle` may contain HTML entities such as "&amp;", which the functions below take into
 * account.
 */
export interface Category {
  sport: string;
  type?: string;
  catTitle: string;
  catFolder?: string;
  description?: string;
}

/**
 * `sampleCategories` is declared further down. This works because function declarations are
 * hoisted; as a `const` it would not be initialised yet.
 */
export const categories = library('drillCategories', sampleCategories);

function sampleCategories(): Category[] {
  // The drills are taken out of each category, so the stored categories hold only their own
  // fields, plus the name of the sport.
  return libraries.flatMap(({ sport, categories: list }) =>
    list.map(({ drills: _drills, ...category }) => ({ sport, ...category })),
  );
}

/** Returns the categories of a sport under which users file their drawings. */
export const drawingCategories = (store: Store, { PracticeSportName, SportCodeId }: Sport) =>
  categories(store)
    .filter(({ sport, catFolder }) => sport === PracticeSportName && catFolder)
    .map(({ catTitle }, index) => ({
      sportCategoryId: SportCodeId * 100 + index,
      categoryName: catTitle.replace('&amp;', '&'),
    }));

/** Returns "passing" for "Passing &amp; Receiving". */
export const shortTitle = (title: string): string =>
  title.replace(/( &amp;|,) .*/, '').toLowerCase();

/**
 * Both the sport and the folder must match, so two sports may use the same folder name. The record
 * functions show an empty category name if nothing is found.
 */
function categoryOf(store: Store, { sport, category }: SampleDrill): Category | undefined {
  return categories(store).find((one) => one.sport === sport && one.catFolder === category);
}

/** Finds a sport by its folder or by its hyphenated name: addresses use both. */
export function sportByFolder(store: Store, folder: string): Sport | undefined {
  // A sport named "Ice Hockey" is thus found as "Ice-Hockey" as well as by its drills folder.
  // Upper and lower case must match.
  return sports(store).find(
    ({ DrillsDirectory, SubscriptionSportName: name }) =>
      DrillsDirectory === folder || name.replace(' ', '-') === folder,
  );
}

/**
 * Takes an object with a store, so that a request or a person can be passed directly.
 */
export function sportByCode({ store }: { store: Store }, code: number): Sport | undefined {
  return sports(store).find(({ SportCodeId }) => SportCodeId === code);
}

/**
 * Must agree with `common`, where a file name in the media also takes precedence over the code.
 * Otherwise pictures would be requested under names that are not found here.
 */
const fileOf = ({ media, oldPracticeCode }: SampleDrill) => media.fileName ?? oldPracticeCode;

/**
 * Finds the diagrams for the library's pictures. Pictures of a video lie in the video's folder or
 * in one named after the drill's code.
 */
export const drillPictures: MediaSource = (store) => ({
  drillByFile: (file) => picture(listWith(store, file).find((drill) => fileOf(drill) === file)),
  itemByFolder: (folder) =>
    picture(
      drills(store).find((drill) => {
        // The slash after the folder keeps "videos/a1" from matching a video in "videos/a12". The
        // second test accepts a folder whose last part is the drill's file name, but just for
        // drills that have a video.
        const video = drill.media.externalFilePath;
        return video?.startsWith(`/${folder}/`) || (video && folder.endsWith(`/${fileOf(drill)}`));
      }),
    ),
});

function picture(drill: SampleDrill | undefined): Diagram | undefined {
  if (!drill) return undefined;
  const { width = 0, height = 0 } = drill.media;
  // A size of 16 to 9 gives about 1.78 and counts as video, while 600 by 400 gives 1.5 and does
  // not. Without any size, 0 / 0 is NaN, and the comparison is false. The diagram is copied, so
  // the drill's own stays unchanged.
  return { ...drill.diagram, hasVideo: width / height > 1.7 };
}
