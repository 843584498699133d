import { TestBed } from '@angular/core/testing';
import type { ActionSheetButton, ActionSheetOptions } from '@ionic/angular';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { provideTranslateService } from '@ngx-translate/core';
import { describe, expect, it, vi } from 'vitest';
import { OverlayService } from '../modal/overlay.service';
import {
  constrain,
  cropBox,
  type CropScene,
  type CropView,
  type Matrix,
  mirror,
  planCrop,
  START,
  turn,
  zoomTo,
} from './crop-view';
import { type CropResult, CropperService } from './cropper.service';
import { getJustFileName, getSiteCoverOpts, processOptimizationData } from './site-image';

describe('the picture under the crop box', () => {
  // Shown at half its size, 400 x 200, with a square box of 160 in its middle.
  const scene: CropScene = {
    picture: { width: 800, height: 400 },
    stage: { width: 400, height: 300 },
    aspectRatio: 1,
    isFree: false,
  };

  // At zoom 1 the picture is 400 x 200 and the box 160, so it can move (400 - 160) / 2 = 120
  // sideways and (200 - 160) / 2 = 20 up or down. Zoom stops at 160 / 200 = 0.8, where 320 - 160
  // leaves 80 each way. A quarter turn swaps the two limits. A free crop is not held back at all.
  it('fills the box however it is dragged, zoomed out and turned', () => {
    expect(cropBox(scene)).toEqual({ width: 160, height: 160 });
    const dragged = { ...START, x: 500, y: -500 };
    expect(constrain(dragged, scene)).toMatchObject({ x: 120, y: -20 });
    expect(constrain({ ...START, zoom: 0, x: 500 }, scene)).toMatchObject({ zoom: 0.8, x: 80 });
    expect(constrain(turn(dragged, 1), scene)).toMatchObject({ turns: 1, x: 20, y: 120 });
    const free = { ...scene, isFree: true };
    expect(constrain(dragged, free)).toEqual(dragged);
  });

  // The point at (30, -10) would move to (60, -20) at double size, so the picture shifts by (-30,
  // 10) to keep it in place.
  it('stays under the fingers while it is zoomed', () => {
    expect(zoomTo(START, 2, { x: 30, y: -10 })).toMatchObject({ zoom: 2, x: -30, y: 10 });
  });

  // Applies a canvas matrix to a point measured from the picture's middle, as the drawing code
  // places the picture. Adding 0 turns -0 into 0, which toEqual tells apart.
  const put = ([a, b, c, d, e, f]: Matrix, x: number, y: number) =>
    [a * x + c * y + e, b * x + d * y + f].map((value) => Math.round(value) + 0);

  // Each row gives where the points 100 px right of and 100 px below the picture's middle land on
  // the canvas, whose own middle is (160, 160). Together they pin down rotation, mirroring and
  // shift; the two mixed rows show that the order of turning and mirroring matters.
  it.each<[string, CropView, right: number[], down: number[]]>([
    ['as it is', START, [260, 160], [160, 260]],
    ['turned right', turn(START, 1), [160, 260], [60, 160]],
    ['turned left', turn(START, -1), [160, 60], [260, 160]],
    ['mirrored', mirror(START, 'x'), [60, 160], [160, 260]],
    ['turned, then mirrored', mirror(turn(START, 1), 'x'), [160, 260], [260, 160]],
    ['mirrored, then turned', turn(mirror(START, 'x'), 1), [160, 60], [60, 160]],
    ['moved', { ...START, x: 10, y: 20 }, [280, 200], [180, 300]],
  ])('is cropped %s', (_, view, right, down) => {
    const { width, height, transform } = planCrop(view, scene, { limit: 720 });
    // One screen pixel covers two picture pixels, so the box of 160 yields 320, below the limit of
    // 720. For the same reason the move by (10, 20) shifts the result by (20, 40).
    expect([width, height]).toEqual([320, 320]);
    expect(put(transform, 100, 0)).toEqual(right);
    expect(put(transform, 0, 100)).toEqual(down);
  });

  // A limit only shrinks, here from 320 to 100, while an exact output size also enlarges, here to
  // 600.
  it('is cropped in its own pixels up to a limit, or in an exact size', () => {
    expect(planCrop(START, scene, { limit: 100 })).toMatchObject({ width: 100, height: 100 });
    const output = { width: 600, height: 600 };
    expect(planCrop(START, scene, { output })).toMatchObject(output);
  });
});

