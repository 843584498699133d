/*
 * Checks shared helpers for file paths, short texts, thumbnails, server records, dates, markup and
 * file names against fixed examples. Plain functions are called directly, while services come from
 * Angular's test injector. Tests of ages build their input from the present time, so they hold on
 * later days too.
 */
import { TestBed } from '@angular/core/testing';
import { describe, expect, it } from 'vitest';
import { DateTimeService } from './date-time.service';
import { DateUtilsService } from './date-utils.service';
import { FileOpenerService } from './file-opener.service';
import { directoryFromId, GeneralUtilsService, truncate } from './general-utils.service';
import { JsonParserService } from './json-parser.service';
import { defaultSettings, SETTINGS } from './settings';
import type { SportDefinition } from './sports/sport-definition';
import { type PicturedItem, thumbnailPath } from './thumbnail.service';
import { writtenDate } from './written-dates';

// The rows show how a path is built. The first folder is 5000 times the last digit in hexadecimal,
// with 0 counted as 10, and the second is how many times 5000 fits into the id. For 123456 that
// gives 6 × 5000 = 30000 = 0x7530, then 24. Zero and negative ids have no directory.
it.each([
  [0, undefined],
  [-3, undefined],
  [7, '/88b8/0/7'],
  [10, '/c350/0/10'],
  [20, '/c350/0/20'],
  [5001, '/1388/1/5001'],
  [123456, '/7530/24/123456'],
])('keeps the files of item %s in %s', (id, directory) => {
  expect(directoryFromId(id)).toBe(directory);
});

// The limit counts the kept characters without the three dots: "a longe" has 7. With the third
// value true, the space before the dots is dropped, and a text without spaces is still cut at the
// limit. The family emoji takes eight UTF-16 units from index 10, so a limit of 12 falls inside
// it, and it must go as a whole instead of leaving one of its members.
it.each([
  ['exactly', 7, false, 'exactly'],
  ['a longer text', 7, false, 'a longe...'],
  ['a longer text', 9, true, 'a longer...'],
  ['東京ジュニアチームの練習', 7, true, '東京ジュニアチ...'],
  ['Well done 👩‍👧‍👦', 12, false, 'Well done ...'],
  [undefined, 4, true, ''],
])('shortens %s to %s', (text, limit, atWord, short) => {
  expect(truncate(text, limit, atWord)).toBe(short);
});

/**
 * The cast allows a sport with just the two fields that matter here. Items in plans name their
 * sport by code, so 1001 has to lead to the folder "Hockey".
 */
const hockey = [{ sportCodeId: 1001, movieDirectory: 'Hockey' }] as SportDefinition[];
const upload = { fileType: 'AWSU', fileName: 'f1', externalFilePath: '/users/7/clip.mp4' };
/**
 * The space in the name shows that file names are encoded, as "a%20b".
 */
const inPlan = { fileName: 'a b', sportDetail: { sportCodeId: 1001 } };

// Directories come out in lower case, but file names keep theirs, as in "B602211". For drills,
// size 150 leads to the folder "160", 100 to "100", and no size to the folder above them. Uploads
// have the size in the file name instead: "a" without a size, "d" for 100 and "c" for 150. An
// unknown sport or a missing folder gives undefined rather than a broken path.
it.each<[string, PicturedItem, 100 | 150 | undefined, string | undefined]>([
  [
    'a drawing',
    { fileType: 'CHLK', fileName: 'x', baseDir: 'Hockey' },
    150,
    '/viewer/movies/hockey/thumbs/160/x.png',
  ],
  [
    'a library drill',
    { fileType: '21', fileName: 'x y', pracSportDir: 'viewer/Movies/Hockey' },
    undefined,
    '/viewer/movies/hockey/thumbs/x%20y.gif',
  ],
  [
    'a PNG among the GIFs',
    { fileType: '21', fileName: 'B602211', baseDir: 'a' },
    100,
    '/viewer/movies/a/thumbs/100/B602211.png',
  ],
  ['a still', { fileType: '9', fileName: 'x', baseDir: 'Pics' }, 100, '/pics/x.jpg'],
  ['an upload', upload, undefined, '/thumbnail/users/7/a.png'],
  [
    'an upload without a path',
    { fileType: 'AWSU', fileName: 'x', baseDir: 'B' },
    100,
    '/thumbnail/b/x/d.png',
  ],
  [
    'a drill in a plan',
    { practice: { ...inPlan, fileType: '21' } },
    150,
    '/viewer/movies/hockey/thumbs/160/a%20b.gif',
  ],
  [
    'a drill taken out of a plan',
    { fileName: 'x', sportDetail: { sportDirectory: 'viewer/movies/Hockey' } },
    100,
    '/viewer/movies/hockey/thumbs/100/x.gif',
  ],
  [
    'a still in a plan',
    { practice: { ...inPlan, fileType: '9' } },
    100,
    '/viewer/movies/hockey/100/a%20b.jpg',
  ],
  ['an upload in a plan', { practice: { ...upload, ...inPlan } }, 150, '/thumbnail/users/7/c.png'],
  [
    'a drill of an unknown sport',
    { practice: { fileName: 'x', sportDetail: { sportCodeId: 9 } } },
    100,
    undefined,
  ],
  ['a drill without a folder', { fileType: '21', fileName: 'x' }, 100, undefined],
])('finds the picture of %s', (_, item, size, path) => {
  expect(thumbnailPath(item, hockey, size)).toBe(path);
});

