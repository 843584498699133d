import { TestBed } from '@angular/core/testing';
import { ActiveSelection, type FabricObject } from 'fabric/es';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ToastService } from '../../core/toast.service';
import { ChalkCanvas } from '../board/chalk-canvas';
import { ChalkPicture } from '../board/chalk-picture';
import { ChalkShapeService } from '../board/chalk-shape.service';
import { documentOf, objectsOf, type StoredObject } from '../board/drawing-document';
import type { LinePath } from '../board/line-path';
import type { XY } from '../board/points';
import { canvasTemplates } from '../catalogue/canvas-layouts';
import { CanvasTemplate } from '../catalogue/canvas-template';
import { CanvasConfig } from '../catalogue/canvas-template';
import { chalkFields } from '../catalogue/chalk-fields';
import type { ChalkTool } from '../catalogue/chalk-tool';
import { chalkToolSets, toolGroupsForSport } from '../catalogue/tool-sets';
import { layPaper } from '../testing/paper';
import { ChalkCanvasService } from './chalk-canvas.service';
import { ExportArea } from './export-area';
import { HistoryService } from './history.service';
import { ObjectEditsService } from './object-edits.service';
import { nameOfObject } from './object-name';
import { latinLetterOf, pressSheetKey } from './sheet-keys';
import { SheetService } from './sheet.service';
import { ToolbarService } from './toolbar.service';

const layout = canvasTemplates.find(({ name }) => name === 'fullPitchV16');
const tools = chalkToolSets.flatMap((set) =>
  [set.tool ?? [], toolGroupsForSport(set, 'Football').flatMap(({ options }) => options)].flat(),
);
const toolOf = (id: string) => tools.find((tool) => tool.id === id) as ChalkTool;

let canvas: ChalkCanvas;
let controller: ChalkCanvasService;
let edits: ObjectEditsService;
let shapes: ChalkShapeService;

beforeEach(() => {
  layPaper();
  TestBed.configureTestingModule({ providers: [HistoryService, SheetService, ToolbarService] });
  controller = TestBed.inject(ChalkCanvasService);
  edits = TestBed.inject(ObjectEditsService);
  shapes = TestBed.inject(ChalkShapeService);
  canvas = newSheet();
});

/** Creates a sheet whose selection events reach the controller, as in the editor. */
function newSheet(): ChalkCanvas {
  const sheet = new ChalkCanvas(document.createElement('canvas'), { width: 480, height: 700 });
  const select = () => controller.objectSelected(sheet.getActiveObject());
  sheet.on({
    'selection:created': select,
    'selection:updated': select,
    'selection:cleared': () => controller.clearSelection(),
  });
  controller.canvas = sheet;
  const template = new CanvasTemplate(layout as never, new CanvasConfig(false, false));
  controller.initialSetup(false, template, 'Football');
  return sheet;
}

function draw(id: string, from: XY, to: XY = from): LinePath {
  controller.selectedTool = toolOf(id);
  press(from, to);
  return canvas.getObjects().at(-1) as LinePath;
}

/** Presses beside all objects, which first clears the selection. */
function press(from: XY, to: XY = from): void {
  canvas.discardActiveObject();
  controller.mouseDown(from);
  if (to !== from) controller.mouseMove([to]);
  controller.mouseUp();
}

const at = (x: number, y: number): XY => ({ x, y });

const pointerAt = (clientX: number) => new PointerEvent('pointermove', { clientX, clientY: 110 });

