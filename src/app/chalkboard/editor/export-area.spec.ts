import { Rect } from 'fabric/es';
import { expect, it } from 'vitest';
import { ChalkCanvas } from '../board/chalk-canvas';
import { layPaper } from '../testing/paper';
import { ExportArea } from './export-area';

it.each([
  ['around what is drawn after a look at an empty sheet', 0, 10],
  ['where the coach had moved it on an empty sheet', 40, 290],
])('takes the picture %s', (_, moved, left) => {
  layPaper();
  const canvas = new ChalkCanvas(document.createElement('canvas'), { width: 500, height: 500 });
  const area = new ExportArea(canvas);
  area.show(18);
  const frame = canvas.cropArea;
  frame?.set({ left: frame.left + moved });
  area.hide();
  canvas.add(
    new Rect({ left: 15, top: 15, width: 50, height: 50, originX: 'left', originY: 'top' }),
  );
  expect(Math.round(area.findCropArea().left)).toBe(left);
  expect(area.selectedCropZone()).toBeDefined();
});
