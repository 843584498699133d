/*
 * Checks the form that saves a drawing, from the template record up to the encoded fields. `sent`
 * builds a document with `templateOf`, passes it to `savedForm` and parses the encoded text again,
 * so the tests see decoded values. The zoom test calls `templateOf` directly, because it needs a
 * canvas that was fitted to the screen.
 */
import { expect, it } from 'vitest';
import { CustomPracticeBean } from '../../core/records/custom-practice';
import type { ChalkCanvas } from '../board/chalk-canvas';
import { savedForm, templateOf } from './saved-form';

const template = { name: 'fullPitchV16', sport: 'Football', pitchScale: 530 };

/**
 * At this zoom the sheet measures 480 * 1.25 = 600 by 700 * 1.25 = 875, the actual size expected
 * below.
 */
const canvas = { sheetSize: { width: 480, height: 700 }, canvasScale: 1.25 } as ChalkCanvas;

/** Returns the form as the server decodes it. */
function sent(given: Partial<CustomPracticeBean>, exportWidth = 600, aspectRatio = 1.5) {
  const document = { objects: [], template: templateOf(canvas, { template }) };
  const drawing = {
    record: Object.assign(new CustomPracticeBean(), given),
    sportCodeId: 1011,
    userParams: { userAccountId: 7, psfId: 70 },
  };
  const form = savedForm(drawing, { document, picture: 'iVBO+/8=', exportWidth, aspectRatio });
  // Going through text proves that "+", "&" and "/" survive the encoding.
  return new URLSearchParams(`${form}`);
}

it('sends a new drawing with all fields of a record', () => {
  const form = sent({ title: '3 + 1 & back' });
  // Compares the order too. `userProfileId` is missing because `sent` gives none, and undefined
  // fields are dropped.
  expect([...form.keys()].join(' ')).toBe(
    'width height template canvasJson image sfId title description coachingPoints sportCategoryId ' +
      'equipment cpId sportCodeId privateContent customType forward dec',
  );
  expect(Object.fromEntries(form)).toMatchObject({
    title: '3 + 1 & back',
    image: 'iVBO+/8=',
    cpId: '-1',
    sfId: '70',
    sportCodeId: '1011',
  });
});

it('leaves out the texts of a stored drawing, so that they stay unchanged', () => {
  // With an id above 0, an empty title becomes undefined and the description isn't even read.
  const form = sent({ customPracticeId: 12, title: '', description: '<p>Run</p>' });
  expect(form.get('cpId')).toBe('12');
  for (const name of ['title', 'description', 'sportCodeId']) expect(form.has(name)).toBe(false);
});

it("sends the original template with the canvas's current size and zoom", () => {
  const form = sent({});
  const record = {
    ...template,
    isNew: true,
    actualWidth: 600,
    actualHeight: 875,
    canvasScale: 1.25,
  };
  expect(JSON.parse(form.get('template') ?? '')).toEqual(record);
  expect(JSON.parse(form.get('canvasJson') ?? '').template).toEqual(record);
});

// The fitted zoom of 0.8 must not be saved: without a stored zoom 1 applies, so the width stays
// 480; with 1.5 it is 480 * 1.5 = 720.
it.each([
  [undefined, 1, 480],
  [1.5, 1.5, 720],
])(
  "keeps the stored zoom of %s if the sheet was only fitted to a phone's screen",
  (zoom, kept, width) => {
    const { sheetSize } = canvas;
    const fitted = { sheetSize, canvasScale: 0.8, fittedTo: sheetSize } as ChalkCanvas;
    const record = templateOf(fitted, { template: { name: '', canvasScale: zoom } });
    expect(record).toMatchObject({ canvasScale: kept, actualWidth: width });
  },
);

// Halves are rounded up: 800 / (480 / 700) / 2 is about 583.3, which gives 584.
it.each([
  [600, 1, '300', '300'],
  [600, 1.5, '300', '200'],
  [800, 480 / 700, '400', '584'],
])(
  'a picture %i px wide with the aspect ratio %f is displayed at half its size',
  (width, shape, shownWidth, height) => {
    const form = sent({}, width, shape);
    expect([form.get('width'), form.get('height')]).toEqual([shownWidth, height]);
  },
);