describe('drawing', () => {
  it('draws with the first tool of an open tool set, and with none after the set is closed', () => {
    const toolbar = TestBed.inject(ToolbarService);
    toolbar.setToolSet('linesShapes');
    toolbar.done();
    press(at(100, 100), at(200, 150));
    expect(canvas.getObjects()).toHaveLength(0);
    toolbar.setToolSet('linesShapes');
    press(at(100, 100), at(200, 150));
    expect(canvas.getObjects()).toHaveLength(1);
  });

  it('selects a drawn line and keeps its tool; the next press clears both, and another press draws nothing', () => {
    const line = draw('straight_dashed', at(100, 100), at(200, 150));
    expect(line.ends.map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([
      [100, 100],
      [200, 150],
    ]);
    expect(canvas.getActiveObject()).toBe(line);
    const { tool, origin } = controller.inUse() ?? {};
    expect([tool?.id, origin]).toEqual(['straight_dashed', 'chosen']);
    press(at(300, 300), at(400, 400));
    press(at(300, 300), at(400, 400));
    expect(controller.selectedTool).toBeUndefined();
    expect(canvas.getObjects()).toHaveLength(1);
  });

  it('a tap with a line or area tool draws one of a default size; freehand draws nothing', () => {
    expect(draw('straight_solid', at(100, 100)).width).toBe(100);
    expect(draw('rectangle_area', at(10, 10)).width).toBe(80);
    const before = canvas.getObjects().length;
    draw('freeHand', at(10, 10));
    expect(canvas.getObjects()).toHaveLength(before);
  });

  it('keeps what a tap draws on the sheet, also near its edges', async () => {
    expect(draw('straight_solid', at(470, 100)).ends.map(({ x }) => Math.round(x))).toEqual([
      470, 370,
    ]);
    expect(draw('curved_solid', at(100, 50)).controlPoints?.[3]).toEqual(at(100, 150));
    const { left, top, width, height } = draw('rectangle_area', at(470, 690));
    expect([left, top, width, height]).toEqual([390, 610, 80, 80]);
    // On touch screens, pictures are placed beside the finger.
    controller.usePointer('touch');
    controller.selectedTool = toolOf('dot_red');
    press(at(478, 698));
    await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(4));
    const dot = canvas.getObjects()[3].getBoundingRect();
    expect(dot.left + dot.width).toBeCloseTo(480);
    expect(dot.top + dot.height).toBeCloseTo(700);
  });

  it('places a picture at each press, turned as the tool was set at that moment', async () => {
    controller.selectedTool = toolOf('dot_red');
    for (const x of [50, 100]) {
      controller.mouseDown(at(x, 80));
      controller.mouseUp();
      controller.changeTool({ angle: 90 });
    }
    await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(2));
    const placed = canvas.getObjects().map(({ left, angle }) => [left, angle]);
    expect(placed).toEqual([
      [50, 0],
      [100, 90],
    ]);
    const [first, second] = canvas.getObjects();
    expect(first.getScaledWidth()).toBeCloseTo(12.8);

    // The tool of a selected picture shows that picture's angle, also while it is rotated by hand.
    const angle = () => controller.inUse()?.settings.angle;
    canvas.setActiveObject(first);
    expect(angle()).toBe(0);
    canvas.setActiveObject(second);
    expect(angle()).toBe(90);
    controller.objectTurned(second.set({ angle: 45 }));
    expect(angle()).toBe(45);
    controller.clearSelection();
    controller.selectedTool = toolOf('dot_red');
    expect(angle()).toBe(0);
  });
});

