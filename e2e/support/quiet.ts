import { expect, type Requests } from './test.ts';

/** Waits until the server has received no request for half a second. */
export async function untilQuiet(requests: Requests): Promise<void> {
  let before = -1;
  const isQuiet = async () => {
    const now = (await requests()).length;
    const isSame = now === before;
    before = now;
    return isSame;
  };
  await expect.poll(isQuiet, { intervals: [500] }).toBe(true);
}
