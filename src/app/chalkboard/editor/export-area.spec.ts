/*
 * Checks when the export area follows the drawing and when it stays where the user put it. The
 * tests use a real canvas and read the area through `findCropArea`, which also refits it, so each
 * reading is a step of the test as well.
 */
import { Rect, util } from 'fabric/es';
import { expect, it } from 'vitest';
import { CropRect } from '../board/areas';
import { ChalkCanvas } from '../board/chalk-canvas';
import { layPaper } from '../testing/paper';
import { ExportArea } from './export-area';

const square = (at: number) =>
  new Rect({ left: at, top: at, width: 50, height: 50, originX: 'left', originY: 'top' });

it.each([
  ['around the drawn objects, even if the area was shown on the empty sheet', 0, 10],
  ['where the user had moved the area on the empty sheet', 40, 290],
])('exports the picture %s', (_, moved, left) => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 500, height: 500 });
  const area = new ExportArea(canvas);
  area.show(18);
  const frame = canvas.cropArea;
  // On an empty 500 × 500 sheet the area starts at 250, so a move by 40 gives 290. A move by 0
  // doesn't count as a choice: the area then follows the square at 15 and starts at 10.
  frame?.set({ left: frame.left + moved });
  area.hide();
  canvas.add(square(15));
  expect(Math.round(area.findCropArea().left)).toBe(left);
});

it('ignores presses until the export area is shown', () => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 500, height: 500 });
  const area = new ExportArea(canvas);
  expect(area.findCropArea()).toMatchObject({ evented: false, visible: false });
  area.show(18);
  expect(area.findCropArea()).toMatchObject({ evented: true, visible: true });
});

it('the export area follows the drawing after a failed save, after a look at it and after reopening', async () => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 500, height: 500 });
  canvas.add(square(100));
  let area = new ExportArea(canvas);
  const reaches = () => {
    const { left, width } = area.findCropArea().area;
    return Math.round(left + width);
  };
  // The area starts 5 before the square, at 95, and has the minimum width of 300.
  expect(reaches()).toBe(395);
  canvas.add(square(400));
  // The square ends at 451 including its outline of 1, and the margin adds 5.
  expect(reaches()).toBe(456);
  area.show(18);
  area.hide();
  canvas.add(square(430));
  expect(reaches()).toBe(486);

  // Older drawings don't say whether the user chose the area.
  for (const isOld of [false, true]) {
    const stored = canvas.toObject().objects;
    // Without `ownPlace`, `startEditing` has to recognise the area by comparing it with the
    // computed ones.
    if (isOld) for (const object of stored) delete object.ownPlace;
    canvas.clear();
    canvas.add(...(await util.enlivenObjects<Rect>(stored)));
    area = new ExportArea(canvas);
    area.startEditing();
    // The second round needs a square further right, since the one at 435 from the first round is
    // still on the sheet.
    canvas.add(square(isOld ? 442 : 435));
    expect(reaches()).toBe(isOld ? 498 : 491);
  }
  // Changing the shape counts as the user's choice, so the next square must not move the area.
  area.changeZone(1.5);
  const chosen = reaches();
  canvas.add(square(0));
  expect(reaches()).toBe(chosen);
});

it("follows a drawing of an older editor, whose area couldn't hold everything", () => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 480, height: 700 });
  const tall = new Rect({ left: 100, top: 100, width: 100, height: 300, originX: 'left' });
  tall.set({ originY: 'top', strokeWidth: 0 });
  // The stored area ends at 395 and at a height of 395, while the object reaches down to 400.
  canvas.add(tall, new CropRect({ left: 95, top: 95, width: 300, height: 300 }));
  const area = new ExportArea(canvas);
  area.startEditing();
  canvas.add(square(410));
  const { left, width } = area.findCropArea().area;
  expect(left + width).toBeGreaterThan(460);
});

it('exports the whole pitch if nothing is drawn on it', () => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 480, height: 700 });
  const pitch = { aspectRatio: 480 / 700, exportWidth: 800, minWidth: 400 };
  const area = new ExportArea(canvas, pitch);
  // The order matters: `findCropArea` updates the selected zone, which is read after it.
  const found = () => [Math.round(area.findCropArea().area.height), area.selectedCropZone()];
  expect(found()).toEqual([700, pitch]);
  canvas.add(square(100));
  expect(found()).toEqual([300, expect.objectContaining({ aspectRatio: 1 })]);
  // This removes the frame too. If it stayed, the area would be kept instead of returning to the
  // whole pitch.
  canvas.remove(...canvas.getObjects());
  expect(found()).toEqual([700, pitch]);
});