describe('editing', () => {
  it("moves a curve's points with it, and gives a copy its own points", async () => {
    const curve = draw('curved_solid', at(100, 100), at(200, 200));
    const start = curve.controlPoints?.[0];
    curve.set({ left: curve.left + 30 });
    expect(curve.controlPoints?.[0]).toEqual(at(130, 100));
    await edits.duplicateSeletion();
    const copy = canvas.getActiveObject() as LinePath;
    expect(copy.controlPoints?.[0]).toEqual(at(140, 110));
    expect(copy.id).not.toBe(curve.id);
    expect(start).toEqual(at(100, 100));
  });

  it('puts no copy exactly on another object, not even in the corner of the sheet', async () => {
    draw('rectangle_area', at(455, 675), at(475, 695));
    for (let copies = 0; copies < 4; copies++) await edits.duplicateSeletion();
    const places = canvas
      .getObjects()
      .map(({ left, top }) => `${Math.round(left)} ${Math.round(top)}`);
    expect(new Set(places).size).toBe(5);
  });

  it("changes a line's kind and end caps without moving it", () => {
    const line = draw('straight_solid', at(100, 100), at(300, 100));
    edits.setLineType('squiggle');
    edits.setEndCap('arrowDbl');
    expect(controller.selectedTool?.id).toBe('straight_dribble');
    expect(line.endCap?.startType).toBe('arrow');
    expect(line.ends.map(({ y }) => Math.round(y))).toEqual([100, 100]);
    expect(canvas.getActiveObject()).toBe(line);
  });

  it('moves the ends and bends of lines by keyboard, and announces what the arrow keys move', () => {
    const said: string[] = [];
    const press = (...keys: string[]) =>
      keys.forEach((key) =>
        pressSheetKey(new KeyboardEvent('keydown', { key }), canvas, controller, (text) =>
          said.push(text),
        ),
      );
    const ends = ({ ends }: LinePath) => ends.map(({ x, y }) => [Math.round(x), Math.round(y)]);
    const line = draw('straight_solid', at(100, 100), at(200, 100));
    press('End', 'ArrowDown', 'ArrowDown', 'Home', 'ArrowLeft');
    expect(ends(line)).toEqual([
      [99, 100],
      [200, 102],
    ]);
    expect(nameOfObject(line, canvas, 'Football')).toBe('Straight Line, black, 1 of 1');
    // After the line is selected again, the arrow keys move all of it.
    press('PageDown', 'ArrowUp');
    expect(ends(line)[1]).toEqual([200, 101]);
    const curve = draw('curved_solid', at(100, 300), at(200, 300));
    const before = curve.controlPoints ?? [];
    press('End', 'End', 'ArrowUp');
    expect(curve.controlPoints?.[2].y).toBe(before[2].y - 1);
    expect(said).toEqual([
      'End of the line',
      'Start of the line',
      expect.stringMatching(/^\d+ % from the left, \d+ % from the top$/),
      'End of the line',
      'Second bend',
    ]);
  });

  it('resizes areas by their corners with the keyboard', () => {
    const said: string[] = [];
    const press = (...keys: string[]) =>
      keys.forEach((key) =>
        pressSheetKey(
          new KeyboardEvent('keydown', { key, shiftKey: key.startsWith('Arrow') }),
          canvas,
          controller,
          (text) => said.push(text),
        ),
      );
    for (const tool of ['rectangle_area', 'circle_area']) {
      const area = draw(tool, at(100, 100), at(200, 160));
      const box = () => {
        const { left, top, width, height } = area;
        return [left, top, width, height].map(Math.round);
      };
      const [left, top, width, height] = box();
      press('End', 'ArrowRight', 'ArrowDown', 'Home', 'ArrowRight');
      expect(box()).toEqual([left + 10, top, width, height + 10]);
      // After the area is selected again, the arrow keys move it.
      press('PageDown', 'PageUp', 'ArrowLeft');
      expect(box()).toEqual([left, top, width, height + 10]);
    }
    expect(said[0]).toBe('Bottom right corner');
    expect(said[1]).toMatch(/^\d+ % wide, \d+ % high$/);
  });

  it('draws the next area in the colour and thickness of the last one', () => {
    draw('rectangle_area', at(10, 10), at(60, 60));
    edits.setColor('#FF0000', false);
    edits.setBrushWidth(4);
    const { fill, strokeWidth } = draw('circle_area', at(100, 10), at(160, 60));
    expect([fill, strokeWidth]).toEqual(['#FF0000', 4]);
  });
});

it('repaints the sheet after it was set to the size it already had', () => {
  canvas.renderAll();
  const paint = vi.spyOn(canvas, 'renderCanvas');
  canvas.resizeTo({ width: 480, height: 700 });
  canvas.renderAll();
  expect(paint).toHaveBeenCalled();
});

it('selects, moves and undoes nothing but the frame while the export area is edited', () => {
  const line = draw('straight_solid', at(100, 100), at(200, 100));
  const history = TestBed.inject(HistoryService);
  history.follow(canvas);
  line.set({ left: 200 });
  history.addStep();
  const area = new ExportArea(canvas);
  area.show(18);
  canvas.discardActiveObject();
  const find = () => canvas.searchPossibleTargets(canvas.getObjects(), at(200, 100)).target;
  expect(find()).toBe(canvas.cropArea);
  const key = new KeyboardEvent('keydown', { key: 'PageDown' });
  pressSheetKey(key, canvas, controller, () => undefined);
  expect(canvas.getActiveObject()).toBe(canvas.cropArea);
  history.undo();
  expect(line.left).toBe(200);
  area.hide();
  expect(find()).toBe(line);
  history.stop();
});

