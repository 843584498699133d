/*
 * Checks how animation files are read, how an item's box is computed and how an animation plays,
 * stops and returns to its start. Time is driven by hand: `tick` runs the pending animation frame,
 * and fake timers stand in for the wait at the end.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type AnimationInfo, boxOf, readAnimation } from './animation-info';
import { SvgAnimation } from './svg-animation';

/**
 * X equals the frame's number, so an item's position tells which frame is shown.
 */
const frames = Array.from({ length: 200 }, (_, X) => `{X:${X},Y:50,S:1,A:0}`).join();
const file = `<?xml version="1.0"?><svg viewBox="0 0 600 400"><g id="line"/>
  <image id="i1" width="10" height="20"/><image id="btPlay"/><image id="btStop"/>
  <script>var animationInfo = {OffsetX:5,OffsetY:0,TotalFrames:200,Items:[{Id:1,W:1,H:1,Frames:[${frames}]}]};</script></svg>`;

it.each([
  ['plain', file, true],
  ['encoded', encodeURIComponent(file), true],
  ['with a bare percent sign', file.replace('<svg', '<svg width="100%"'), true],
  ['with data that is code', file.replace('Id:1', 'Id:alert(1)'), false],
  ['without data', '<svg></svg>', false],
])('reads an animation %s', (_name, text, moves) => {
  const found = readAnimation(text);
  expect(found?.drawing).toMatch(/^<svg/);
  expect(found?.info?.TotalFrames).toBe(moves ? 200 : undefined);
});

it('returns nothing for a file without a drawing', () => {
  expect(readAnimation('<html>Error</html>')).toBeUndefined();
});

it('rotates and scales an item around its centre', () => {
  // Scale 2 makes 10 × 20 into 20 × 40. The centre is X 100 + 5 = 105 and Y 50, so the corner lies
  // at 105 − 10 = 95 and 50 − 20 = 30.
  expect(boxOf({ W: 10, H: 20 }, { X: 100, Y: 50, S: 2, A: 90 }, { OffsetX: 5 })).toEqual({
    width: '20',
    height: '40',
    x: '95',
    y: '30',
    transform: 'rotate(90, 105, 50)',
  });
});

let drawing: SVGSVGElement;
let animation: SvgAnimation;
let progress: number;
/** Runs the next animation frame, `ms` after the previous one. */
let tick: (ms: number) => void;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  let now = 1000;
  let next: FrameRequestCallback | undefined;
  vi.stubGlobal('requestAnimationFrame', (run: FrameRequestCallback) => ((next = run), 1));
  vi.stubGlobal('cancelAnimationFrame', () => (next = undefined));
  tick = (ms) => {
    const run = next;
    // Cleared before the run, because the callback usually requests the following frame and that
    // request must survive.
    next = undefined;
    run?.((now += ms));
  };
  const holder = document.createElement('div');
  holder.innerHTML = file.slice(file.indexOf('<svg'));
  drawing = holder.querySelector('svg') as SVGSVGElement;
  const info = readAnimation(file)?.info as AnimationInfo;
  animation = new SvgAnimation(drawing, info, (percent) => (progress = percent));
  animation.setUp(300);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const at = (id: string, name: string) => drawing.querySelector(`#${id}`)?.getAttribute(name);
/** The current frame, read from the item's position: x is 5 + frame − 10 / 2. */
const frame = () => Number(at('i1', 'x'));
const press = (id: string) => drawing.querySelector(`#${id}`)?.dispatchEvent(new Event('click'));

it('places the buttons in the corner, large enough for a finger', () => {
  // The view box is 600 wide and shown at 300 px, so 23 px become 46 units. Play stands 1.25 × 46
  // = 57.5 from the right and bottom edges, Stop 2.5 × 46 = 115 from the right.
  expect(['x', 'y', 'width'].map((name) => at('btPlay', name))).toEqual(['542.5', '342.5', '46']);
  expect(['x', 'y', 'width'].map((name) => at('btStop', name))).toEqual(['485', '342.5', '46']);
});

it.each([60, 75, 90, 120, 144])('runs at the same speed on a screen of %d Hz', (hertz) => {
  press('btPlay');
  // The first frame only sets the starting time; elapsed time counts from there.
  tick(0);
  for (let count = 0; count < hertz; count++) tick(1000 / hertz);
  expect(frame()).toBe(60);
});

it('shows its progress, pauses on the last frame and returns to the first', () => {
  press('btPlay');
  expect(at('line', 'display')).toBe('none');
  tick(0);
  tick((50 * 1000) / 60);
  // 50 of 200 frames are 25%, and `play` adds 1.
  expect(progress).toBe(26);
  tick(5000);
  // This tick goes beyond the 200 frames, where `play` returns before moving the items, so the
  // last position drawn remains until the 2000 ms are over.
  expect(frame()).toBe(50);
  vi.advanceTimersByTime(2000);
  expect([frame(), progress, at('line', 'display')]).toEqual([0, 0, null]);
});

it('plays from the start when the user presses Stop and then Play', () => {
  press('btPlay');
  tick(0);
  tick(5000);
  press('btStop');
  press('btPlay');
  tick(16);
  expect(frame()).toBe(0);
  tick(50);
  // The first run had ended and set its timer to return to the start. Had Stop not cancelled it,
  // it would fire now and put the item back to 0; instead the 50 ms played leave it at frame 3.
  vi.advanceTimersByTime(2000);
  expect(frame()).toBe(3);
});
