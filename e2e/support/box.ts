import { expect, type Locator } from '@playwright/test';

/** Position and size in px, from the top left corner of the window. */
export interface Box {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Returns the position of an element once it has stopped moving and nothing covers its middle. */
export async function boxOf(target: Locator): Promise<Box> {
  let box: Box | undefined;
  const look = async () => (box = await target.evaluate(findBox));
  await expect.poll(look, { message: `${target} at rest`, intervals: [50] }).toBeDefined();
  return box!;
}

/** Returns the position; undefined while the element moves or is covered. */
async function findBox(element: Element): Promise<Box | undefined> {
  const before = element.getBoundingClientRect();
  // Wait for two frames, because the first may already be under way.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  const { x, y, width, height } = element.getBoundingClientRect();
  const hasMoved = x !== before.x || y !== before.y || width !== before.width;
  const isFree = element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  return hasMoved || !isFree ? undefined : { x, y, width, height };
}