describe('mistakes', () => {
  it('choosing "no colour" never makes later lines invisible, and removes only the outline of filled areas', () => {
    draw('straight_solid', at(100, 100), at(200, 100));
    edits.setColor('#FF0000', true);
    edits.setColor(null, true);
    expect(draw('curved_solid', at(100, 100), at(200, 200)).stroke).toBe('#FF0000');
    draw('rectangle_area', at(10, 10), at(60, 60));
    edits.setColor('#FFFF00', false);
    controller.changeTool({ stroke: null });
    edits.setColor(null, true);
    expect(draw('rectangle_area', at(100, 10), at(160, 60)).stroke).toBeNull();
  });

  it('places a player exactly at the mouse, and close to a finger at any zoom', async () => {
    const shown: number[] = [];
    controller.selectedTool = toolOf('dot_red');
    for (const [pointer, zoom] of [
      ['touch', 1],
      ['touch', 4],
      ['mouse', 4],
    ] as const) {
      canvas.setZoom(zoom);
      controller.usePointer(pointer);
      controller.mouseDown(at(100, 100));
      controller.mouseUp();
      await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(1));
      shown.push(canvas.getObjects()[0].left);
      canvas.clear();
    }
    expect(shown).toEqual([112, 103, 100]);
  });

  it('a second tap while the player is still loading adds no other one, and a failure is reported', async () => {
    const report = vi.spyOn(TestBed.inject(ToastService), 'presentToast').mockResolvedValue();
    vi.spyOn(console, 'warn').mockReturnValue();
    const answers: { resolve(): void; reject(reason: Error): void }[] = [];
    const decode = vi
      .spyOn(HTMLImageElement.prototype, 'decode')
      .mockImplementation(
        () => new Promise((resolve, reject) => answers.push({ resolve, reject })),
      );
    const tap = (...positions: number[]) => {
      for (const x of positions) {
        controller.mouseDown(at(x, 100));
        controller.mouseUp();
      }
    };
    controller.selectedTool = toolOf('dot_blue');
    tap(100, 110, 130);
    answers[0].reject(new Error('offline'));
    await vi.waitFor(() => expect(report).toHaveBeenCalledWith('The picture could not be loaded.'));
    expect(canvas.getObjects()).toHaveLength(0);
    tap(100, 110, 130);
    answers[1].resolve();
    await vi.waitFor(() => expect(canvas.getObjects().map(({ left }) => left)).toEqual([100, 130]));
    decode.mockRestore();
  });

  it('a shaking hand neither moves a player that it taps, nor draws specks, at any zoom', () => {
    const area = draw('rectangle_area', at(100, 100), at(160, 160));
    const drag = (by: number) => {
      canvas.setActiveObject(area);
      canvas._setupCurrentTransform(pointerAt(110), area, true);
      canvas._transformObject(pointerAt(110 + by));
      canvas.endCurrentTransform();
      return area.left;
    };
    const widthOf = (by: number) => draw('straight_solid', at(300, 300), at(300 + by, 300)).width;
    for (const [pointer, zoom, shake] of [
      ['mouse', 1, 2],
      ['touch', 1, 8],
      ['touch', 4, 8],
    ] as const) {
      canvas.setZoom(zoom);
      controller.usePointer(pointer);
      const { left } = area;
      expect([drag(shake), widthOf(shake / zoom)]).toEqual([left, 100]);
      expect(drag(shake + 2)).toBeCloseTo(left + (shake + 2) / zoom);
      expect(widthOf((shake + 2) / zoom)).toBeCloseTo((shake + 2) / zoom);
    }
  });

  it("an area without a fill doesn't take over the one selected before", () => {
    const plain = draw('rectangle_area', at(10, 10), at(60, 60));
    const red = draw('circle_area', at(100, 10), at(160, 60));
    edits.setColor('#FF0000', false);
    const fills = [plain, red, plain].map((area) => {
      canvas.setActiveObject(area);
      return controller.inUse()?.settings.fill;
    });
    expect(fills).toEqual([null, '#FF0000', null]);
  });

  it('keeps a typed text in the middle of the view and on the sheet, even with very long words', () => {
    const inView = vi.spyOn(canvas, 'middleInView', 'get').mockReturnValue(at(300, 400));
    for (const middle of [at(300, 400), at(470, 690)]) {
      inView.mockReturnValue(middle);
      controller.selectedTool = toolOf('text');
      for (const length of [1, 7, 30, 90]) {
        edits.typeText(`Press ${'x'.repeat(length)}`);
        const text = canvas.getObjects().at(-1) as FabricObject;
        const { left, top, width, height } = text;
        const isOnSheet = left >= 0 && top >= 0 && left + width <= 480 && top + height <= 700;
        expect(isOnSheet).toBe(true);
        if (middle.x === 300 && length < 30) expect(text.getCenterPoint()).toMatchObject(middle);
      }
      edits.endTyping(undefined);
      controller.clearSelection();
    }
  });

  it('an area made invisible leaves the next one visible', () => {
    draw('rectangle_area', at(10, 10), at(60, 60));
    controller.changeTool({ opacity: 0 });
    controller.clearSelection();
    draw('rectangle_area', at(100, 10), at(160, 60));
    expect(canvas.getObjects().map(({ opacity }) => opacity)).toEqual([1, 1]);
  });

  it('"Send Backward" passes the next object that can be seen', () => {
    const lower = draw('rectangle_area', at(10, 10), at(60, 60));
    new ExportArea(canvas).findCropArea();
    const upper = draw('circle_area', at(100, 10), at(160, 60));
    expect(edits.getOrdering()).toEqual({ canGoForward: false, canGoBack: true });
    edits.setOrder('sendBackward');
    expect(canvas.getObjects().indexOf(upper)).toBeLessThan(canvas.getObjects().indexOf(lower));
    expect(edits.getOrdering()).toEqual({ canGoForward: true, canGoBack: false });
  });

  it('objects can be selected after the text tool was closed without a text', () => {
    const line = draw('straight_solid', at(100, 100), at(200, 100));
    controller.selectedTool = toolOf('text');
    expect(line.selectable).toBe(false);
    edits.leaveTool();
    expect(line.selectable).toBe(true);
  });

  it('keeps part of every dragged object on the sheet', () => {
    const area = draw('rectangle_area', at(10, 10), at(60, 60));
    const other = draw('circle_area', at(300, 10), at(310, 20));
    for (const [x, y] of [
      [-500, 900],
      [900, -500],
    ]) {
      area.set({ left: x, top: y });
      controller.objectMoving(area);
      expect(Math.abs(area.left - 218)).toBeLessThan(260);
      expect(Math.abs(area.top - 328)).toBeLessThan(370);
    }
    area.set({ left: 10, top: 10 });
    canvas.discardActiveObject();
    const group = new ActiveSelection([area, other], { canvas });
    group.set({ left: group.left + 400 });
    controller.objectMoving(group);
    expect(other.getBoundingRect().left).toBeLessThan(480);
  });
});

