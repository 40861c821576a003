// Finds and presses what stands on the stage of a running game, opened with "?test=1".

import type { Page } from 'playwright-core';
import type { StageObject, TestHandle } from '../src/login/environment/testHandle';

const STAGE_WIDTH = 640;
/** How often something is looked for. Not a time: on a busy machine each look takes longer. */
export const MAX_ATTEMPTS = 500;

declare const gameTest: TestHandle;

export const getVisibleObjects = (page: Page): Promise<StageObject[]> =>
  page.evaluate(() => gameTest.listObjects());

/** By the page's own clock, which is late when the machine has much to do. */
export async function pause(page: Page, ms: number): Promise<void> {
  await page.evaluate((ms) => new Promise((done) => setTimeout(done, ms)), ms);
}

/** Waits until the object is there, has come in and rests at its place. */
export async function findObject(page: Page, name: string): Promise<StageObject> {
  let last = '';
  for (let looks = 0; ; looks++) {
    const seen = await page.evaluate((end) => ('gameTest' in globalThis ? gameTest.find(end) : null), name);
    const place = seen ? JSON.stringify(seen) : '';
    if (seen && seen.width > 0 && place === last) return seen;
    last = place;
    if (looks > MAX_ATTEMPTS) {
      const paths = (await getVisibleObjects(page)).map((one) => one.path);
      throw new Error(`"${name}" isn't on the screen, but:\n${paths.join('\n')}`);
    }
    await pause(page, 50);
    // What moves has moved on by then, however slow the page is.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
}

/** The object's middle on the page, or another share of its width, as soon as a press there reaches it. */
export async function findClickPoint(
  page: Page,
  { x, y, width, height }: StageObject,
  across = 0.5,
): Promise<[x: number, y: number]> {
  const at = [x + width * across, y + height / 2] as const;
  await page.waitForFunction(([x, y]) => gameTest.canClick(x, y), at);
  const canvas = (await page.locator('canvas').first().boundingBox())!;
  const scale = canvas.width / STAGE_WIDTH;
  return [canvas.x + at[0] * scale, canvas.y + at[1] * scale];
}

export async function clickObject(page: Page, seen: StageObject, across?: number): Promise<void> {
  await page.mouse.click(...(await findClickPoint(page, seen, across)));
}
