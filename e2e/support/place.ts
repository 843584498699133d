import { expect, type Locator } from '@playwright/test';

/** Position and size in px, from the top left corner of the window. */
export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Returns the position of an element once it has stopped moving and nothing covers its middle. */
export async function placeOf(target: Locator): Promise<Place> {
  let place: Place | undefined;
  const look = async () => (place = await target.evaluate(findPlace));
  await expect.poll(look, { message: `${target} at rest`, intervals: [50] }).toBeDefined();
  return place!;
}

/** Returns the position; undefined while the element moves or is covered. */
async function findPlace(element: Element): Promise<Place | undefined> {
  const before = element.getBoundingClientRect();
  // Wait for two frames, because the first may already be under way.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  const { x, y, width, height } = element.getBoundingClientRect();
  const hasMoved = x !== before.x || y !== before.y || width !== before.width;
  const isFree = element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  return hasMoved || !isFree ? undefined : { x, y, width, height };
}