it.each([
  ['я', 'KeyZ', 'z'],
  ['Ζ', 'KeyZ', 'z'],
  ['غ', 'KeyY', 'y'],
  ['ז', 'KeyZ', 'z'],
  ['z', 'KeyY', 'z'],
  ['W', 'KeyZ', 'w'],
  [';', 'KeyZ', ';'],
])('reads %s on the key %s as %s, so that Ctrl+Z works on every keyboard', (key, code, letter) => {
  expect(latinLetterOf(new KeyboardEvent('keydown', { key, code }))).toBe(letter);
});

describe('undo', () => {
  let history: HistoryService;

  beforeEach(() => {
    history = TestBed.inject(HistoryService);
    history.follow(canvas);
  });
  afterEach(() => history.stop());

  const widths = () => canvas.getObjects().map(({ strokeWidth }) => strokeWidth);
  const step = (work: () => unknown) => {
    work();
    history.addStep();
  };

  it('undoes and redoes drawing, changing, reordering and deleting', () => {
    const shown = [widths()];
    const steps = [
      () => draw('straight_solid', at(100, 100), at(200, 100)),
      () => edits.setBrushWidth(5),
      () => draw('rectangle_area', at(50, 50), at(90, 90)),
      () => edits.setBrushWidth(2),
      () => edits.setOrder('sendToBack'),
      () => edits.deleteSeletion(),
    ];
    for (const work of steps) {
      step(work);
      shown.push(widths());
    }
    expect(shown).toEqual([[], [1], [5], [5, expect.any(Number)], [5, 2], [2, 5], [5]]);
    for (const before of shown.slice(0, -1).reverse()) {
      history.undo();
      expect(widths()).toEqual(before);
    }
    expect(history.canUndo()).toBe(false);
    for (const after of shown.slice(1)) {
      history.redo();
      expect(widths()).toEqual(after);
    }
  });

  it('keeps the steps to redo when players are selected together, and undoes mirroring', async () => {
    controller.selectedTool = toolOf('speechBubble');
    controller.changeTool({ angle: 270 });
    for (const x of [50, 200]) press(at(x, 300));
    await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(2));
    step(() => canvas.discardActiveObject());
    const [bubble] = canvas.getObjects();
    step(() => bubble.set({ flipX: true }));
    history.undo();
    expect(bubble.flipX).toBe(false);
    canvas.setActiveObject(new ActiveSelection(canvas.getObjects(), { canvas }));
    step(() => canvas.discardActiveObject());
    expect(history.canRedo()).toBe(true);
  });

  it('a second finger cancels what the first one did: the same line stays selected and is not moved', () => {
    const line = draw('straight_solid', at(100, 100), at(200, 100));
    const area = draw('rectangle_area', at(50, 150), at(90, 190));
    canvas.setActiveObject(line);
    const inUse = controller.inUse();
    dispatchEvent(new Event('pointerdown'));
    canvas.setActiveObject(area);
    const positions = [line.left, area.left];
    area.set({ left: 300 });
    dispatchEvent(new Event('pointerdown'));
    history.cancelPress();
    dispatchEvent(new Event('pointerup'));
    expect(canvas.getActiveObject()).toBe(line);
    expect(controller.inUse()?.tool).toBe(inUse?.tool);
    expect([line.left, area.left]).toEqual(positions);

    // While "Move" is on, nothing can be selected, even after a pinch.
    canvas.discardActiveObject();
    controller.changeMouse();
    dispatchEvent(new Event('pointerdown'));
    history.cancelPress();
    expect([line.selectable, canvas.selection]).toEqual([false, false]);
  });

  it('a pinch that begins on a freshly placed player leaves it selectable', async () => {
    controller.selectedTool = toolOf('dot_red');
    press(at(100, 100));
    await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(1));
    const [player] = canvas.getObjects();
    dispatchEvent(new Event('pointerdown'));
    canvas.setActiveObject(player, pointerAt(100));
    history.cancelPress();
    dispatchEvent(new Event('pointerup'));
    expect([controller.inUse()?.origin, player.selectable]).toEqual(['chosen', true]);
  });

  it('takes back only the drag of a text that is still typed, which keeps its place', () => {
    controller.selectedTool = toolOf('text');
    edits.typeText('Press hihg');
    const [text] = canvas.getObjects();
    const { left } = text;
    canvas._setupCurrentTransform(pointerAt(0), text, true);
    text.set({ left: left + 50 });
    canvas.endCurrentTransform();
    edits.typeText('Press high');
    expect(text.left).toBe(left + 50);
    history.undo();
    expect(canvas.getObjects()).toEqual([text]);
    expect(text.left).toBe(left);
  });

  it('takes back only the drag of another object right after typing', () => {
    const area = draw('rectangle_area', at(50, 50), at(90, 90)) as FabricObject;
    step(() => canvas.discardActiveObject());
    controller.selectedTool = toolOf('text');
    edits.typeText('Press high');
    const { left } = area;
    canvas._setupCurrentTransform(pointerAt(0), area, false);
    area.set({ left: left + 50 });
    canvas.endCurrentTransform();
    edits.endTyping(undefined);
    history.undo();
    expect([canvas.getObjects().length, area.left]).toEqual([2, left]);
  });

  it('records new steps after a text was removed while it was typed', () => {
    controller.selectedTool = toolOf('text');
    edits.typeText('Press');
    canvas.remove(...canvas.getObjects());
    edits.endTyping(undefined);
    step(() => draw('straight_solid', at(100, 100), at(200, 100)));
    step(() => draw('curved_solid', at(100, 200), at(200, 200)));
    history.undo();
    expect(canvas.getObjects()).toHaveLength(1);
  });

  it("restores a line's points, and objects that were moved together", () => {
    const line = draw('curved_solid', at(100, 100), at(200, 200));
    const area = draw('circle_area', at(10, 10), at(50, 50)) as FabricObject;
    step(() => canvas.discardActiveObject());
    const points = line.controlPoints;
    const group = new ActiveSelection([line, area], { canvas });
    canvas.setActiveObject(group);
    step(() => group.set({ left: group.left + 40 }));
    history.undo();
    expect([line.controlPoints, area.left]).toEqual([points, 10]);
    history.redo();
    expect([line.controlPoints?.[0].x, area.left]).toEqual([140, 50]);
  });
});