// An empty text becomes 0, and a real `true` becomes 1 although the text "true" becomes a boolean.
// Nested records are converted as well. Texts that aren't plain numbers, such as "1,000", stay as
// they are.
it('converts texts to booleans and numbers', () => {
  const record = {
    a: 'true',
    b: '0',
    c: '12',
    d: '',
    e: true,
    f: { g: 'false' },
    h: 'text',
    i: '1,000',
  };
  expect(TestBed.inject(JsonParserService).strictAll(record)).toEqual({
    a: true,
    b: 0,
    c: 12,
    d: 0,
    e: 1,
    f: { g: false },
    h: 'text',
    i: '1,000',
  });
});

// Each row is the same clock time, 14:07 on 5 March, read in another zone. Tokyo is 9 hours ahead,
// which gives 05:07 UTC, and St John's is 3:30 behind, which gives 17:37. The first expected time
// has no "Z", so without a zone the device's own clock counts.
it.each([
  ['', '2021-03-05T14:07:09.120'],
  ['Asia/Tokyo', '2021-03-05T05:07:09.120Z'],
  ['America/St_Johns', '2021-03-05T17:37:09.120Z'],
  ['UTC', '2021-03-05T14:07:09.120Z'],
])('reads the date of a server in the zone "%s"', (serverTimeZone, time) => {
  const settings = { ...defaultSettings('https://main.test'), serverTimeZone };
  // The settings must be provided before the first `inject`, which creates the services.
  TestBed.configureTestingModule({ providers: [{ provide: SETTINGS, useValue: settings }] });
  const dates = TestBed.inject(DateUtilsService);
  expect(dates.convertStringDate('05/03/2021 14:07:09.120')).toBe(Date.parse(time));
  // A day that doesn't exist must not roll over into March, as it would with JavaScript's `Date`.
  expect(dates.convertStringDate('31/02/2021 14:07:09.120')).toBeNaN();
});

describe('markup of the server', () => {
  const utils = () => TestBed.inject(GeneralUtilsService);

  it('is restored from escaped text', () => {
    // The opening tag is escaped twice and the closing one once, and both must be restored.
    expect(utils().insertXML('&amp;lt;b&amp;gt;Don&#039;t&lt;/b&gt;')).toBe("<b>Don't</b>");
    // Escaped tags are removed like real ones, but the lone "<" between A and B is text and stays
    // escaped.
    expect(utils().removeHTMLTags('&lt;b&gt;A&lt;B&lt;/b&gt; <p>go')).toBe('A&lt;B go');
  });

  it('is removed from descriptions', () => {
    const practiceVariantDetail = { coachingPoints: '*Eyes&nbsp;<b>up</b>' };
    // The empty `practiceDetail` makes sure that the text is found in the variant's own details.
    const practiceVariant = { practice: { practiceDetail: {} }, practiceVariantDetail };
    // The record may be wrapped in `practiceVariant`, as here, or be the variant itself, as in the
    // next call.
    expect(utils().tidyDescription({ practiceVariant })).toBe('Eyes up');
    expect(utils().tidyDescription(practiceVariant)).toBe('Eyes up');
    expect(utils().tidyDescription({ pracDescription: 'AUDIO DESCRIPTION ONRun' })).toBe('Run');
  });
});

describe('dates', () => {
  const dates = () => TestBed.inject(DateTimeService);
  const HOUR = 3_600_000;
  const ago = (hours: number) => Date.now() - hours * HOUR;
  // Writes a time as the day-first text that the date methods take.
  const server = (ms: number) => writtenDate(ms, 'dd/MM/yyyy HH:mm:ss.SSS');

  it('are shown relative to now', () => {
    expect(dates().toRelative(Date.now() - 3000)).toBe('now');
    expect(dates().toRelative(Date.now() + 60_000)).toBe('now');
    expect(dates().toRelative(ago(3))).toBe('3 hours ago');
    // 49 hours are a little over two days, and the fraction is dropped.
    expect(dates().toRelativeFromDate(server(ago(49)))).toBe('2 days ago');
  });

  it('of threads are written in full after a year, and can be compared with an age in days', () => {
    const old = new Date(2019, 2, 5, 14, 7).getTime();
    // The limit of 30 days doesn't matter for dates over a year old: the result is a text, not a
    // boolean.
    expect(dates().threadDate(server(old), 30)).toBe("Mar 5 '19 at 2:07");
    expect(dates().threadDate(server(ago(40 * 24)), 30)).toBe(true);
    expect(dates().threadDate(server(ago(20 * 24)), 30)).toBe(false);
  });

  it('of birth are shown without their year', () => {
    expect(dates().dobToBirthday('05/03/2009')).toBe('March, 5');
    expect(dates().dobToBirthday('unknown')).toBe('unknown');
  });
});

it('keeps the letters of all languages in file names', () => {
  // Taking the method out of its service means that it has to work without `this`.
  const { cleanName } = TestBed.inject(FileOpenerService);
  expect(cleanName('Übung 2: Größe/Σχέδιο')).toBe('Übung-2-GrößeΣχέδιο');
});
