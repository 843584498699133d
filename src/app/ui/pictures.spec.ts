/*
 * Checks which picture address or icon is chosen for people, sketches and session plans, and how a
 * rating is split into stars. Most cases are table rows that hold a record, the options and the
 * exact address expected, so a changed host, folder, size letter or cache number fails a row. The
 * plan tests also cover the second choice after a picture failed to load. Nothing is fetched,
 * because the functions only build text from the records and hosts passed in.
 */
import { describe, expect, it } from 'vitest';
import { type PicturedPlan, planPicture, planPictureInPlaceOf } from './plan-picture';
import { DEFAULT_PORTRAIT, portraitAddress, type ShownPerson } from './portrait';
import { fullPicture, isLarge, type PicturedSketch, sketchPicture } from './sketch-picture';
import { oppositeArray, toArray } from './stars';

/**
 * The first two hosts contain the product word "kestrova" and the third doesn't, which matters
 * wherever a directory is searched for that word.
 */
const mainServer = 'https://www.kestrova.test';
const mediaHost = 'https://media.kestrova.test';
const videoStills = 'https://stills.test';

/**
 * The "-120" is what gets replaced: the text before it is kept, so size 360 gives
 * "p-360_thumb.jpg".
 */
const stored = { portraitSrc: '/users/7/profile/p-120.jpg' };
const own = { hasProfileImage: true, usersDirectory: '/users/7' };

// The columns are name, person, size, chip and address. Size 45 isn't stored, so 80 is used, and a
// chip uses 80 even when 360 is asked for. Without a folder, the built path contains the word
// "undefined", which leads to the default portrait. A "noImage.gif" also gives the default,
// although `own` has a profile image.
it.each<[string, ShownPerson | undefined, number, boolean, string]>([
  ['large', stored, 360, false, `${mainServer}/users/7/profile/p-360_thumb.jpg`],
  [
    'in a size that is not stored',
    stored,
    45,
    false,
    `${mainServer}/users/7/profile/p-80_thumb.jpg`,
  ],
  ['on a chip', stored, 360, true, `${mainServer}/users/7/profile/p-80_thumb.jpg`],
  ['from their folder', own, 120, false, `${mainServer}/users/7/profile/120_thumb.jpg`],
  ['without a folder', { hasProfileImage: true }, 80, false, DEFAULT_PORTRAIT],
  ['that is none', { portraitSrc: '/gfx/noImage.gif', ...own }, 80, false, DEFAULT_PORTRAIT],
  [
    'at an address of its own',
    { portraitSrc: 'https://x.test/a.jpg' },
    80,
    false,
    'https://x.test/a.jpg',
  ],
  ['by its other name', { portraitSource: '/b.jpg' }, 80, false, `${mainServer}/b.jpg`],
  [
    'named exactly',
    { ...stored, hasExactProfileImage: 'https://x.test/c' },
    80,
    true,
    'https://x.test/c',
  ],
  ['of nobody', undefined, 80, false, DEFAULT_PORTRAIT],
  ['of somebody without one', {}, 80, false, DEFAULT_PORTRAIT],
])('finds the portrait %s', (_, person, size, chip, address) => {
  expect(portraitAddress(person, { mainServer, size, chip })).toBe(address);
});

// The third value is the size letter, which replaces the file's name: "/x/a.png" in size "c"
// becomes "/x/c.png". The animation's date loses only its first space. A video's id is found in a
// record, in JSON and in text with single quotes, while the text "null" gives no picture despite
// the stored `imageSource`.
it.each<[string, PicturedSketch, string | undefined, string | undefined]>([
  [
    'an animation',
    {
      customType: 'ANIM',
      imageSource: '/x/a.png',
      externalId: 'ID',
      modified: '21/03/2024 10:00 00',
    },
    'c',
    `${mainServer}/x/c.png?dt=21/03/202410:00 00`,
  ],
  [
    'an upload',
    { customType: 'AWSU', imageSource: 'folder/clip.mp4', modified: 5 },
    'b',
    `${mediaHost}/folder/b.png`,
  ],
  ['a video', { externalId: "{'youtube':'ID'}" }, 'b', `${videoStills}/vi/ID/hqdefault.jpg`],
  [
    'a video by its record',
    { externalId: { youtube: 'ID' } },
    'b',
    `${videoStills}/vi/ID/hqdefault.jpg`,
  ],
  [
    'a found video',
    { customType: 'youtubePreview', thumb: 't', externalId: '{"youtube":"ID"}' },
    undefined,
    `${videoStills}/vi/ID/hqdefault.jpg`,
  ],
  ['a found video without an id', { customType: 'youtubePreview', thumb: 't' }, 'b', 't'],
  ['an unreadable video', { externalId: 'null', imageSource: '/x/a.png' }, 'b', undefined],
  [
    'an older drawing',
    { imageSource: '', fileName: '/y/a.png' },
    undefined,
    `${mainServer}/y/a.png`,
  ],
  ['an empty record', { customType: 'CHLK' }, 'b', undefined],
])('finds the picture of %s', (_, sketch, size, address) => {
  expect(sketchPicture(sketch, { mainServer, mediaHost, videoStills }, size)).toBe(address);
});