describe('a stored drawing', () => {
  const reopen = async (objects: StoredObject[]): Promise<FabricObject[]> => {
    const revived = await objectsOf({ objects }, shapes);
    canvas = newSheet();
    canvas.add(...revived);
    return revived;
  };
  const stored = () =>
    JSON.parse(JSON.stringify(documentOf(canvas).objects)).map((object: StoredObject) => ({
      ...object,
      id: undefined,
    }));

  it('is restored unchanged, even with 500 objects', async () => {
    const kinds = tools.filter(({ classCat }) => /line|area|freeHand/.test(classCat));
    const drawn = Array.from({ length: 498 }, (_, index) => kinds[index % kinds.length]);
    drawn.forEach(({ id }, index) =>
      draw(id, at(index % 90, index), at(300 - index / 3, index + 9)),
    );
    canvas.discardActiveObject();
    controller.selectedTool = toolOf('grid1');
    press(at(240, 500));
    controller.selectedTool = toolOf('text');
    edits.updateTextSeletion('Press high');
    await vi.waitFor(() => expect(canvas.getObjects()).toHaveLength(500));
    canvas.discardActiveObject();
    const before = stored();
    // The size of new lines depends on the zoom; stored lines must keep theirs.
    canvas.canvasScale = 1.5;
    await reopen(before);
    expect(stored()).toEqual(before);
  });

  it('lets presses through its pitch, so that lines and areas can be selected', async () => {
    const pitch = new ChalkPicture({ imageType: 'background', left: 240, top: 350 } as never);
    pitch.set({ width: 480, height: 700, svgOptions: chalkFields[0] });
    const { left, top, ...area } = { left: 100, top: 100, width: 200, height: 200 };
    await reopen([
      { ...(pitch.toObject() as StoredObject), type: 'path-group' },
      { type: 'rect', left, top, ...area, stroke: '#000000', fill: null },
    ]);
    const [, drawn] = canvas.getObjects();
    const { target } = canvas.searchPossibleTargets(canvas.getObjects(), at(200, 200));
    expect(target).toBe(drawn);
  });

  it('offers handles to resize equipment only if its tool allows it', async () => {
    const group = { type: 'path-group', width: 20, height: 20 };
    const pieces = await reopen([
      { ...group, svgOptions: { ...toolOf('grid1'), scalable: undefined } },
      { ...group, svgOptions: { ...toolOf('grid1') } },
    ]);
    expect(pieces.map((piece) => piece.isControlVisible('tl'))).toEqual([false, true]);
  });

  it('is converted if it comes from an older editor', async () => {
    const stroke = { stroke: '#000000', strokeWidth: 1 };
    const points = [at(50, 50), at(80, 20), at(120, 80), at(150, 50)];
    const [circle, rect, curve, unknown] = await reopen([
      { type: 'circle', radius: 20, scaleX: 2, scaleY: 1.5, left: 10, top: 10, ...stroke },
      { type: 'rect', width: 100, height: 50, scaleX: 2, scaleY: 1, ...stroke },
      {
        type: 'path',
        lineType: 'curved',
        strokeType: 'solid',
        path: [
          ['M', 0, 0],
          ['L', 1, 1],
        ],
        controlPoints: points,
        arrowHead: { arrowPoint: at(1, 1), upperArm: at(0, 0), lowerArm: at(0, 1) },
        left: 100,
        top: 50,
        originX: 'center',
        originY: 'center',
        ...stroke,
      },
      { type: 'stamp', secret: 7 },
      { type: 'activeSelection', objects: [] },
    ]);
    expect(circle).toMatchObject({ type: 'ellipse', rx: 40, ry: 30, scaleX: 1, scaleY: 1 });
    expect(rect).toMatchObject({ width: 200, scaleX: 1 });
    expect((curve as LinePath).endCap).toMatchObject({ startType: '', endType: 'arrow' });
    expect(Object.keys(curve.controls)).toEqual(['cp_0', 'cp_1', 'cp_2', 'cp_3']);
    // An object of an unknown type is hidden and saved again unchanged.
    expect(unknown.visible).toBe(false);
    expect(documentOf(canvas).objects?.[3]).toEqual({ type: 'stamp', secret: 7 });
  });
});
