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

/** Delay between two attempts to find an object. */
const CHECK_MS = 50;

/** Waits until the object is visible and has stopped moving. `name` is the end of its path. */
export async function findObject(page: Page, name: string): Promise<StageObject> {
  const object = await page.evaluate(
    async ({ name, maxAttempts, checkMs }) => {
      let lastState = '';
      for (let attempt = 0; attempt < maxAttempts; attempt++) {
        // The page defines `gameTest` when its script runs.
        const object = 'gameTest' in globalThis ? gameTest.find(name) : null;
        const state = JSON.stringify(object);
        if (object && object.width > 0 && state === lastState) return object;
        lastState = state;
        await new Promise((done) => setTimeout(done, checkMs));
        // Wait for a frame, too: on a slow page, moving objects wouldn't have moved yet.
        await new Promise(requestAnimationFrame);
      }
      return null;
    },
    { name, maxAttempts: MAX_ATTEMPTS, checkMs: CHECK_MS },
  );
  if (object) return object;
  const paths = (await getVisibleObjects(page)).map((visible) => visible.path);
  throw new Error(`"${name}" isn't on the screen, but:\n${paths.join('\n')}`);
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
