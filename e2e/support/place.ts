import { expect, type Locator } from '@playwright/test';

/** In px from the window's top left corner. */
export interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** Returns where something stands, once it has come to rest and nothing lies over its middle. */
export async function placeOf(target: Locator): Promise<Place> {
  let place: Place | undefined;
  const look = async () => (place = await target.evaluate(findPlace));
  await expect.poll(look, { message: `${target} at rest`, intervals: [50] }).toBeDefined();
  return place!;
}

/** Nothing while it moves. */
async function findPlace(element: Element): Promise<Place | undefined> {
  const before = element.getBoundingClientRect();
  // The first frame may be the one that is being drawn already.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  const { x, y, width, height } = element.getBoundingClientRect();
  const hasMoved = x !== before.x || y !== before.y || width !== before.width;
  const isFree = element.contains(document.elementFromPoint(x + width / 2, y + height / 2));
  return hasMoved || !isFree ? undefined : { x, y, width, height };
}