it('enlarges the stored picture itself, if it is larger than a thumbnail', () => {
  const hosts = { mainServer, mediaHost, videoStills };
  expect(fullPicture({ customType: 'AWSU', imageSource: 'f/a.png' }, hosts)).toBe(
    `${mediaHost}/f/a.png`,
  );
  expect(fullPicture({ imageSource: '/f/a.png' }, hosts)).toBe(`${mainServer}/f/a.png`);
  expect(fullPicture({ fileName: '/f/a.png' }, hosts)).toBeUndefined();
  // Either side is enough: a width of 450 or a height of 501 counts as large, but 449 by 500
  // doesn't.
  expect([{ width: 450 }, { width: 449, height: 500 }, { height: 501 }].map(isLarge)).toEqual([
    true,
    false,
    true,
  ]);
});

describe('plans', () => {
  const options = { mainServer, mediaHost, productWord: 'kestrova' };
  const placeholder = { address: 'assets/gfx/session/portraitPreview.png' };
  const pdf = 'aws-application/pdf';
  const file = '/upload/users/7/f.pdf';
  const thumbs = `${mediaHost}/thumbnail`;

  // The number after the question mark shows which branch made the address. "/upload/s/1" has
  // "upload/" at index 1, within the accepted 0 to 2, so it goes to the thumbnails unless the plan
  // is published. The double slash in the published case comes from joining a host that ends in a
  // slash with a directory that starts with one.
  it.each<[PicturedPlan, object, object | undefined]>([
    [
      { directory: '/upload/s/1', fileType: pdf, resourceLocation: file },
      {},
      { address: `${thumbs}/upload/users/7/d.png?79` },
    ],
    [{ directory: '/upload/s/1' }, { size: 'b' }, { address: `${thumbs}/upload/s/1/i/b.png?84` }],
    [
      { directory: '/upload/s/1', publishedSessionUrl: 'x' },
      {},
      { address: `${mainServer}//upload/s/1/i/a.png?99` },
    ],
    [
      { directory: 's/1', fileType: pdf, resourceLocation: file },
      { fromFolders: true, size: 'b' },
      { address: `${thumbs}/upload/users/7/b.png?79` },
    ],
    [
      { directory: 's/1', fileType: pdf, resourceLocation: file, pdfUrl: 'x' },
      { fromFolders: true },
      { address: `${mainServer}/s/1/i/a.png?98` },
    ],
    [
      { directory: `${mediaHost}/s/1` },
      { fromFolders: true },
      { address: `${mediaHost}/s/1/i/d.png?82` },
    ],
    [{ directory: 'https://x.test/s/1' }, {}, { address: 'https://x.test/s/1/i/a.png?99' }],
    [{ directory: 's/1', resourceLocation: '/upload/a.docx' }, {}, { icon: 'file-word' }],
    [{ directory: '' }, {}, placeholder],
    [{ fileType: pdf }, {}, undefined],
    [{}, {}, placeholder],
  ])('chooses the picture of %o', (plan, more, picture) => {
    expect(planPicture(plan, { ...options, ...more })).toEqual(picture);
  });

  // Each case starts from a failed address on the media host. Only plans that aren't PDFs move on
  // to the main server, and a slash is added if the directory has none.
  it.each<[string, PicturedPlan, object]>([
    [
      'a picture among documents',
      { fileType: pdf, resourceLocation: 'x/a.png' },
      { address: `${mediaHost}/x/b.png` },
    ],
    [
      'an uploaded document',
      { fileType: pdf, resourceLocation: file },
      { address: `${thumbs}/upload/users/7/b.png` },
    ],
    ['another document', { fileType: pdf, resourceLocation: '/else/f.pdf' }, { icon: 'file-pdf' }],
    ['a page on the media host', { directory: '/s/1' }, { address: `${mainServer}/s/1/i/b.png` }],
    [
      'a page without a leading slash',
      { directory: 's/1' },
      { address: `${mainServer}/s/1/i/b.png` },
    ],
  ])('shows another picture or an icon when %s does not load', (_, plan, picture) => {
    expect(planPictureInPlaceOf(`${mediaHost}/gone.png`, plan, { ...options, size: 'b' })).toEqual(
      picture,
    );
  });

  it('shows the placeholder, or the icon of a text document, when nothing else loads', () => {
    const failed = `${mainServer}/gone.png`;
    expect(planPictureInPlaceOf(failed, { directory: '/s/1' }, options)).toEqual(placeholder);
    // With one server for both hosts, the first replacement is "/s/1/i/d.png" on that server. When
    // this fails too, the same address would come out again, so the placeholder has to end the
    // loop.
    const oneHost = { ...options, mainServer: mediaHost };
    const second = planPictureInPlaceOf(`${mediaHost}/gone.png`, { directory: '/s/1' }, oneHost);
    const third = 'address' in second && second.address;
    expect(planPictureInPlaceOf(`${third}`, { directory: '/s/1' }, oneHost)).toEqual(placeholder);
    expect(planPictureInPlaceOf(failed, { resourceLocation: 'a.docx' }, options)).toEqual({
      icon: 'file-word',
    });
  });
});

// Halves round up, so 2.5 fills three stars and leaves two. A missing or negative rating fills
// none, and each row adds up to five.
it.each([
  [2.5, 3, 2],
  [2.4, 2, 3],
  [4.5, 5, 0],
  [undefined, 0, 5],
  [-1, 0, 5],
])('fills the right number of stars for a rating of %s', (rating, filled, empty) => {
  expect([toArray(rating).length, oppositeArray(rating).length]).toEqual([filled, empty]);
});
