/*
 * Checks the pure functions that turn a drill's or sketch's record into a playing mode, with no
 * component or server involved. Each table row passes one small record to checkDrill,
 * checkCustomPractice or durationText and names the outcome. The decision tables compare only the
 * fields a row lists, so a row stays silent about the defaults it doesn't care for. Rows can
 * override the shared facts about host, orientation and phone size.
 */
import { expect, it } from 'vitest';
import type { IDrill } from '../../core/records/drill';
import {
  checkCustomPractice,
  checkDrill,
  durationText,
  type PlayedSketch,
  type PlayerDecision,
} from './display-decision';

const facts = { mediaHost: 'https://media.test', inPortrait: false, isSmallPhone: false };
const hockey = 'https://media.test/viewer/movies/hockey';
/**
 * A duration of "0" together with sport 1003 is what makes VMP4 count as an animation. Changing
 * either one, as the row with sport 1002 does, leads to the video branch.
 */
const old = { fileType: 'VMP4', videoDuration: '0', sportCodeId: 1003, hasHtml5: 'true' };
const upright = { fileType: 'AWSU', width: 720, height: 1280 };

type Case = [name: string, Partial<IDrill>, Partial<PlayerDecision>, Partial<typeof facts>?];

// The expected hockey addresses are lower-case although the record says "Hockey", because library
// videos lower-case their folder; the animation row keeps the capital. The upload lasts 65 s but
// shows 01:04, since one second is taken off before formatting.
it.each<Case>([
  ['a drawing', { fileType: 'CHLK', hasHtml5: true }, { mode: 'still' }],
  ['an old animation in place of a video', { ...old, oldPracticeCode: 'x' }, { mode: 'converted' }],
  ['one that never worked', { ...old, oldPracticeCode: 'video27' }, { mode: 'still' }],
  [
    'the same of another sport',
    { ...old, sportCodeId: 1002, fileName: 'a b' },
    { mode: 'video', mp4: `${hockey}/mp4/a%20b.mp4` },
  ],
  [
    'a video of a type without a name',
    { fileType: '21', hasMp4: true, fileName: 'a' },
    { mode: 'video', mp4: `${hockey}/mp4/a.mp4` },
  ],
  [
    'an animation known by its older type',
    { pracFileType: 'ANIM', svgSource: '/a.svg', width: 600, height: 400 },
    {
      mode: 'svg',
      svgWidth: 300,
      completed: { baseDir: 'viewer/movies/Hockey', fileType: 'ANIM' },
    },
  ],
  ['an animation without its file', { fileType: '0', hasSvg: true }, { mode: 'still' }],
  [
    'an upload',
    { fileType: 'AWSU', externalFilePath: '/up/a.mp4', videoDuration: 65, videoAudio: 'true' },
    {
      mode: 'video',
      isUpload: true,
      mp4: 'https://media.test/up/a.mp4',
      duration: '01:04',
      hasAudio: true,
    },
  ],
  ['an upright one', upright, { isFitted: true, scale: 0, aspect: '16:9' }],
  ['on a phone', upright, { scale: 0.75, aspect: '12:9' }, { isSmallPhone: true }],
  ['in a portrait page', upright, { scale: 1.7778, aspect: '9:16' }, { inPortrait: true }],
])('shows a library drill: %s', (_name, drill, expected, given) => {
  // The row's fields are spread last so that they can replace the defaults. Without a baseDir,
  // checkDrill would return undefined for these rows.
  const record = { oldPracticeCode: 'code', baseDir: 'Hockey', ...drill } as IDrill;
  expect(checkDrill(record, { ...facts, ...given })).toMatchObject(expected);
});

// Type 9 is a still, so the folder comes back just as it was worked out. Only a folder built from
// sportDetail gets a leading slash, and one that already contains "viewer" is left alone.
it.each([
  [{ baseDir: 'a/viewer/b' }, 'a/viewer/b', undefined],
  [{ pracSportDir: 'soccer', pracBGColor: 'red' }, 'viewer/movies/soccer', 'red'],
  [{ sportDetail: { sportDirectory: 'Rugby', colour: 'tan' } }, '/viewer/movies/Rugby', 'tan'],
  [{ sportDetail: { sportDirectory: 'viewer/movies/rugby' } }, 'viewer/movies/rugby', undefined],
  [{}, undefined, undefined],
])('finds the folder and background colour of a drill with %o', (drill, baseDir, background) => {
  const decision = checkDrill({ practiceVariantId: 1, fileType: '9', ...drill }, facts);
  // The last row names no folder, so the decision itself is undefined and the optional chaining
  // passes that on.
  expect(decision?.completed?.baseDir).toBe(baseDir);
  expect(decision?.background).toBe(background);
});

const video = { customType: 'AWSU', mimeType: 'video/mp4', imageSource: '/up/7/film.mp4' } as const;

// The row with sizes as text guards the conversion to numbers: compared as strings, "720" is
// greater than "1280" and the video would count as upright. The 4:3 row matches because 1024 * 3
// and 768 * 4 are both 3072.
it.each<[string, PlayedSketch, Partial<PlayerDecision>, Partial<typeof facts>?]>([
  ['a drawing', { customType: 'CHLK' }, { mode: 'still' }],
  [
    'a video of the video site',
    { customType: 'CHLK', externalId: "{'youtube':'abc'}" },
    { mode: 'youtube', youtube: 'abc' },
  ],
  [
    'a search result',
    { customType: 'youtubePreview', externalId: '{"youtube":"abc"}' },
    { mode: 'youtube', youtube: 'abc' },
  ],
  ['an id that is none', { customType: 'CHLK', externalId: 'abc(1)' }, { mode: 'still' }],
  ['an uploaded picture', { ...video, mimeType: 'image/png' }, { mode: 'still' }],
  ['an uploaded video', { ...video, width: 1280, height: 720 }, { mode: 'video', aspect: '' }],
  [
    'a video whose size is written as text',
    { ...video, width: '1280', height: '720' } as unknown as PlayedSketch,
    { aspect: '' },
  ],
  ['a video in the older shape', { ...video, width: 1024, height: 768 }, { aspect: '4:3' }],
  ['an upright video', { ...video, width: 720, height: 1280 }, { scale: 1.22, aspect: '9:11' }],
  ['an animation', { customType: 'ANIM', svgSource: '/a.svg' }, { mode: 'svg' }],
  [
    'an animation without its file',
    { customType: 'ANIM' },
    { mode: 'still', complaint: 'ANIM but with no SVG Source' },
  ],
])("shows a user's item: %s", (_name, sketch, expected, given) => {
  expect(checkCustomPractice(sketch, { ...facts, ...given })).toMatchObject(expected);
});

// 3699 s is 1 h 1 min 39 s, and the hour is dropped. 59.5 is rounded up to 60 before it is split,
// which gives 01:00 and not 00:60.
it.each([
  [64, '01:04'],
  [3699, '01:39'],
  [59.5, '01:00'],
])('writes a duration of %d s as %s', (seconds, text) => expect(durationText(seconds)).toBe(text));
