import type { Browser, Page } from '@playwright/test';
import { ChalkboardPage } from '../../e2e/pages/chalkboard.page.ts';
import {
  CROWDED_SIZE as SIZE,
  crowdedDrawing,
} from '../../local-server/chalkboard/sample-drawings.ts';
import { readFrames, watchFrames } from './frames.ts';
import { signIn } from './phone.ts';

const OBJECTS = 500;
const STEPS = 120;

/**
 * Measures dragging one of 500 objects, and the time until a tap selects one, without slowing down
 * the processor.
 */
export async function dragAmongMany(chrome: Browser, origin: string): Promise<string> {
  const context = await chrome.newContext({ viewport: { width: 1280, height: 900 } });
  const session = await signIn(context, origin);
  const page = await context.newPage();
  await page.goto(origin + (await storeDrawing(origin, session)));
  const board = new ChalkboardPage(page);
  await board.edit();
  await page.evaluate(watchFrames);
  await page.evaluate(watchAnswers);
  const answers = await tapObjects(page, board);
  const frames = await dragObject(page);
  await context.close();
  const at = (share: number) => `${frames[Math.floor(frames.length * share)].toFixed(1)} ms`;
  const [first, ...later] = answers.map(Math.round);
  const tap = `the first tap selects in ${first} ms, later ones within ${Math.max(...later)} ms`;
  return `${at(0.5)} a frame, the slowest twentieth over ${at(0.95)}; ${tap}`;
}

/** Saves a drawing and returns the address of its page. */
async function storeDrawing(origin: string, session: string): Promise<string> {
  const drawing = crowdedDrawing(OBJECTS);
  const body = new URLSearchParams({
    cpId: '-1',
    customType: 'CHLK',
    title: 'Crowded',
    sportCodeId: '1011',
    template: JSON.stringify(drawing.template),
    canvasJson: JSON.stringify(drawing),
    // The server wants a PNG, but this page doesn't show it.
    image: 'iVBORw0KGgo=',
  });
  const headers = { cookie: `JSESSIONID=${session}` };
  const address = `${origin}/drills/SaveCustomPractice.do`;
  const saved = await (await fetch(address, { method: 'POST', body, headers })).json();
  return `/app/folders/${saved.sessionFolderId}/${saved.customPracticeId}`;
}

/** Returns the position of the drawing's origin on the canvas. The drawing is centred. */
async function readOrigin(
  page: Page,
): Promise<{ x: number; y: number; left: number; top: number }> {
  const box = await page.locator('canvas.upper-canvas').boundingBox();
  if (!box) throw new Error('There is no sheet');
  const { actualWidth, actualHeight } = SIZE;
  const [x, y] = [(box.width - actualWidth) / 2, (box.height - actualHeight) / 2];
  return { x, y, left: box.x + x, top: box.y + y };
}

/** Measures the time in ms from the last press to the end of the frame that shows its result. */
function watchAnswers(): void {
  const press = ({ timeStamp }: Event) => {
    const note = () => Object.assign(window, { answered: performance.now() - timeStamp });
    requestAnimationFrame(() => setTimeout(note));
  };
  addEventListener('pointerdown', press, { capture: true });
}

const readAnswer = (): number => (window as unknown as { answered: number }).answered;

async function tapObjects(page: Page, board: ChalkboardPage): Promise<number[]> {
  const answers: number[] = [];
  const { x, y } = await readOrigin(page);
  for (let tap = 0; tap < 10; tap++) {
    await board.draw([x + 110 + 20 * tap, y + 210]);
    await page.waitForTimeout(300);
    if (!(await page.getByRole('button', { name: 'Delete' }).isEnabled())) {
      throw new Error('The tap selected nothing');
    }
    answers.push(await page.evaluate(readAnswer));
  }
  return answers;
}

async function dragObject(page: Page): Promise<number[]> {
  const { left, top } = await readOrigin(page);
  const [x, y] = [left + 110, top + 210];
  await page.mouse.move(x, y);
  await page.mouse.down();
  for (let step = 1; step <= STEPS; step++) await page.mouse.move(x + step, y + step / 2);
  const frames = await page.evaluate(readFrames);
  await page.mouse.up();
  return frames.sort((a, b) => a - b);
}