describe('asking for a picture', () => {
  it.each([
    { whose: 'profile', appName: undefined, choices: ['Take Photo', 'From Folder', 'Cancel'] },
    { whose: 'voucherImage', appName: undefined, choices: ['From Folder', 'Cancel'] },
    {
      whose: 'chat',
      appName: 'corvane',
      choices: ['Take Photo', 'From Folder', 'Remove Image', 'Cancel'],
    },
  ])('offers for $whose in $appName: $choices', async ({ whose, appName, choices }) => {
    // Both variables belong to the sheet created last: a second request replaces them.
    let buttons: ActionSheetButton[] = [];
    let close: (how: { role: string }) => void = () => undefined;
    const create = async (options: ActionSheetOptions) => {
      buttons = options.buttons as ActionSheetButton[];
      const closed = new Promise<{ role: string }>((resolve) => (close = resolve));
      return { addEventListener: vi.fn(), present: vi.fn(), onDidDismiss: () => closed };
    };
    TestBed.configureTestingModule({
      providers: [
        provideTranslateService(),
        { provide: ActionSheetController, useValue: { create } },
        { provide: OverlayService, useValue: {} },
      ],
    });
    const field = document.createElement('input');
    const opened = vi.spyOn(field, 'click');
    const ask = (): Promise<CropResult> =>
      TestBed.inject(CropperService).getImage(field, {
        updateId: 1,
        title: 'Title',
        width: 300,
        height: 300,
        whose,
        appName,
        hasImage: true,
      });
    // Not awaited yet, because the request stays pending until a button or the closing of the
    // sheet settles it.
    const result = ask();
    await expect.poll(() => buttons.map(({ text }) => text)).toEqual(choices);
    buttons.find(({ text }) => text === 'From Folder')?.handler?.();
    expect(opened).toHaveBeenCalledOnce();
    // The field was clicked but no file was chosen, so closing with this role ends the request
    // without a result.
    close({ role: 'cancel' });
    expect(await result).toBeUndefined();

    const remove = buttons.find(({ text }) => text === 'Remove Image');
    if (!remove) return;
    const second = ask();
    // The second sheet brings new button objects, so the old one disappears from the list. Without
    // this wait, the next line could press the button of the first, finished request.
    await expect.poll(() => buttons).not.toContain(remove);
    buttons.find(({ text }) => text === 'Remove Image')?.handler?.();
    expect(await second).toBe('removeImage');
  });
});

describe('pictures for a web site', () => {
  // The stem ends at the first dot after the last slash, and each run of other characters becomes
  // one "_": "my photo (1)" gives "my_photo_1_". The type is expected twice, for the picture and
  // its thumbnail.
  it.each([
    [undefined, 'upload', 'image/jpeg'],
    ['/photos/my photo (1).jpeg', 'my_photo_1_', 'image/jpeg'],
    ['logo.png', 'logo', 'image/png'],
    ['logo.PNG', 'logo', 'image/jpeg'],
    ['team.logo.png', 'team', 'image/jpeg'],
  ])('made from %s are named %s, of type %s', (fileName, stem, type) => {
    expect(getJustFileName(fileName)).toBe(stem);
    expect(getSiteCoverOpts(fileName).map(({ fileType }) => fileType)).toEqual([type, type]);
  });

  it('are uploaded in one form, with its fields in the right order', () => {
    const results = [
      { base64: 'A', type: 'imageDataString', fileExtension: '.png' },
      { base64: 'B', type: 'thumbImageDataString', fileExtension: '.jpeg' },
    ] as const;
    // Comparing entries instead of objects makes the order of the fields count. The ".png" of the
    // first result replaces the ".jpeg" passed in, and the later ".jpeg" result does not change it
    // back.
    expect(Object.entries(processOptimizationData([...results], 7, 'logo', '.jpeg'))).toEqual([
      ['directoryFromId', 7],
      ['fileName', 'logo'],
      ['fileExtension', '.png'],
      ['mainName', 'logo'],
      ['thumbName', 'logo-thumb'],
      ['imageDataString', 'A'],
      ['thumbImageDataString', 'B'],
    ]);
  });
});
