/*
 * Takes connections, scripts or style sheets away from the page and checks that it recovers by
 * itself once they can be loaded again. Playwright routes make the failures, and removing or
 * releasing them is the moment from which recovery is awaited.
 */
import { afterEach, expect, it } from 'vitest';
import { Player } from './player';

let player: Player;
afterEach(() => player.stop());

it('whoever loads the page anew without a connection doesn’t end on the browser’s own page', async () => {
  player = await Player.start({
    prepare: (page) => page.routeWebSocket(/websocket/, (socket) => socket.close()),
  });
  const { page } = player;
  await page.route(/test=1/, (route) => route.abort());
  await page.locator('.host-panel button').click();
  await page.getByText('网络不稳定').waitFor();
  // The wait begins before the routes are removed, since the page may reload at once and the event
  // would be missed.
  const comesAnew = page.waitForEvent('load');
  await page.unrouteAll();
  await comesAnew;
  await page.locator('.host-panel button').waitFor();
  player.takeErrors();
});

it('what is pressed before its code has come opens when it comes', async () => {
  let tries = 0;
  let release = (): void => {};
  const code = new Promise<void>((resolve) => {
    release = resolve;
  });
  player = await Player.start({
    expected: /ERR_FAILED/,
    async prepare(page) {
      await page.route(/deferredParts-|screens\.bin/, async (route) => {
        if (route.request().url().includes('deferredParts') && tries++ === 0) return route.abort();
        // Later requests hang here until `release` is called, so both buttons are pressed while
        // the code is still missing.
        await code;
        await route.continue();
      });
    },
  });
  await player.press('btn_copy_reward');
  await player.find('LoadingPanelSkin');
  await player.press('btn_fight');
  release();
  await player.find('comp_titleCopy/txt_time');
  // One aborted request and one repeat: the second press must not ask for the code again.
  expect(tries).toBe(2);
});

it('a page that lost its script or its style sheet on the way tells it, and comes anew', async () => {
  player = await Player.start();
  await player.findLobby();
  const { page } = player;
  for (const file of ['js', 'css']) {
    await page.route(`**/index-*.${file}`, (route) => route.abort());
    // The page itself still loads, but other requests to its address fail until the routes are
    // removed.
    await page.route(/test=1/, (route) =>
      route.request().isNavigationRequest() ? route.continue() : route.abort(),
    );
    await page.reload();
    await page.getByText('网络不稳定').waitFor();
    const comesAnew = page.waitForEvent('load');
    await page.unrouteAll();
    await comesAnew;
    await player.find('btn_startGame');
  }
  player.takeErrors();
});
