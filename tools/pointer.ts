// Finds and clicks objects on the stage of a running game. The page must be opened with "?test=1".

import type { Page } from 'playwright-core';
import type { StageObject, TestApi } from '../src/login/environment/testApi';

/** Width of the stage in its own units. */
export const STAGE_WIDTH = 640;
/** Limits the search for an object by attempts, not by time, because each takes longer on a busy machine. */
export const MAX_ATTEMPTS = 500;

declare const gameTest: TestApi;

export const getVisibleObjects = (page: Page): Promise<StageObject[]> =>
  page.evaluate(() => gameTest.listObjects());

/** Waits on the page's clock, which slows down with the page on a busy machine. */
export async function sleep(page: Page, ms: number): Promise<void> {
  await page.evaluate((ms) => new Promise((done) => setTimeout(done, ms)), ms);
}

/** Waits until the object is visible and has stopped moving. `name` is the end of its path. */
export async function findObject(page: Page, name: string): Promise<StageObject> {
  let lastState = '';
  for (let attempts = 0; ; attempts++) {
    const object = await page.evaluate(
      // The page defines `gameTest` when its script runs.
      (suffix) => ('gameTest' in globalThis ? gameTest.find(suffix) : null),
      name,
    );
    const state = JSON.stringify(object);
    const isStill = state === lastState;
    if (object && object.width > 0 && isStill) return object;
    lastState = state;
    if (attempts > MAX_ATTEMPTS) {
      const paths = (await getVisibleObjects(page)).map((visible) => visible.path);
      throw new Error(`"${name}" isn't on the screen, but:\n${paths.join('\n')}`);
    }
    await sleep(page, 50);
    // Wait for a frame, too: on a slow page, moving objects wouldn't have moved yet.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
}

/** Waits until the object can be clicked, and returns its centre in page coordinates. `fraction` shifts x: 0 is the left edge. */
export async function findClickPoint(
  page: Page,
  { x, y, width, height }: StageObject,
  fraction = 0.5,
): Promise<[x: number, y: number]> {
  const stagePoint = { x: x + width * fraction, y: y + height / 2 };
  await page.waitForFunction((point) => gameTest.canClick(point.x, point.y), stagePoint);
  const canvas = (await page.locator('canvas').first().boundingBox())!;
  const scale = canvas.width / STAGE_WIDTH;
  return [canvas.x + stagePoint.x * scale, canvas.y + stagePoint.y * scale];
}

/** Clicks an object as soon as it is clickable. */
export async function clickObject(page: Page, object: StageObject, fraction?: number): Promise<void> {
  await page.mouse.click(...(await findClickPoint(page, object, fraction)));
}
