/*
 * Checks the pure rules that classify, name and shrink a file before its upload, and the name a
 * document gets when it is downloaded. Each table row is one test, with the inputs first and the
 * expected results last.
 */
import { expect, it } from 'vitest';
import { fileKind, sentVideoSize, storedName } from './file-kinds';
import { downloadName } from './uploaded-files.service';

const WORD = 'application/vnd.openxmlformats-officedocument.wordprocessingml.document';
const SHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet';

it.each([
  ['application/vnd.ms-powerpoint', 'sessionEntity', 'PPT'],
  ['application/msword', 'sessionEntity', 'MSWORD'],
  [WORD, 'sessionEntity', 'MSWORD'],
  [SHEET, 'sessionEntity', 'unknown'],
  ['application/pdf', 'sessionEntity', 'PDF'],
  ['image/png', 'sketch', 'image/png'],
  ['video/quicktime', 'sketch', 'mediaVideo'],
  ['video/webm', 'sketch', 'video/webm'],
])('stores files of type %s as %s with the purpose %s', (mimeType, kvFileType, purpose) => {
  expect(fileKind(mimeType)).toEqual({ kvFileType, purpose });
});

// The stamp goes before the last dot, then runs of other characters become one hyphen: "(1).png"
// turns into "(1)-77.png", "-1-77.png" and finally "1-77.png". Without a dot, it goes before the
// last character.
it.each([
  ['My Drill (1).MP4', 'My-Drill-1-77.MP4'],
  ['(1).png', '1-77.png'],
  ['photo', 'phot-77o'],
  ['Übung – früh.jpg', 'bung-fr-h-77.jpg'],
  ['', 'KestrovaUpload'],
])('stores a file named "%s" as %s', (name, stored) => {
  expect(storedName(name, 77)).toBe(stored);
});

// The width is capped at 360 for portrait and 480 otherwise, so 1080 x 1920 gives 360 / 0.5625 =
// 640 in height. Smaller videos are not enlarged.
it.each([
  [1920, 1080, 480, 270],
  [1080, 1920, 360, 640],
  [1080, 1080, 480, 480],
  [320, 240, 320, 240],
])(
  'shrinks a video of %i x %i to %i x %i before a phone uploads it',
  (width, height, sentWidth, sentHeight) => {
    expect(sentVideoSize(width, height)).toEqual({ width: sentWidth, height: sentHeight });
  },
);

it.each([
  ['Season.pdf', '/upload/Season-1.pdf', 'Season.pdf'],
  ['Season 26/27', '/upload/Season-1.docx', 'Season 26-27.docx'],
  ['', '/upload/Season-1.pdf', ''],
])('downloads a document called "%s" from %s as "%s"', (title, address, name) => {
  expect(downloadName(title, address)).toBe(name);
});
